// The theme on pages and style sheets that nobody here wrote, from packages that ship complete sites.
import { readFile } from 'node:fs/promises';
import { beforeAll, expect, test } from 'vitest';
import { findStandInFile } from '../../tools/stand-in-files.ts';
import { answer, openPage } from '../harness/index.ts';
import { setTheme, switchExtension } from './ask-background.ts';
import { findBoxes, lookAt, type Look } from './page-look.ts';
import { realPages } from './real-page-addresses.ts';

interface JudgedLine {
  text: string;
  width: number;
  /** Contrasts of the text to its ground. */
  before: number;
  after: number;
}

interface Judgement {
  /** Shares: of the text's length, and of the area. */
  readable: number;
  readableBefore: number;
  dark: number;
  bright: number;
  worstLines: string[];
}

const READABLE_CONTRAST = 4.5;

const judgements = new Map<string, Judgement>();

beforeAll(() => setTheme({ engine: 'dynamicTheme', mode: 1 }));

test.each(realPages)('%s is dark and readable', expectReadable);

test.each([
  ['of another host', 'cdn.example', {}],
  ['that its policy allows', 'framework.example', { 'content-security-policy': "img-src 'self'" }],
])('text on and beside images %s can be read', async (_images, host, headers) => {
  const address = 'framework.example/elements/forms.html';
  const lastSheet = 'framework.example/dist/docs.min.css';
  const drawing = (shape: string) =>
    `<svg xmlns="http://www.w3.org/2000/svg" width="20" height="20"><path ${shape}/></svg>`;
  answer(`${host}/paper.svg`, { body: drawing('fill="#f4f0e8" d="M0 0h20v19H0z"') });
  answer(`${host}/arrow.svg`, { body: drawing('d="M5 5h9l-5 9z"') });
  const arrow = `url(https://${host}/arrow.svg) no-repeat right`;
  const skin = `.docs-content { background: url(https://${host}/paper.svg) }
    h3, p { background: ${arrow} } label, .btn { background: #eee ${arrow} }`;
  answer(lastSheet, { body: (await readStandIn(lastSheet)) + skin });
  answer(address, { body: await readStandIn(address), headers });
  await expectReadable(address);
});

test('all pages together look better than in a dark mode that knows no pages', () => {
  const all = [...judgements.values()];
  const average = (share: 'readable' | 'dark' | 'bright') =>
    all.reduce((sum, judgement) => sum + judgement[share], 0) / all.length;
  expect(average('readable')).toBeGreaterThan(0.92);
  expect(average('dark')).toBeGreaterThan(0.98);
  expect(average('bright')).toBeLessThan(0.01);
});

async function expectReadable(address: string): Promise<void> {
  await switchExtension(false);
  const page = await openPage(address);
  const boxes = await findBoxes(page);
  const before = await lookAt(page, boxes);
  await switchExtension(true);
  // It covers the page until all styles are themed.
  await page.waitForFunction(
    () => document.querySelector('.noctilumen--fallback')?.textContent === '',
  );
  // Icons can come later.
  await expect
    .poll(async () => {
      const judgement = judge(boxes.lines, before, await lookAt(page, boxes));
      judgements.set(address, judgement);
      return findFaults(judgement);
    })
    .toEqual([]);
}

async function readStandIn(address: string): Promise<string> {
  const file = await findStandInFile(new URL(`https://${address}`), false);
  return readFile(file!, 'utf8');
}

function judge(
  boxes: ReadonlyArray<{ text: string; width: number }>,
  before: Look,
  after: Look,
): Judgement {
  const lines = boxes
    .map(({ text, width }, i): JudgedLine => {
      return { text, width, before: before.contrasts[i]!, after: after.contrasts[i]! };
    })
    .filter((line) => Math.max(line.before, line.after) > 1.02);
  const unreadableLines = lines
    .filter(({ after: contrast }) => contrast < READABLE_CONTRAST)
    .toSorted((a, b) => a.after / a.before - b.after / b.before)
    .map((line) => {
      const [old, now] = [line.before.toFixed(1), line.after.toFixed(1)];
      return `"${line.text.slice(0, 40)}" has a contrast of ${now}, ${old} before.`;
    });
  return {
    readable: getReadableShare(lines, 'after'),
    readableBefore: getReadableShare(lines, 'before'),
    dark: after.dark,
    bright: after.bright,
    worstLines: [...new Set(unreadableLines)].slice(0, 10),
  };
}

function getReadableShare(lines: readonly JudgedLine[], time: 'before' | 'after'): number {
  const addUp = (some: readonly JudgedLine[]) => some.reduce((sum, { width }) => sum + width, 0);
  return addUp(lines.filter((line) => line[time] >= READABLE_CONTRAST)) / addUp(lines);
}

function findFaults({ readable, readableBefore, bright, worstLines }: Judgement): string[] {
  const percent = (share: number) => `${(100 * share).toFixed(1)} %`;
  const faults: string[] = [];
  if (readable < Math.min(0.97, readableBefore)) {
    faults.push(
      `${percent(readable)} of the text can be read, ${percent(readableBefore)} before.`,
      ...worstLines,
    );
  }
  if (bright > 0.03) faults.push(`${percent(bright)} of the page is bright.`);
  return faults;
}
