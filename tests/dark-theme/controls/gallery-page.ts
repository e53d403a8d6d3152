import type { Page } from 'puppeteer-core';
import { loadModule, openExtensionPage } from '../../harness/index.ts';
import { blankPage } from '../../harness/build.ts';

declare const module: typeof import('./gallery.ts');

type Changes = Parameters<typeof module.change>[0];

/** Opens a page with all controls, as a phone shows them or in the width of the desktop's popup. */
export async function openGallery({ phone = false } = {}): Promise<Page> {
  const page = await openExtensionPage('noctilumen', blankPage, { phone });
  if (!phone) await page.setViewport({ width: 272, height: 900 });
  await page.evaluate(async (isPhone) => {
    document.title = 'Controls';
    document.documentElement.lang = 'en';
    document.documentElement.classList.toggle('mobile', isPhone);
    const sheets = ['look', 'controls'].map((name) => {
      const link = document.createElement('link');
      Object.assign(link, { rel: 'stylesheet', href: `/ui/${name}.css` });
      return new Promise((resolve) => {
        link.onload = resolve;
        document.head.append(link);
      });
    });
    await Promise.all(sheets);
  }, phone);
  await loadModule(page, 'tests/dark-theme/controls/gallery.ts');
  await page.evaluate(() => module.draw());
  return page;
}

/** As when another page has changed a setting. */
export function change(page: Page, changes: Changes): Promise<void> {
  return page.evaluate((newValues) => module.change(newValues), changes);
}

/** What the controls have reported since the last call. */
export function takeReports(page: Page): Promise<unknown[]> {
  return page.evaluate(() => module.takeReports());
}

export type Key = Parameters<Page['keyboard']['press']>[0];

export async function pressKeys(page: Page, ...keys: Key[]): Promise<void> {
  for (const key of keys) await page.keyboard.press(key);
}
