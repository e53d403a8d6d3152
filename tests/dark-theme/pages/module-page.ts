import type { Page } from 'puppeteer-core';
import { blankPage } from '../../harness/build.ts';
import { loadModule, openExtensionPage } from '../../harness/index.ts';

/**
 * Opens an empty page that the background takes for the popup, with a module of the extension's
 * pages as the global `module`.
 */
export async function openModulePage(file: string): Promise<Page> {
  const page = await openExtensionPage('noctilumen', blankPage);
  await page.evaluate(() => history.replaceState(null, '', '/ui/popup/index.html'));
  await loadModule(page, `extensions/dark-theme/ui/${file}`);
  return page;
}
