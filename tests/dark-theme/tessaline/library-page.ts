import type { Page } from 'puppeteer-core';
import { loadModule, openPage } from '../../harness/index.ts';

export type Library = typeof import('../../../extensions/dark-theme/ui/tessaline/index.ts');

/** Opens an empty page that has the library as the global `module`. */
export async function openLibraryPage(): Promise<Page> {
  const page = await openPage('untouched.example');
  await loadModule(page, 'extensions/dark-theme/ui/tessaline/index.ts');
  await page.evaluate(() => document.body.replaceChildren());
  return page;
}
