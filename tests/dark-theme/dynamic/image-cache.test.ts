import type { Page } from 'puppeteer-core';
import { beforeEach, expect, test } from 'vitest';
import type { ImageDetails } from '../../../extensions/dark-theme/inject/dynamic-theme/types.ts';
import { answer, loadModule, openPage } from '../../harness/index.ts';

declare const module: typeof import('../../../extensions/dark-theme/inject/dynamic-theme/images/image-cache.ts');

let page: Page;

beforeEach(async () => {
  answer('images.example/', { body: '<p>Page</p>' });
  page = await openPage('images.example');
  await loadModule(page, 'extensions/dark-theme/inject/dynamic-theme/images/image-cache.ts');
});

const details: Omit<ImageDetails, 'src'> = {
  dataURL: 'data:image/png;base64,AAAA',
  width: 1,
  height: 1,
  useViewBox: false,
  isStretched: false,
  isDark: false,
  isLight: true,
  isTransparent: false,
  isLarge: false,
  solidColor: { r: 1, g: 2, b: 3, a: 1 },
};

/** Each image is of this many characters. */
async function store(names: string[], length = 10): Promise<void> {
  const images = names.map((name) => ({
    ...details,
    src: `https://images.example/${name}`,
    dataURL: details.dataURL.padEnd(length, 'A'),
  }));
  await page.evaluate((list) => {
    for (const image of list) module.writeImageDetailsCache(image.src, image);
    module.writeImageDetailsQueue();
  }, images);
}

function readNames(): Promise<string[]> {
  return page.evaluate(() => {
    const known = new Map<string, ImageDetails>();
    module.readImageDetailsCache(known);
    return [...known.keys()].map((url) => url.replace('https://images.example/', ''));
  });
}

test('images are remembered over several pages', async () => {
  await store(['a', 'b']);
  await store(['a', 'c']);
  expect(await readNames()).toEqual(['b', 'a', 'c']);
});

test('the oldest give way to the latest', async () => {
  const names = Array.from({ length: 40 }, (_, i) => `${i}`);
  await store(names.slice(0, 20), 40_000);
  await store(names.slice(20), 40_000);
  const kept = await readNames();
  expect(kept).toEqual(names.slice(-kept.length));
  const length = await page.evaluate(() => JSON.stringify(sessionStorage).length);
  expect(length).toBeGreaterThan(300_000);
  expect(length).toBeLessThan(600_000);
});

test('what the page has put there instead is left out', async () => {
  await store(['good', 'text', 'script', 'size']);
  await page.evaluate(() => {
    const change = (name: string, edit: (text: string) => string): void => {
      const key = `__noctilumen__imageDetails_v2_https://images.example/${name}`;
      sessionStorage.setItem(key, edit(sessionStorage.getItem(key)!));
    };
    change('text', () => '"text"');
    change('script', (text) => text.replace('data:image/png', 'javascript:'));
    change('size', (text) => text.replace('"width":1', '"width":"1\\""'));
  });
  expect(await readNames()).toEqual(['good']);
});
