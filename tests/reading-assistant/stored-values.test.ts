import type { Page } from 'puppeteer-core';
import { beforeAll, beforeEach, expect, test } from 'vitest';
import { answer, evaluateInBackground, openPage, requestsTo, tryAgain } from '../harness/index.ts';
import { installWithExposedInterface, waitForInterface } from './exposed-interface.ts';

beforeAll(installWithExposedInterface);
beforeEach(() => evaluateInBackground('yarrowen', () => browser.storage.local.clear()));

/** Opens a page that runs `script` first and notes in `heard` what its listener is called with. */
async function open(path: string, script = ''): Promise<Page> {
  const address = `archiveofourown.org/${path}`;
  answer(address, { body: `<!doctype html><script>${script}</script><p>Text` });
  const page = await openPage(address);
  await waitForInterface(page);
  await page.evaluate(() => {
    const heard: unknown[] = [];
    Object.assign(window, { heard });
    GM_addValueChangeListener?.('list', (...change) => heard.push(change));
  });
  return page;
}

const add = (page: Page, entry: string) =>
  page.evaluate((added) => GM_setValue('list', [...GM_getValue('list', []), added]), entry);
const getList = (page: Page) => page.evaluate(() => GM_getValue('list'));
const getHeard = (page: Page) => page.evaluate(() => Reflect.get(window, 'heard'));
const getStored = (key: string) =>
  evaluateInBackground('yarrowen', (name) => browser.storage.local.get(name), key);

test('two tabs keep every entry of a list that both add to', async () => {
  const first = await open('first');
  const second = await open('second');
  await add(second, 'a');
  await first.bringToFront();
  await expect.poll(() => getList(first)).toEqual(['a']);
  await add(first, 'b');
  await second.bringToFront();
  await expect.poll(() => getList(second)).toEqual(['a', 'b']);
  await second.evaluate(() => GM_deleteValue('list'));
  await first.bringToFront();
  await expect.poll(() => getList(first)).toBe(undefined);

  // Nobody hears of the changes that are his own.
  expect(await getHeard(first)).toEqual([
    ['list', undefined, ['a'], true],
    ['list', ['a', 'b'], undefined, true],
  ]);
  expect(await getHeard(second)).toEqual([['list', ['a'], ['a', 'b'], true]]);
});

test('a tab hears of what another writes while it is being hidden', async () => {
  const first = await open('first');
  await open(
    'second',
    `addEventListener('blur', () => setTimeout(() => GM_setValue('list', [1])))`,
  );
  await first.bringToFront();
  await expect.poll(() => getList(first)).toEqual([1]);
});

test('a new page does not wait for a lock that another page holds', async () => {
  const values = { openai_key_lock: {}, ao3_rate_limit_lock_openai: {}, openai_key_index: 1 };
  await evaluateInBackground('yarrowen', (stored) => browser.storage.local.set(stored), values);
  const page = await open('first');
  const seen = await page.evaluate(
    (keys) => keys.map((key) => GM_getValue(key)),
    Object.keys(values),
  );
  expect(seen).toEqual([undefined, undefined, 1]);
});

test('a write that comes before the fresh values wins, for its own key', async () => {
  const writeWhenShown = `document.addEventListener('visibilitychange', () => {
    if (!document.hidden) GM_setValue('list', ['own']);
  })`;
  const first = await open('first', writeWhenShown);
  const second = await open('second');
  await second.evaluate(() => {
    GM_setValue('list', ['foreign']);
    GM_setValue('other', 'fresh');
  });
  await expect.poll(() => getStored('other')).toEqual({ other: 'fresh' });
  await first.bringToFront();
  await expect.poll(() => first.evaluate(() => GM_getValue('other'))).toBe('fresh');
  expect(await getList(first)).toEqual(['own']);
  expect(await getHeard(first)).toEqual([]);
  expect(await getStored('list')).toEqual({ list: ['own'] });
});

/** Sets `wasKept` on a page that comes back from the back-forward cache. */
const noteReturn = `addEventListener('pageshow', (event) => { window.wasKept = event.persisted });`;

async function goBack(page: Page): Promise<void> {
  await page.evaluate(() => history.back());
  await expect.poll(() => page.evaluate(() => Reflect.get(window, 'wasKept'))).toBe(true);
}

test(
  'Back keeps what the page before has written, even while it was being left',
  tryAgain,
  async () => {
    const page = await open('list', noteReturn);
    const addLate = `addEventListener('pagehide', () => {
    GM_setValue('list', [...GM_getValue('list'), 'late']);
  });`;
    answer('archiveofourown.org/work', { body: `<!doctype html><script>${addLate}</script>` });
    await page.goto('https://archiveofourown.org/work');
    await waitForInterface(page);
    await add(page, 'first');
    await page.evaluate(() => GM_setValue('early', 1));
    await goBack(page);
    await expect.poll(() => getList(page)).toEqual(['first', 'late']);
    await expect.poll(() => page.evaluate(() => GM_getValue('early'))).toBe(1);
    await add(page, 'second');
    await expect.poll(() => getStored('list')).toEqual({ list: ['first', 'late', 'second'] });
    expect(await getHeard(page)).toEqual([['list', undefined, ['first', 'late'], true]]);
  },
);

test(
  'a request that is still open when Back shows its page again fails at once',
  tryAgain,
  async () => {
    const url = 'https://api.openai.com/reply';
    answer(url, { delay: 5000 });
    answer('example.com/', { body: 'Text' });
    const page = await open('list', noteReturn);
    await page.evaluate((address) => {
      const outcomes: unknown[] = [];
      Object.assign(window, { outcomes });
      GM_xmlhttpRequest({
        url: address,
        onload: () => outcomes.push('onload'),
        onerror: ({ status, error }) => outcomes.push({ status, error }),
      });
    }, url);
    await expect.poll(() => requestsTo(url)).toHaveLength(1);
    await page.goto('https://example.com/');
    await goBack(page);
    await expect
      .poll(() => page.evaluate(() => Reflect.get(window, 'outcomes')))
      .toEqual([{ status: 0, error: '网络请求错误' }]);
  },
);

test.each([
  { how: 'for another site', leave: (page: Page) => page.goto('https://example.com/') },
  { how: 'by closing it', leave: (page: Page) => page.close({ runBeforeUnload: false }) },
])('what is written while the page is left $how is stored', { retry: 4 }, async ({ leave }) => {
  // On a busy machine the process of a closed page can end before it has told anybody.
  answer('example.com/', { body: 'Text' });
  const values = { a: 1, b: 1, c: 1, d: 1 };
  const write = `for (const key of 'abcd') GM_setValue(key, 1)`;
  const page = await open('first', `addEventListener('pagehide', () => { ${write} })`);
  await leave(page);
  await expect
    .poll(() => evaluateInBackground('yarrowen', () => browser.storage.local.get()))
    .toEqual(values);
});
