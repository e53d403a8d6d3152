import type { Page } from 'puppeteer-core';
import { assert, vi } from 'vitest';
import type {
  NewsItemRecord,
  UIDataRecord,
} from '../../../extensions/dark-theme/shared/ui-data.ts';
import { actAsPhone, evaluateInBackground } from '../../harness/index.ts';
import { afterUse, getBrowser } from '../../harness/session.ts';
import { getData } from '../ask-background.ts';

interface PopupOptions {
  phone?: boolean;
}

/**
 * Opens the popup over the shown page, in a window of its own: in a tab it would itself be the
 * active one.
 */
export async function openPopup({ phone = false }: PopupOptions = {}): Promise<Page> {
  await evaluateInBackground('noctilumen', async () => {
    const size = { width: 272, height: 600 };
    await browser.windows.create({ type: 'popup', url: '/ui/popup/index.html', ...size });
  });
  const popup = await findPage('Noctilumen settings');
  if (phone) {
    await actAsPhone(popup);
    // The platform is read once.
    await popup.evaluate(() => location.reload());
  }
  await popup.waitForSelector(phone ? '.mobile .page-viewer' : 'section');
  // Only the browser's own panel can close itself.
  await popup.evaluate(() => {
    window.close = () => document.documentElement.setAttribute('data-closed', '');
  });
  return popup;
}

/**
 * Waits for a page that the extension opens. The driver gives no address for such pages, and tests
 * borrow the popup's.
 */
export async function findPage(title: string): Promise<Page> {
  const isLoaded = async () => {
    const find = (name: string) => browser.tabs.query({ title: name, status: 'complete' });
    assert((await evaluateInBackground('noctilumen', find, title)).length > 0);
  };
  const find = async () => {
    const pages = await (await getBrowser()).pages();
    const titles = await Promise.all(pages.map((page) => page.title().catch(() => '')));
    const found = pages[titles.indexOf(title)];
    assert(found);
    return found;
  };
  // The driver stumbles over pages that are still on their way.
  await vi.waitFor(isLoaded, { timeout: 10_000 });
  const page = await vi.waitFor(find, { timeout: 10_000 });
  afterUse(() => page.close().catch(() => {}));
  return page;
}

export function textOf(page: Page, selector: string): Promise<string> {
  return page.$eval(selector, (element) => element.textContent);
}

/** Chooses from the drop-down that matches. */
export async function choose(popup: Page, selector: string, option: string): Promise<void> {
  const dropDown = await popup.$(selector);
  await (await dropDown!.$('.dropdown__selected'))!.click();
  await dropDown!.$$eval(
    '[role=option]',
    (items, text) => {
      const item = items.find(({ textContent }) => textContent === text) as HTMLElement | undefined;
      if (!item) throw new Error(`There is no option "${text}"`);
      item.click();
    },
    option,
  );
}

/** Sends open pages what the background would after it has read such a feed. */
export async function showNews(...items: Partial<NewsItemRecord>[]): Promise<void> {
  const date = new Date().toISOString();
  const defaults = { id: 'new', headline: 'New', date, url: 'https://news.example/' };
  await pushData({ news: items.map((item) => ({ ...defaults, ...item })) });
}

/** Sends open pages a record that differs from the background's own. */
export async function pushData(changes: Partial<UIDataRecord>): Promise<void> {
  const data = { ...(await getData()), ...changes };
  await evaluateInBackground(
    'noctilumen',
    (record) => browser.runtime.sendMessage({ type: 'bg-ui-changes', data: record }),
    data,
  );
}
