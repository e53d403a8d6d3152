/*
 * Measures what theming a sheet costs next to the browser's own work on it, for a whole sheet and
 * for one inserted rule. A page must first be given the sheet, then load it, then run a pass. Each
 * round returns the browser's time as the baseline and stores the theming time for a second
 * `measure` to take out.
 */
import type { Page } from 'puppeteer-core';
import { test } from 'vitest';
import { theme } from '../dark-theme/dynamic/themed-page.ts';
import { loadModule, openPage } from '../harness/index.ts';
import { measure, printRatio } from './measure.ts';
import { copySheets } from './real-sheets.ts';

declare const module: typeof import('./timed-sheet.ts');

async function openTimedSheet(css: string): Promise<Page> {
  const page = await openPage('about:blank');
  await loadModule(page, 'tests/bench/timed-sheet.ts');
  await page.evaluate((text, settings) => module.prepare(text, settings), css, theme);
  return page;
}

test('theming 20,000 rules', async () => {
  const css = copySheets(3);
  const passes: number[] = [];
  const baseline = await measure(async () => {
    // A browser remembers the texts that it has read, so each round has a page of its own.
    const page = await openTimedSheet(`${css}/* ${passes.length} */`);
    const load = await page.evaluate(() => module.load());
    passes.push(await page.evaluate(() => module.runPass()));
    await page.close();
    return load;
  }, 7);
  const pass = await measure(async () => passes.pop(), 7);
  printRatio('the time to load 20,000 rules, theming them', pass, baseline);
});

test.each([1, 3])('following a rule inserted among many', async (copies) => {
  const page = await openTimedSheet(copySheets(copies));
  // The pass over the whole sheet happens here, unmeasured, so that the later ones follow a single
  // new rule.
  await page.evaluate(() => [module.load(), module.runPass()]);
  const passes: number[] = [];
  const baseline = await measure(async () => {
    const insertion = await page.evaluate(() => module.insertRule());
    passes.push(await page.evaluate(() => module.runPass()));
    return insertion;
  });
  const pass = await measure(async () => passes.pop());
  printRatio(`the time to insert a rule among ${copies * 6800}, theming it`, pass, baseline);
});
