import type { Page } from 'puppeteer-core';
import { answer, openPage } from '../../harness/index.ts';

/** Opens a page of the site with this content, once the assistant has looked at it. */
export async function openPageWith(main: string, path = '/works/search'): Promise<Page> {
  const address = `archiveofourown.org${path}`;
  const body = `<!doctype html><html lang="en"><title>Page</title><body><div id="main">${main}</div>`;
  answer(address, { body });
  const page = await openPage(address);
  await page.waitForFunction(() => window.yarrowen_running);
  return page;
}

export function textOf(page: Page, selector: string): Promise<string> {
  return page.$eval(selector, (element) => element.textContent.replace(/\s+/g, ' ').trim());
}
