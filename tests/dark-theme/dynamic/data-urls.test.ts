/*
 * Reads data URLs in a browser page and checks the MIME type and bytes that come out. All tests
 * share one page, loaded once.
 */
import type { Page } from 'puppeteer-core';
import { beforeAll, expect, test } from 'vitest';
import { loadModule, openPage } from '../../harness/index.ts';

declare const module: typeof import('../../../extensions/dark-theme/inject/dynamic-theme/resources/data-urls.ts');

let page: Page;

beforeAll(async () => {
  page = await openPage('about:blank');
  await loadModule(page, 'extensions/dark-theme/inject/dynamic-theme/resources/data-urls.ts');
});

// Base64 may hold blanks, line breaks and %3D for its padding. The MIME type comes back in lower
// case without parameters, "#icon" is cut off, and only the first comma ends the header.
test.each([
  ['data:text/plain;base64,aGk=', 'text/plain', 'hi'],
  ['data:text/plain;base64,aGk%3D', 'text/plain', 'hi'],
  ['data:text/plain;base64, a G\nk', 'text/plain', 'hi'],
  ['data:image/svg+xml;charset=utf-8,%3Csvg%3E…%c3%A9', 'image/svg+xml', '<svg>…é'],
  ['data:image/SVG+xml,<svg width="100%">#icon', 'image/svg+xml', '<svg width="100%">'],
  ['data:,a,b', '', 'a,b'],
])('reads %s', async (url, mimeType, text) => {
  const content = await page.evaluate((address) => {
    // Decoded within the page, as a byte array would not reach the test as one.
    const { bytes, ...rest } = module.readDataURL(address);
    return { ...rest, text: new TextDecoder().decode(bytes) };
  }, url);
  expect(content).toEqual({ mimeType, text });
});

test('SVG text keeps its letters', async () => {
  // Letters of two, three and four bytes: 9 × 10,000 + 11 for the tags = 90,011 bytes in UTF-8.
  const svg = `<svg>${'é漢😀'.repeat(10_000)}</svg>`;
  const copy = await page.evaluate((text) => {
    const { bytes } = module.readDataURL(module.writeSVGDataURL(text));
    return new TextDecoder().decode(bytes);
  }, svg);
  expect(copy).toBe(svg);
});
