import type { Page } from 'puppeteer-core';

/**
 * Gives a module under test its stored values, on a page without the extension. Listeners for other
 * pages' changes are called with `changeRemotely`.
 */
export async function addValueStore(page: Page, values: Record<string, unknown> = {}) {
  await page.evaluate((stored) => {
    const store = new Map(Object.entries(stored));
    const listeners: [string, (...args: unknown[]) => void][] = [];
    Object.assign(window, {
      GM_getValue: (key: string, fallback: unknown) =>
        structuredClone(store.has(key) ? store.get(key) : fallback),
      GM_setValue: (key: string, value: unknown) => store.set(key, structuredClone(value)),
      GM_deleteValue: (key: string) => store.delete(key),
      GM_addValueChangeListener: (key: string, callback: () => void) =>
        listeners.push([key, callback]),
      changeRemotely(changedKey: string, value: unknown) {
        const oldValue = store.get(changedKey);
        store.set(changedKey, value);
        for (const [key, callback] of listeners) {
          if (key === changedKey) callback(key, oldValue, value, true);
        }
      },
    });
  }, values);
}
