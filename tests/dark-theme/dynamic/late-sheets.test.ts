/*
 * Checks how the theme copes with stylesheets that reach a page late, from another host, and
 * perhaps not at all on the theme's own request. openWithSheet opens a themed page, starts
 * recording the ground of its main element frame by frame, and then makes a link point to the late
 * sheet. The tests compare that record, the last ground and the number of requests with what the
 * theme should show. Answers are queued by address, so the order of requests decides who gets
 * which: the browser first, then the theme.
 */
import type { Page } from 'puppeteer-core';
import { expect, test } from 'vitest';
import { answer, requestsTo, styleOf, type Reply } from '../../harness/index.ts';
import { evaluateInBrowserWindow } from '../../harness/session.ts';
import { setTheme } from '../ask-background.ts';
import { openLivePage } from './live-page.ts';
import { themed } from './themed-page.ts';

declare global {
  /** What the text stood on in each frame, as it was painted. */
  var grounds: string[];
}

/** The browser gets a sheet at once; the theme, which asks for it afterwards, waits or gets failures first. */
function answerTwice(address: string, body: string, failures: readonly Reply[] = []): void {
  // The list is shared by the requests for one address, and each request takes one entry off. With
  // one failure, the first request is answered at once, the second gets the failure after a
  // second, and any later one gets the whole sheet after a second, because spreading undefined
  // adds nothing.
  const replies: Reply[] = [{ delay: 0 }, ...failures];
  answer(address, () => ({ body, type: 'text/css', delay: 1000, ...replies.shift() }));
}

/** The line ends before the sheet does. */
const brokenOff = { headers: { 'content-length': '999', 'connection': 'close' } };
/**
 * This is a complete answer, so the theme is expected not to ask again, whereas it tries once more
 * after a broken connection.
 */
const refused = { status: 403 };

interface LateSheet {
  host: string;
  file: string;
  /** The page has a link already, which gets a new address. */
  isChange?: boolean;
  isInShadowTree?: boolean;
  /**
   * What the theme gets, in this order, before the sheet itself is served.
   */
  failures?: readonly Reply[];
}

async function openWithSheet({ host, file, ...kind }: LateSheet): Promise<Page> {
  answer('live.example/empty.css', { body: '', type: 'text/css' });
  // The link asks without CORS and from a host other than live.example, so scripts in the page
  // cannot read the rules through it.
  answerTwice(`${host}/white.css`, 'body, main { background: #fff; color: #000 }', kind.failures);
  answerTwice(`${host}/black.css`, 'main { color: #000 }', kind.failures);
  answerTwice(`${host}/dialog.css`, 'body, aside { background: #fff }', kind.failures);
  // It takes no failures. Its relative import leads to white.css on the same host, which is where
  // the requests are counted.
  answerTwice(`${host}/importing.css`, '@import "white.css";');
  answerTwice(`${host}/widget.css`, 'aside { background: #fff }', kind.failures);
  // The blue ground stands until the late sheet comes. The link follows the style element, so a
  // main rule of equal weight in the late sheet wins.
  const content = `<style>main { background: #00c; height: 50px }</style>
    <link rel="stylesheet" href="empty.css"><main>Text</main>`;
  const page = await openLivePage(
    kind.isInShadowTree
      ? `<div><template shadowrootmode="open">${content}</template></div>`
      : content,
  );
  await page.evaluate(() => {
    // Without a div the root is the document, so the same code serves both kinds of page.
    const root = document.querySelector('div')?.shadowRoot ?? document;
    const probe = document.body.appendChild(new Image());
    globalThis.grounds = [];
    // It hears of a new size just before the frame is painted.
    new ResizeObserver(() => {
      grounds.push(getComputedStyle(root.querySelector('main')!).backgroundColor);
    }).observe(probe);
    const resize = () => {
      // The width swaps between 1 and 2, so each frame brings a new size and the observer records
      // a ground.
      probe.width = 3 - probe.width;
      requestAnimationFrame(resize);
    };
    probe.width = 1;
    resize();
  });
  // The late sheet is added after the theme has coloured the first ground; otherwise the record
  // could not show what the theme does to a finished page.
  await expect.poll(() => lastGround(page)).toBe(themed('background', '#00c'));
  await page.evaluate(
    (href, isChange) => {
      // Functions given to evaluate run in the page and share no variables with the test, so the
      // root is looked up again.
      const root = document.querySelector('div')?.shadowRoot ?? document;
      const link = root.querySelector('link')!;
      if (isChange) link.href = href;
      else link.after(Object.assign(link.cloneNode(), { href }));
    },
    `//${host}/${file}`,
    kind.isChange,
  );
  return page;
}

const lastGround = (page: Page) => page.evaluate(() => grounds.at(-1));

/** Their rules name the elements that have grounds. */
const waitForPlainColors = (page: Page) =>
  page.waitForFunction(
    `document.querySelector('.noctilumen--fallback').textContent.includes('main')`,
  );

test.each([
  { what: 'a link that a script adds', host: 'added.example', file: 'white.css' },
  {
    what: 'a link that a script changes',
    host: 'changed.example',
    file: 'white.css',
    isChange: true,
  },
  { what: 'an import', host: 'imported.example', file: 'importing.css' },
  {
    what: 'a link in a shadow tree',
    host: 'shadow.example',
    file: 'white.css',
    isInShadowTree: true,
  },
])('$what never makes the page white', async (sheet) => {
  const page = await openWithSheet(sheet);
  await expect.poll(() => lastGround(page)).toBe(themed('background', '#fff'));
  // One request is the browser's and one the theme's.
  expect(requestsTo(`${sheet.host}/white.css`)).toHaveLength(2);
  // The grounds seen must be a subset of the permitted ones, hence the turned-round comparison.
  // Transparent is permitted, as the ground may be missing while the theme waits, but plain white
  // is not.
  const seen = await page.evaluate(() => [...new Set(grounds)]);
  const dark = [themed('background', '#00c'), 'rgba(0, 0, 0, 0)', themed('background', '#fff')];
  expect(dark).toEqual(expect.arrayContaining(seen));
});

test.each([
  { what: 'is read', failures: [] },
  { what: 'is refused', failures: [refused] },
])('a sheet that makes nothing light and $what leaves the colours', async ({ what, failures }) => {
  // Each case has a host of its own, such as is-read.widget.example, which keeps the request
  // counts apart.
  const host = `${what.replace(' ', '-')}.widget.example`;
  // The sheet styles aside elements, and the page has none.
  const page = await openWithSheet({ host, file: 'widget.css', failures });
  // Themed, it is light still.
  await page.addStyleTag({ content: 'main { background: #2e7 !important }' });
  await expect.poll(() => requestsTo(`${host}/`).length).toBe(2);
  // The answer takes a second.
  await page.evaluate(() => new Promise((resolve) => setTimeout(resolve, 1500)));
  // The ground is neither transparent nor changed after the answer, whichever answer it was.
  expect(await lastGround(page)).toBe(themed('background', '#2e7'));
});

test('a shadow tree gets its grounds back when the theme changes meanwhile', async () => {
  const page = await openWithSheet({
    host: 'waiting.example',
    file: 'white.css',
    isInShadowTree: true,
  });
  // A transparent ground shows that the theme is waiting for the sheet, so the new setting arrives
  // in the middle of that wait.
  await expect.poll(() => page.evaluate(() => grounds)).toContain('rgba(0, 0, 0, 0)');
  await setTheme({ textStroke: 0.5 });
  await expect.poll(() => lastGround(page)).toBe(themed('background', '#fff'));
});

// The counts include the browser's own request. After one break the theme's second try succeeds,
// making three; after two breaks it stops, also at three; a refusal is final, making two.
test.each([
  { what: 'breaks off once', failures: [brokenOff], requests: 3 },
  { what: 'always breaks off', failures: [brokenOff, brokenOff], requests: 3 },
  { what: 'is refused', failures: [refused], requests: 2 },
])('a page stays dark with all its grounds when the request for a sheet $what', async (line) => {
  const host = `${line.what.replaceAll(' ', '-')}.example`;
  const page = await openWithSheet({ host, file: 'white.css', failures: line.failures });
  // Both values are polled as a pair, since the requests and the repainting finish at different
  // times.
  const look = async () => [requestsTo(`${host}/white.css`).length, await lastGround(page)];
  await expect.poll(look).toEqual([line.requests, themed('background', '#fff')]);
  expect(await styleOf(page, 'main', 'color')).toBe(themed('text', '#000'));
  // Unthemed white must not have been painted in any recorded frame, even though the theme could
  // not read the sheet in two of the cases.
  expect(await page.evaluate(() => grounds)).not.toContain('rgb(255, 255, 255)');
});

test('dark text of a sheet that is refused turns light', async () => {
  const page = await openWithSheet({ host: 'ink.example', file: 'black.css', failures: [refused] });
  await expect.poll(() => requestsTo('ink.example/').length).toBe(2);
  await expect.poll(() => styleOf(page, 'main', 'color')).toBe(themed('text', '#000'));
});

test('a dialog that opens on a page with plain colours has a ground of its own', async () => {
  const failures = [refused];
  const page = await openWithSheet({ host: 'dialog.example', file: 'dialog.css', failures });
  await waitForPlainColors(page);
  // The element is added once the plain colours are in place, so its ground cannot come from a
  // look at the elements present earlier.
  await page.evaluate(() => document.body.append(document.createElement('aside')));
  const getGround = () => styleOf(page, 'aside', 'background-color');
  await expect.poll(getGround).toBe(themed('background', '#fff'));
});

test('a refused import is not asked for again when a script changes the rules', async () => {
  const page = await openWithSheet({ host: 'unused.example', file: 'widget.css' });
  // The browser gets the import and the theme is refused it, which makes the two requests awaited
  // below.
  answerTwice('import.example/part.css', 'b { color: #000 }', [refused]);
  await page.addStyleTag({ content: '@import "https://import.example/part.css";' });
  await expect.poll(() => requestsTo('import.example/').length).toBe(2);
  for (const color of ['#fff', '#ffc', '#cff']) {
    await page.evaluate((value) => {
      const { sheet } = [...document.querySelectorAll('style')].find(({ textContent }) =>
        textContent.startsWith('@import'),
      )!;
      // The rule goes to the end because none may stand before an import, and because the last of
      // several equal important rules wins. Each new colour therefore shows.
      sheet!.insertRule(`main { background: ${value} !important }`, sheet!.cssRules.length);
    }, color);
    await expect.poll(() => lastGround(page)).toBe(themed('background', color));
  }
  // Three rounds of new rules have added no request to the first two.
  expect(requestsTo('import.example/')).toHaveLength(2);
});

test('a sheet is read once the browser is online again', async () => {
  const failures = [brokenOff, brokenOff];
  const page = await openWithSheet({ host: 'offline.example', file: 'white.css', failures });
  // By now the browser's request and both of the theme's broken tries are over, so the fourth
  // request counted below comes from going online.
  await waitForPlainColors(page);
  await evaluateInBrowserWindow('Services.io.offline = true; Services.io.offline = false');
  // An empty fallback means that the plain colours have given way to the sheet's themed rules.
  await page.waitForSelector('.noctilumen--fallback:empty');
  await expect.poll(() => lastGround(page)).toBe(themed('background', '#fff'));
  expect(requestsTo('offline.example/white.css')).toHaveLength(4);
});

test("a sheet is read although the extension's process ends meanwhile", async () => {
  const page = await openWithSheet({ host: 'ended.example', file: 'white.css' });
  // The theme's request has arrived but its answer is held back for a second, which leaves time to
  // end the process before it comes.
  await expect.poll(() => requestsTo('ended.example/white.css').length).toBe(2);
  const processId = await evaluateInBrowserWindow(`ChromeUtils.requestProcInfo().then(
    ({ children }) => children.find(({ type }) => type === 'extension').pid)`);
  process.kill(Number(processId), 'SIGKILL');
  // The answer to the second request was lost with the process, so the sheet has to be asked for
  // once more.
  await expect.poll(() => requestsTo('ended.example/white.css').length).toBe(3);
  await expect.poll(() => page.$('.noctilumen--fallback:empty')).not.toBeNull();
  await expect.poll(() => lastGround(page)).toBe(themed('background', '#fff'));
});
