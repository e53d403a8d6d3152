import type { Page } from 'puppeteer-core';

/** Gives a module under test its stored values, on a page without the extension. */
export async function addValueStore(page: Page, values: Record<string, unknown> = {}) {
  await page.evaluate((stored) => {
    const store = new Map(Object.entries(stored));
    Object.assign(window, {
      GM_getValue: (key: string, fallback: unknown) =>
        structuredClone(store.has(key) ? store.get(key) : fallback),
      GM_setValue: (key: string, value: unknown) => store.set(key, structuredClone(value)),
      GM_deleteValue: (key: string) => store.delete(key),
    });
  }, values);
}
