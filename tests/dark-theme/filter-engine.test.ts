import type { Page } from 'puppeteer-core';
import { beforeEach, expect, test } from 'vitest';
import { answer, openPage } from '../harness/index.ts';
import { setTheme, switchExtension } from './ask-background.ts';

declare global {
  var wasKept: boolean | undefined;
}

beforeEach(async () => {
  await switchExtension(true);
  await setTheme({ engine: 'cssFilter' });
});

function isFiltered(page: Page): Promise<boolean> {
  return page.evaluate(() => getComputedStyle(document.documentElement).filter !== 'none');
}

test('Back and Forward show the state that holds now', async () => {
  const headers = { 'cache-control': 'max-age=60' };
  const body = '<script>onpageshow = (event) => { window.wasKept = event.persisted }</script>';
  answer('first.example/', { body, headers });
  answer('second.example/', { body, headers });
  const page = await openPage('first.example');
  await page.goto('https://second.example/');
  await expect.poll(() => isFiltered(page)).toBe(true);
  await switchExtension(false);
  await expect.poll(() => isFiltered(page)).toBe(false);
  // It waits for a load that pages from the cache don't have.
  page.goBack({ timeout: 1000 }).catch(() => {});
  await expect
    .poll(() => page.evaluate(() => [location.host, globalThis.wasKept]))
    .toEqual(['first.example', true]);
  await expect.poll(() => isFiltered(page)).toBe(false);
  await switchExtension(true);
  await expect.poll(() => isFiltered(page)).toBe(true);
  page.goForward({ timeout: 1000 }).catch(() => {});
  await expect.poll(() => page.evaluate(() => location.host)).toBe('second.example');
  await expect.poll(() => isFiltered(page)).toBe(true);
});

test('the browser goes on showing the tree of an XML document', async () => {
  const source = '<feed><entry>Text</entry></feed>';
  answer('plain.example/feed.xml', { body: source, type: 'application/xml' });
  answer('plain.example/', { body: '<p>Text' });
  const feed = await openPage('plain.example/feed.xml');
  const page = await openPage('plain.example');
  await expect.poll(() => isFiltered(page)).toBe(true);
  expect(await feed.evaluate(() => document.documentElement.outerHTML)).toBe(source);
});
