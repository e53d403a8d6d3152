import type { Page } from 'puppeteer-core';
import { beforeEach, expect, test } from 'vitest';
import { answer, loadModule, openPage } from '../harness/index.ts';
import { addValueStore } from './value-store.ts';

declare const module: typeof import('../../extensions/reading-assistant/core/translation-cache.ts');

const site = 'https://cache.example/';
const file = 'extensions/reading-assistant/core/translation-cache.ts';
const day = 24 * 60 * 60 * 1000;
let page: Page;

beforeEach(async () => {
  answer(site, { body: '<!doctype html><p>Text' });
  page = await openPage(site);
  await page.evaluate(
    () =>
      new Promise((resolve) => {
        indexedDB.deleteDatabase('YarrowenCacheDB').addEventListener('success', resolve);
      }),
  );
});

async function openCache(values: Record<string, unknown> = {}) {
  await addValueStore(page, { ao3_log_level: 'OFF', ...values });
  await loadModule(page, file);
  await page.evaluate(async () => {
    let updates = 0;
    document.addEventListener('ao3-cache-updated', () =>
      Object.assign(window, { updates: ++updates }),
    );
    await module.TranslationCacheDB.init();
  });
}

/** Stores records whose keys and ages in days are given. */
async function store(ages: Record<string, number>) {
  const records = Object.entries(ages).map(([hashKey, age]) => ({
    hashKey,
    textHash: `text ${age}`,
    translatedText: `<b>${hashKey}</b>`,
    timestamp: Date.now() - age * day,
  }));
  await page.evaluate((list) => module.TranslationCacheDB.put(list), records);
}

const getStoredKeys = (keys: string[]) =>
  page.evaluate(async (list) => {
    const records = await module.TranslationCacheDB.get(list);
    return records.map((record) => record?.hashKey ?? null);
  }, keys);

test('finds translations again in the order asked for, also on the next page', async () => {
  await openCache();
  await store({ a: 0, b: 0 });
  await page.goto(site);
  await openCache({ ao3_cache_schema_version: 1 });
  expect(await getStoredKeys(['b', 'x', 'a'])).toEqual(['b', null, 'a']);
  await page.evaluate(() => module.TranslationCacheDB.deleteByTextHashes(['text 0']));
  expect(await getStoredKeys(['a', 'b'])).toEqual([null, null]);
});

test('a new data version empties the cache once', async () => {
  await openCache();
  await store({ a: 0 });
  await page.goto(site);
  await openCache();
  expect(await getStoredKeys(['a'])).toEqual([null]);
  const state = await page.evaluate(() => [
    GM_getValue('ao3_cache_schema_version'),
    Reflect.get(window, 'updates'),
  ]);
  expect(state).toEqual([1, 1]);
});

test('cleaning up deletes what expired, then what was not used for longest', async () => {
  await openCache();
  await store({ a: 40, b: 31, c: 20, d: 10, e: 5, f: 1 });
  await page.evaluate(() => module.TranslationCacheDB.updateTimestamps(['c', 'unknown']));
  const deleted = await page.evaluate(
    (expiry) => module.TranslationCacheDB.cleanup(2, expiry),
    Date.now() - 30 * day,
  );
  expect(deleted).toBe(4);
  expect(await getStoredKeys(['a', 'b', 'c', 'd', 'e', 'f'])).toEqual([
    null,
    null,
    'c',
    null,
    null,
    'f',
  ]);
});

test('holds 10,000 translations and cleans up once a day', async () => {
  await openCache({ ao3_cache_max_days: 'abc', ao3_cache_max_items: 9000 });
  const keys = Array.from({ length: 10_000 }, (_, i) => `key ${i}`);
  await store(Object.fromEntries(keys.map((key, i) => [key, i < 500 ? 31 : 1])));
  const count = () => page.evaluate(() => module.TranslationCacheDB.count());
  expect(await count()).toBe(10_000);
  await page.evaluate(() => module.TranslationCacheDB.autoCleanup());
  await expect.poll(count).toBe(9000);

  await store({ expired: 31 });
  await page.evaluate(() => module.TranslationCacheDB._cleanUpDaily());
  expect(await count()).toBe(9001);
});

test('translations are found while many others are cleaned up', async () => {
  await openCache();
  await store(Object.fromEntries(Array.from({ length: 3000 }, (_, i) => [`key ${i}`, 31])));
  await store({ fresh: 0 });
  const ends = await page.evaluate(async (expiry) => {
    const order: string[] = [];
    await Promise.all([
      module.TranslationCacheDB.cleanup(10, expiry).then((deleted) =>
        order.push(`${deleted} gone`),
      ),
      module.TranslationCacheDB.get(['fresh']).then(([record]) => order.push(record!.hashKey)),
    ]);
    return order;
  }, Date.now() - day);
  expect(ends).toEqual(['fresh', '3000 gone']);
});

test('rebuilds a database that a later version left behind', async () => {
  await page.evaluate(
    () =>
      new Promise<void>((resolve) => {
        const request = indexedDB.open('YarrowenCacheDB', 2);
        request.addEventListener('success', () => {
          request.result.close();
          resolve();
        });
      }),
  );
  await openCache();
  await store({ a: 0 });
  expect(await getStoredKeys(['a'])).toEqual(['a']);
});

test('a page without a database translates without a cache', async () => {
  await addValueStore(page);
  await loadModule(page, file);
  const results = await page.evaluate(async () => {
    const cache = module.TranslationCacheDB;
    Object.defineProperty(window, 'indexedDB', {
      get() {
        throw new DOMException('The operation is insecure.', 'SecurityError');
      },
    });
    await cache.init();
    await cache.put([{ hashKey: 'a', textHash: '', translatedText: '', timestamp: 0 }]);
    return [await cache.get(['a', 'b']), await cache.count(), await cache.cleanup(0, 0)];
  });
  expect(results).toEqual([[null, null], 0, 0]);
});
