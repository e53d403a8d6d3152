/*
 * Switches the extension to its dynamic theme, serves the given body at live.example and opens it
 * there.
 */
import type { Page } from 'puppeteer-core';
import { answer, openPage, setSystemColorScheme } from '../../harness/index.ts';
import { setTheme, switchExtension } from '../ask-background.ts';

/** Opens a page that the extension itself themes. */
export async function openLivePage(body: string, headers?: Record<string, string>): Promise<Page> {
  await setSystemColorScheme('light');
  await switchExtension(true);
  await setTheme({ engine: 'dynamicTheme', mode: 1, brightness: 100 });
  answer('live.example/', { body: `<!doctype html>${body}`, headers });
  const page = await openPage('live.example');
  // The theme sets this mark, so callers get a page on which it is already running.
  await page.waitForSelector('[data-noctilumen-mode="dynamic"]');
  return page;
}
