import type { Page } from 'puppeteer-core';
import { beforeEach, expect, test } from 'vitest';
import { answer, openPage } from '../harness/index.ts';
import { setTheme, switchExtension } from './ask-background.ts';
import { visibleColor } from './visible-color.ts';

declare global {
  var wasKept: boolean | undefined;
}

const photo = `<svg xmlns="http://www.w3.org/2000/svg" width="50" height="50">
  <rect width="50" height="50" fill="#f0d0a0"/></svg>`;
const isPhoto = ([red = 0, , blue = 0]: number[]) => red > 200 && blue > 120 && blue < 180;
const isDark = (color: number[]) => Math.max(...color) < 60;

beforeEach(async () => {
  await switchExtension(true);
  await setTheme({ engine: 'cssFilter' });
});

function isFiltered(page: Page): Promise<boolean> {
  return page.evaluate(() => getComputedStyle(document.documentElement).filter !== 'none');
}

test.each(["default-src *; style-src * 'unsafe-inline'", "default-src 'self'; img-src *"])(
  'the page is dark and photos keep their colours under the policy %s',
  async (policy) => {
    const headers = { 'content-security-policy': policy };
    const content = '<p><img src="https://photo.example/light.svg"></p>';
    answer('photo.example/light.svg', { body: photo });
    answer('plain.example/', { body: `<!doctype html>${content}<iframe src="/frame">`, headers });
    answer('plain.example/frame', { body: `<!doctype html>${content}`, headers });
    const page = await openPage('plain.example');
    const frame = await page.$eval('iframe', (element) => {
      const { x, y } = element.getBoundingClientRect();
      return { x, y };
    });
    for (const { x, y } of [{ x: 0, y: 0 }, frame]) {
      await expect.poll(() => visibleColor(page, x + 30, y + 40)).toSatisfy(isPhoto);
      expect(await visibleColor(page, x + 90, y + 40)).toSatisfy(isDark);
    }
  },
);

test('Back shows the state that holds now', async () => {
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
