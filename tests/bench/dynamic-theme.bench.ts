// What the dynamic theme costs a page that changes, next to what the browser itself needs for it.
import { setTimeout as sleep } from 'node:timers/promises';
import type { Page } from 'puppeteer-core';
import { beforeEach, test } from 'vitest';
import { setTheme, switchExtension } from '../dark-theme/ask-background.ts';
import { answer, loadModule, openPage, styleOf, withoutExtensions } from '../harness/index.ts';
import { measure, printRatio } from './measure.ts';
import { timeWork } from './page-process.ts';
import { copySheets } from './real-sheets.ts';

/**
 * Gives types to what loadModule puts into the page. The name can be used only in functions that
 * run there, through page.evaluate.
 */
declare const module: typeof import('./timed-changes.ts');

beforeEach(async () => {
  await switchExtension(true);
  await setTheme({ engine: 'dynamicTheme', mode: 1 });
});

/**
 * Opens a page with the given sheet and returns it once the theme is at work and the timed changes
 * are loaded. The extension has to be on with a dark theme, as beforeEach leaves it, since the
 * loop below ends only when the body is no longer white.
 */
async function openThemedPage(css: string, content = ''): Promise<Page> {
  answer('page.example/', {
    body: `<!doctype html><head><style id="large">${css}</style><style>
      body { background: #fff }</style></head><body><main>${content}</main></body>`,
  });
  const page = await openPage('page.example');
  while ((await styleOf(page, 'body', 'background-color')) === 'rgb(255, 255, 255)');
  await loadModule(page, 'tests/bench/timed-changes.ts');
  return page;
}

test.each([
  { what: 'the insertion of 10,000 elements', action: 'addElements' },
  { what: 'the insertion of a rule among 6,800', action: 'insertRule' },
] as const)('following $what', async ({ what, action }) => {
  const page = await openThemedPage(copySheets(1));
  // One call gives two times, so the theme's are put aside while the browser's go to the first
  // measure. The second measure takes them out again. Both must run the same number of rounds:
  // with an empty list pop gives undefined, and measure would then report the time of the call
  // itself.
  const themeTimes: number[] = [];
  const baseline = await measure(async () => {
    const { browser, theme } = await page.evaluate((name) => module[name](), action);
    themeTimes.push(theme);
    return browser;
  });
  const theme = await measure(async () => themeTimes.pop());
  printRatio(`${what}, following it`, theme, baseline);
});

async function timeIdleSecond(): Promise<number> {
  // The browser first cleans up after earlier changes.
  await sleep(3000);
  // The work time is exact only to about ten milliseconds. Spread over ten seconds, that leaves an
  // error of about one millisecond for each second.
  return (await timeWork('page.example', () => sleep(10_000), 0)) / 10;
}

test.each([
  { what: '300 rows', style: '' },
  { what: '300 rows with inline colors', style: 'color: #333; background-color: #eee' },
])('$what, drawn anew in each frame', async ({ what, style }) => {
  const page = await openThemedPage('');
  const draw = () => page.evaluate((text) => module.redrawRows(text), style);
  const themed = await measure(() => timeWork('page.example', draw), 5);
  await withoutExtensions(async () => {
    // The reload drops the loaded module along with the themed document, so the module has to be
    // loaded again.
    await page.reload();
    await loadModule(page, 'tests/bench/timed-changes.ts');
    const baseline = await measure(() => timeWork('page.example', draw), 5);
    printRatio(`the work for ${what}, drawn anew in each frame`, themed, baseline);
  });
});

test('changing the brightness, and leaving the page alone', async () => {
  const row = '<div class="v0card"><p class="v0title">Title</p><a href="#x">More</a></div>';
  const page = await openThemedPage(copySheets(1), row.repeat(1000));
  let brightness = 100;
  // The brightness goes from 99 down to 93 in seven rounds, so no round sets a value that is
  // already in force.
  const change = await measure(
    () => timeWork('page.example', () => setTheme({ brightness: --brightness })),
    7,
  );
  // This has to come before the extensions are taken away below.
  const idle = await timeIdleSecond();

  /** A site does the same when it switches to other colours. */
  const switchColors = () =>
    page.evaluate(() => {
      // Later rounds reuse the same element. Appending it again moves it to the end of the head,
      // so there is never more than one such sheet.
      const style = document.querySelector('#switch') ?? document.createElement('style');
      style.id = 'switch';
      const color = () => `hsl(${Math.random() * 360} 50% 50%)`;
      style.textContent = `* { color: ${color()}; background: ${color()} }`;
      document.head.append(style);
    });
  await withoutExtensions(async () => {
    await page.reload();
    const baseline = await measure(() => timeWork('page.example', switchColors), 7);
    printRatio('a change of all colors by the page, a change of brightness', change, baseline);
    const idleBaseline = await timeIdleSecond();
    // The idle baseline can be close to zero, where a ratio would say nothing, so both figures are
    // printed as they are.
    console.log(`${idle} ms of work in an idle second, ${idleBaseline} ms without extensions`);
  });
});
