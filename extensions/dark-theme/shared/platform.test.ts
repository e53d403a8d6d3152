/*
 * Checks version comparison, the detection of mobile devices and the addresses built from the
 * interface language or a post's id. The browser's globals are replaced by small stubs, which are
 * removed after each test.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { compareChromeVersions, getUILanguage } from './platform.ts';
import { getBlogPostURL, getHelpURL } from './site-addresses.ts';

afterEach(() => vi.unstubAllGlobals());

function setUILanguage(language: string): void {
  vi.stubGlobal('browser', { i18n: { getUILanguage: () => language } });
}

// Missing parts count as zero, so 102 equals 102.0, but an empty version ranks above 102.0.
test.each([
  { a: '101.9', b: '102.0', expected: -1 },
  { a: '128.0', b: '102.0', expected: 1 },
  { a: '102', b: '102.0', expected: 0 },
  { a: '102.0.1', b: '102.0', expected: 1 },
  { a: '', b: '102.0', expected: 1 },
])('version "$a" compares with $b as $expected', ({ a, b, expected }) => {
  expect(compareChromeVersions(a, b)).toBe(expected);
});

test.each([
  { device: 'Android 15; Mobile', expected: true },
  { device: 'Android 15; Tablet', expected: true },
  { device: 'X11; Linux x86_64', expected: false },
])('$device is mobile: $expected', async ({ device, expected }) => {
  // `isMobile` is a plain value, not a function, so the module is loaded anew once the stub is in
  // place.
  vi.resetModules();
  vi.stubGlobal('navigator', { userAgent: `Mozilla/5.0 (${device}; rv:153.0) Firefox/153.0` });
  const { isMobile } = await import('./platform.ts');
  expect(isMobile).toBe(expected);
});

// A regional page needs its exact code; otherwise the language before the dash is tried, then
// English. So `zh-HK` doesn't get the `zh-CN` page.
test.each([
  { language: 'zh-CN', page: 'zh-CN' },
  { language: 'pt-BR', page: 'pt' },
  { language: 'sr-Latn', page: 'sr' },
  { language: 'zh-HK', page: 'en' },
  { language: 'fil', page: 'en' },
])('help in $language is the page $page', ({ language, page }) => {
  setUILanguage(language);
  expect(new URL(getHelpURL()).pathname).toBe(`/help/${page}/`);
});

test('a language code loses its mark of the Mac', () => {
  setUILanguage('en-mac');
  expect(getUILanguage()).toBe('en');
});

test('the id of a blog post stays one part of its address', () => {
  // Unescaped, the two dots and slash would climb out of `/blog/`, and the question mark would
  // start a query.
  expect(new URL(getBlogPostURL('../a?b')).pathname).toBe('/blog/..%2Fa%3Fb/');
});
