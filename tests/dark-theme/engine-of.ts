import type { Frame, Page } from 'puppeteer-core';

/** The engine that themes the document, if any, as the content script notes it there. */
export function engineOf(page: Page | Frame): Promise<string | undefined> {
  return page.evaluate(() => document.documentElement.dataset.noctilumenMode);
}
