import type { Page } from 'puppeteer-core';
import { beforeAll, expect, test } from 'vitest';
import type { ImageDetails } from '../../../extensions/dark-theme/inject/dynamic-theme/types.ts';
import { loadModule, openPage } from '../../harness/index.ts';

declare const module: typeof import('../../../extensions/dark-theme/inject/dynamic-theme/images/image-analysis.ts');

let page: Page;

beforeAll(async () => {
  page = await openPage('about:blank');
  await loadModule(page, 'extensions/dark-theme/inject/dynamic-theme/images/image-analysis.ts');
});

interface Drawing {
  width: number;
  height: number;
  color: string;
  /** The share of the image, from its left, that has the colour; the rest is clear. */
  share?: number;
}

const grey = { r: 204, g: 204, b: 204, a: 1 };

test.each<[string, Drawing, Partial<ImageDetails>]>([
  [
    'a grey square',
    { width: 512, height: 512, color: '#ccc' },
    { isLight: true, isLarge: false, solidColor: grey },
  ],
  ['a larger one', { width: 513, height: 512, color: '#ccc' }, { isLarge: true, dataURL: '' }],
  [
    'a long line',
    { width: 4000, height: 1, color: '#ccc' },
    { isLight: true, isTransparent: false, solidColor: grey },
  ],
  [
    'a dark shape',
    { width: 100, height: 100, color: '#222', share: 0.5 },
    { isDark: true, isTransparent: true, solidColor: null },
  ],
  [
    'nothing',
    { width: 9, height: 9, color: '#0000' },
    { isDark: false, isLight: false, isTransparent: true, solidColor: null },
  ],
])('%s', async (_name, drawing, expected) => {
  const details = await page.evaluate(({ width, height, color, share = 1 }) => {
    const canvas = document.createElement('canvas');
    Object.assign(canvas, { width, height });
    const context = canvas.getContext('2d')!;
    context.fillStyle = color;
    context.fillRect(0, 0, width * share, height);
    return module.getImageDetails(canvas.toDataURL());
  }, drawing);
  expect(details).toMatchObject({
    width: drawing.width,
    height: drawing.height,
    useViewBox: false,
    ...expected,
  });
});

test.each([
  [`viewBox="0 0 24 16"`, { width: 24, height: 16, useViewBox: true }],
  [`viewBox='0,0,24,16' stroke-width="2"`, { width: 24, height: 16, useViewBox: true }],
  [`viewBox="0 0 24 16" width="48" height="32"`, { width: 48, height: 32, useViewBox: false }],
  [`viewBox="0 0 1440 320"`, { useViewBox: true, dataURL: '' }],
])('an SVG with %s', async (size, expected) => {
  const svg = `<?xml version="1.0"?><svg xmlns="http://www.w3.org/2000/svg" ${size}><text>é</text><path d="M0 0h9999v9999H0z"/></svg>`;
  const url = `data:image/svg+xml,${encodeURIComponent(svg)}`;
  const details = await page.evaluate((address) => module.getImageDetails(address), url);
  expect(details).toMatchObject({ ...expected, isDark: true });
});

test('what is no image is reported', async () => {
  const load = page.evaluate(() => module.getImageDetails('data:text/html,<p>'));
  await expect(load).rejects.toThrow('Unable to load image');
});
