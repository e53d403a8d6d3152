/*
 * Pins the exact text of the sheets for the two filter engines, and the text rule that they can
 * include. One small fixes text and its index serve all the sheets, and each test changes a
 * neutral light theme only where it needs to. The CSS engine is compared as a whole string, so the
 * order of sections and the blank lines count. For the SVG engine the embedded filter is decoded
 * again to read its matrix.
 */
import { expect, test } from 'vitest';
import { DEFAULT_THEME } from '../settings.ts';
import type { ThemeRecord } from '../settings.ts';
import { indexSitesFixesConfig } from '../site-fixes/lookup.ts';
import { getSVGReverseFilterMatrixValue } from './filter-values.ts';
import { createCSSFilterStyleSheet, createSVGFilterStylesheet } from './filter.ts';
import { createTextStyle } from './text-style.ts';

const fixes = `*

INVERT
img,
video

NO INVERT
.plain

CSS
.note { color: red; }
`;
const index = indexSitesFixesConfig(fixes);
const neutral: ThemeRecord = { ...DEFAULT_THEME, mode: 0 };

function createSheet(change: Partial<ThemeRecord>, isTopFrame = true): string {
  const theme = { ...neutral, ...change };
  return createCSSFilterStyleSheet(theme, 'https://a.example/', isTopFrame, fixes, index);
}

/**
 * Each selector has a rule of its own, since a browser drops a whole rule when it doesn't know one
 * selector in the list.
 */
const fullScreenRules = [':-webkit-full-screen', ':-moz-full-screen', ':fullscreen']
  .map(
    (selector) => `${selector}, ${selector} * {
  -webkit-filter: none !important;
  filter: none !important;
}`,
  )
  .join('\n');

test('a dark sheet inverts the page and turns back what the fix names', () => {
  // The `:root:not(:fullscreen)` rule and the white background belong to an html filter that
  // covers the whole page, so this text needs a `firefoxVersion` that compares as 102.0 or later.
  expect(createSheet({ mode: 1, brightness: 110, sepia: 5 })).toBe(`@media screen {

/* Leading rule */
html {
  -webkit-filter: invert(100%) hue-rotate(180deg) brightness(110%) sepia(5%) !important;
  filter: invert(100%) hue-rotate(180deg) brightness(110%) sepia(5%) !important;
}

/* Reverse rule */
img,
video {
  -webkit-filter: invert(100%) hue-rotate(180deg) !important;
  filter: invert(100%) hue-rotate(180deg) !important;
}
.plain {
  -webkit-filter: none !important;
  filter: none !important;
}

/* Full screen */
${fullScreenRules}
:root:not(:fullscreen) :fullscreen {
  -webkit-filter: invert(100%) hue-rotate(180deg) !important;
  filter: invert(100%) hue-rotate(180deg) !important;
}

/* Page background */
html {
  background: rgb(255,255,255) !important;
}
body {
  isolation: isolate !important;
}

/* Custom rules */
.note { color: red; }

}`);
});

test('a neutral light sheet filters nothing', () => {
  expect(createSheet({})).toBe(`@media screen {

/* Full screen */
${fullScreenRules}

/* Page background */
html {
  background: rgb(255,255,255) !important;
}
body {
  isolation: isolate !important;
}

}`);
});

test('a frame inside the page leaves the filter to the page', () => {
  const sheet = createSheet({ mode: 1 }, false);
  // The frame is drawn inside the filtered page, so a second leading filter would invert it back
  // to light.
  expect(sheet).not.toMatch(/Leading rule|Page background|:root/);
  expect(sheet).toMatch(/Reverse rule[^]+Custom rules/);
});

test('behind a filtered body the page itself is dark', () => {
  const theme: ThemeRecord = { ...neutral, mode: 1, contrast: 90 };
  const sheet = createSVGFilterStylesheet(theme, 'https://a.example/', true, fixes, index);
  // The body's filter doesn't reach the root's background, so the colour is computed: white
  // inverts to 0, and contrast 90% lifts that to 0.05 × 255 = 12.75, rounded to 13.
  expect(sheet).toContain('html {\n  background: rgb(13,13,13) !important;');
  const [, document = ''] = /body \{\n[^]*?base64,([^#]+)#noctilumen-filter\)/.exec(sheet)!;
  // Contrast scales the inversion's 0.333 and -0.667 by 0.9. The text stops before the fifth
  // number, so the row's offset isn't checked.
  expect(atob(document)).toContain(
    '<feColorMatrix type="matrix" values="0.300 -0.600 -0.600 0.000 ',
  );
});

test('the SVG filter that turns back inverts', () => {
  expect(getSVGReverseFilterMatrixValue()).toBe(
    '0.333 -0.667 -0.667 0.000 1.000 -0.667 0.333 -0.667 0.000 1.000 ' +
      '-0.667 -0.667 0.333 0.000 1.000 0.000 0.000 0.000 1.000 0.000',
  );
});

test.each([
  ['"Open Sans", serif', '"Open Sans", serif'],
  ['Arial; } body { display: none', 'Arial'],
  ['Arial</style><script>', 'Arial'],
  ['Arial /* ', 'Arial'],
  ['Arial\n}', 'Arial'],
  ['Arial (', 'Arial'],
  ['Arial [', 'Arial'],
  [String.raw`Arial \7d`, 'Arial'],
])('the font %j becomes %j', (fontFamily, expected) => {
  const style = createTextStyle({ useFont: true, fontFamily, textStroke: 0 });
  expect(style.split('\n').slice(1)).toEqual([`  font-family: ${expected} !important;`, '}']);
});

test('a text style without font or outline declares nothing', () => {
  const style = createTextStyle({ useFont: true, fontFamily: '', textStroke: 0 });
  expect(style).toMatch(/^\*:not\(pre, pre \*, code, .*\) \{\n\}$/);
});
