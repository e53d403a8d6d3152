import type { Page } from 'puppeteer-core';
import { beforeEach, expect, test } from 'vitest';
import { answer, loadModule, openExtensionPage, requestsTo } from '../harness/index.ts';
import { homepage, loadReleasedModule } from './released-module.ts';

declare const module: typeof import('../../extensions/dark-theme/background/newsmaker.ts');

const feed = `${homepage}/blog/posts.json`;
const file = 'extensions/dark-theme/background/newsmaker.ts';

let background: Page;

beforeEach(async () => {
  background = await openExtensionPage('noctilumen', '/blank-test-page.html');
  await background.evaluate(async () => {
    await browser.storage.local.clear();
    await browser.storage.sync.clear();
  });
});

async function publish(...items: object[]): Promise<void> {
  const defaults = { date: '2026-12-01', headline: 'News' };
  const body = JSON.stringify(items.map((item) => ({ ...defaults, ...item })));
  answer(feed, { body, type: 'application/json' });
}

async function readNews() {
  await background.evaluate(() => module.Newsmaker.updateNews());
  return background.evaluate(() => module.Newsmaker.getLatest());
}

const getBadge = () => background.evaluate(() => browser.browserAction.getBadgeText({}));

test('the newest item shows its badge until it has been displayed', async () => {
  await loadReleasedModule(background, file);
  await publish({ id: 'new', badge: 'NEW' }, { id: 'old', badge: 'OLD' });
  await readNews();
  expect(await getBadge()).toBe('NEW');
  await background.evaluate(() => module.Newsmaker.markAsDisplayed(['new']));
  expect(await getBadge()).toBe('');
  expect(await readNews()).toMatchObject([
    { id: 'new', read: false, displayed: true },
    { id: 'old', read: false, displayed: false },
  ]);
});

test('items marked at the same time are all remembered, in both areas', async () => {
  await loadReleasedModule(background, file);
  await publish({ id: 'a' }, { id: 'b' }, { id: 'c' });
  await background.evaluate(async () => {
    await browser.storage.sync.set({ readNews: ['a'] });
    await Promise.all([module.Newsmaker.markAsRead(['b']), module.Newsmaker.markAsRead(['c'])]);
  });
  expect((await readNews()).map(({ read }) => read)).toEqual([true, true, true]);
  const stored = await background.evaluate(() => browser.storage.local.get('readNews'));
  expect(stored).toEqual({ readNews: ['a', 'b', 'c'] });
});

test('addresses from the feed are encoded, or dropped when they are not secure', async () => {
  await loadReleasedModule(background, file);
  await publish({ id: '../a?b', icon: 'http://example.com/a.png', badge: 5 });
  const [item] = await readNews();
  expect(item?.url).toBe(`${homepage}/blog/..%2Fa%3Fb/`);
  expect([item?.icon, item?.badge]).toEqual([undefined, undefined]);
});

test.each([
  { name: 'no list', reply: { body: '{}' } },
  { name: 'no JSON', reply: { body: '<p>Down' } },
  { name: 'an item without a date', reply: { body: '[{"id":"a","headline":"A","date":"soon"}]' } },
])('a feed with $name leaves the news as they are', async ({ reply }) => {
  await loadReleasedModule(background, file);
  await publish({ id: 'kept' });
  await readNews();
  answer(feed, reply);
  expect(await readNews()).toMatchObject([{ id: 'kept' }]);
});

test('nothing is requested while there is no address', async () => {
  await loadModule(background, file);
  expect(await readNews()).toEqual([]);
  expect(requestsTo('noctilumen.example.org')).toEqual([]);
});
