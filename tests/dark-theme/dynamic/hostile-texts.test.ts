// Anybody who may write a comment could freeze a page for all its readers, if the time for some text grew
// faster than its length.
import { expect, test } from 'vitest';
import { styleOf } from '../../harness/index.ts';
import { openLivePage } from './live-page.ts';
import { themed } from './themed-page.ts';

/** Takes many seconds where the time grows with the square. */
const LENGTH = 300_000;
const MAX_MILLISECONDS = 8000;

const blanks = ' '.repeat(LENGTH);
const fill = (part: string, length = LENGTH) => part.repeat(length / part.length);
const list = (write: (i: number) => string) => Array.from({ length: 4000 }, (_, i) => write(i));

const inStyles = [
  `color:black;${fill('--noctilumen-a:b ')};width:auto`,
  `color:black;${fill('--noctilumen-a')};width:auto`,
  `color:black;${blanks}x`,
  `color:black;${fill('; ')}x`,
  `color:var(--none${blanks}`,
  `box-shadow:var(--none) ${fill('9')}`,
  `box-shadow:var(--none) ${fill('999px ')}`,
  `--a:${fill('/*')}`,
  `--a:${fill('"')};color:black`,
  list((i) => `--defined-${i}:red`).join(';'),
];

const inSheets = [
  `u{--a:${fill('background: ')};--b: text;color:red}`,
  `u{background:var(--none)${blanks}x;background-size:9px}`,
  `u{--a:${fill(' border:var(--none)', 9000)}}u{background:var(--none);background-size:9px}`,
  `:root{${list((i) => `--chain-${i}:var(--chain-${i + 1});`).join('')}}`,
  list((i) => `.a${i}{background:var(--chain-${i});color:var(--defined-${i})}`).join(''),
];

const elements = [
  ...inStyles.map((text) => `<u style="${text.replaceAll('"', '&quot;')}"></u>`),
  ...inSheets.map((text) => `<style>${text}</style>`),
  `<svg stroke="${fill('(')}"></svg>`,
];

const others = '<style>s{color:#123}</style><i style="color:black"></i><s></s>';

test('a page is themed soon, whatever somebody writes into it', async () => {
  const page = await openLivePage('<p>Text</p>');
  for (const element of elements) {
    const start = performance.now();
    await page.$eval(
      'body',
      (body, html) => {
        const { childNodes } = new DOMParser().parseFromString(html, 'text/html').body;
        body.append(...childNodes);
      },
      `<body>${element}${others}`,
    );
    const name = `${element.slice(0, 60)} … ${element.slice(-30)}`;
    const colorOf = (selector: string) => styleOf(page, `${selector}:last-of-type`, 'color');
    await expect.poll(() => colorOf('i'), { message: name }).toBe(themed('text', 'black'));
    await expect.poll(() => colorOf('s'), { message: name }).toBe(themed('text', '#123'));
    expect(performance.now() - start, name).toBeLessThan(MAX_MILLISECONDS);
  }
});
