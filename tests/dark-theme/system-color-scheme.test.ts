/*
 * Changes the system's colour scheme and checks what the detector reports and answers. Each test
 * gets a new page that starts in the light scheme, with the same callback added twice.
 */
import type { Page } from 'puppeteer-core';
import { beforeEach, expect, test } from 'vitest';
import { loadModule, openPage, setSystemColorScheme } from '../harness/index.ts';

declare const module: typeof import('../../extensions/dark-theme/shared/system-color-scheme.ts');
declare const reports: boolean[];

let page: Page;

beforeEach(async () => {
  await setSystemColorScheme('light');
  page = await openPage('about:blank');
  await loadModule(page, 'extensions/dark-theme/shared/system-color-scheme.ts');
  await page.evaluate(() => {
    const report = (isDark: boolean) => void reports.push(isDark);
    // The callback looks `reports` up when it is called, so the list only has to exist before the
    // first change.
    Object.assign(globalThis, { reports: [] });
    module.runColorSchemeChangeDetector(report);
    module.runColorSchemeChangeDetector(report);
  });
});

const getReports = () => page.evaluate(() => reports);
const isDark = () => page.evaluate(() => module.isSystemDarkModeEnabled());

test('each change is reported once, however often the callback was added', async () => {
  await setSystemColorScheme('dark');
  await expect.poll(getReports).toEqual([true]);
  await setSystemColorScheme('light');
  await expect.poll(getReports).toEqual([true, false]);
});

test('after the stop nothing is reported, but the answer stays right', async () => {
  await page.evaluate(() => module.stopColorSchemeChangeDetector());
  await setSystemColorScheme('dark');
  await expect.poll(isDark).toBe(true);
  // Checked after `isDark` has turned true: by then the change has reached the page, so an empty
  // list means that nobody was told.
  expect(await getReports()).toEqual([]);
});
