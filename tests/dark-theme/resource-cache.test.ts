/*
 * Runs the cache in an extension page and checks its two grounds for forgetting: lack of room and
 * age. The page is opened and the module loaded again before each test, so no entry passes from
 * one test to the next.
 */
import type { Page } from 'puppeteer-core';
import { beforeEach, expect, test } from 'vitest';
import { loadModule, openExtensionPage } from '../harness/index.ts';

declare const module: typeof import('../../extensions/dark-theme/background/resource-cache.ts');

let background: Page;

beforeEach(async () => {
  background = await openExtensionPage('noctilumen', '/blank-test-page.html');
  await loadModule(background, 'extensions/dark-theme/background/resource-cache.ts');
});

test('the least recently used resources make room for a new one', async () => {
  const kept = await background.evaluate(() => {
    const cache = new module.LimitedCacheStorage();
    // At two bytes a character this is a quarter of the quota, so four entries fill it. Reading
    // `a` leaves `b` as the least recently used, and `e` takes its place.
    const quarter = 'a'.repeat(module.LimitedCacheStorage.QUOTA_BYTES / 8);
    for (const url of ['a', 'b', 'c', 'd']) cache.set(url, quarter);
    cache.get('a');
    cache.set('e', quarter);
    // Five quarters can never fit, so the entry is refused without pushing out the others.
    cache.set('too large', quarter.repeat(5));
    return ['a', 'b', 'c', 'd', 'e', 'too large'].filter((url) => cache.has(url));
  });
  expect(kept).toEqual(['a', 'c', 'd', 'e']);
});

test('a resource is forgotten ten minutes after its last use', async () => {
  const kept = await background.evaluate(() => {
    const cache = new module.LimitedCacheStorage();
    const start = Date.now();
    const goTo = (minutes: number) => {
      Date.now = () => start + minutes * 60_000;
    };
    cache.set('unused', 'text');
    cache.set('used', 'text');
    goTo(9);
    cache.get('used');
    // `used` was read at minute 9 and is now two minutes old; `unused` is eleven.
    goTo(11);
    cache.removeExpiredRecords();
    return ['unused', 'used'].filter((url) => cache.has(url));
  });
  expect(kept).toEqual(['used']);
  expect(await background.evaluate(() => browser.alarms.get('network'))).toBeTruthy();
});
