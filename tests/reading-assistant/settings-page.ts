// The real settings panel on the site, on a phone's screen.
import type { Page } from 'puppeteer-core';
import { openPage } from '../harness/index.ts';
import { useMetaViewport } from '../harness/phone-screen.ts';
import { getBox, inLayer, tapOn } from './panel-page.ts';
import { replaceStorage } from './extension-storage.ts';

/** Opens a page whose reader has stored these values and no others, and there the panel. */
export async function openSettings(
  values: Record<string, unknown> = {},
  address = 'archiveofourown.org/works',
): Promise<Page> {
  await replaceStorage(values);
  const page = await openPage(address, { phone: true });
  await useMetaViewport(page);
  // Before the test's own time is up, so that it says what was missing.
  page.setDefaultTimeout(5000);
  await openPanel(page);
  // The first touch makes the window high enough for others, but can be lost itself.
  await tapOn(page, 'h2');
  return page;
}

export async function openPanel(page: Page): Promise<void> {
  await page.waitForFunction(() => {
    const buttons = [...document.querySelectorAll('button')];
    const command = buttons.find(({ textContent }) => textContent === '打开设置面板');
    command?.click();
    return command;
  });
  await getBox(page, '#ao3-trans-settings-panel');
}

export async function scrollAndTap(page: Page, selector: string): Promise<void> {
  const element = await page.waitForSelector(inLayer(selector), { visible: true });
  await element!.evaluate(async (target) => {
    // With it the browser scrolls to what was typed last.
    await new Promise(requestAnimationFrame);
    target.scrollIntoView({ block: 'center' });
  });
  await tapOn(page, selector);
}

/** Chooses an entry of one of the panel's selects, as a thumb does. */
export async function choose(page: Page, select: string, value: string): Promise<void> {
  await scrollAndTap(page, select);
  await scrollAndTap(page, `.visible [data-value="${value}"] .item-text`);
  await page.waitForSelector(inLayer('.custom-dropdown-menu'), { hidden: true });
}

/** Taps a field and writes a text in place of what it holds. */
export async function fill(page: Page, field: string, text: string): Promise<void> {
  await scrollAndTap(page, field);
  const element = await page.waitForSelector(inLayer(`${field}:focus`), { visible: true });
  await element!.evaluate((control) => (control as HTMLInputElement).select());
  await page.keyboard.type(text);
}
