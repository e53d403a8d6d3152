import type { Page } from 'puppeteer-core';
import { openExtensionPage } from '../../harness/index.ts';

type TabName = 'General' | 'Site List' | 'Automation' | 'Hotkeys' | 'Advanced' | 'About';

export async function openOptions(tab: TabName, options?: { phone?: boolean }): Promise<Page> {
  const page = await openExtensionPage('noctilumen', '/ui/options/index.html', options);
  await chooseTab(page, tab);
  return page;
}

export async function chooseTab(page: Page, name: TabName): Promise<void> {
  await page.click(`[role=tab] ::-p-text(${name})`);
}
