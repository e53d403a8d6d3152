/*
 * Checks the static engine's sheets against a small themes text with one common block and three
 * site blocks. `createSheet` indexes the text and builds a sheet for a URL, and `getValue` reads a
 * single colour back out of it. The table of colours uses a URL that no site block names, so it
 * sees the common rules alone. The other tests look at how common, site and font parts are joined
 * or left out.
 */
import { expect, test } from 'vitest';
import { DEFAULT_THEME } from '../settings.ts';
import type { ThemeRecord } from '../settings.ts';
import { indexSitesFixesConfig } from '../site-fixes/lookup.ts';
import { createStaticStylesheet } from './static.ts';

const text = `*

NEUTRAL BG
body

NEUTRAL BG ACTIVE
.a
.b

NEUTRAL TEXT ACTIVE
a

NEUTRAL BORDER
td

RED BG ACTIVE
.error

RED BORDER
.error

BLUE BORDER
.info

FADE BG
.overlay
==
site.test/*/edit

INVERT
img
==
site.test

NO COMMON

NO IMAGE
.hero
==
empty.test

GREEN BG
`;

function createSheet(url: string, theme: Partial<ThemeRecord> = {}, fixes = text): string {
  const index = indexSitesFixesConfig(fixes);
  return createStaticStylesheet({ ...DEFAULT_THEME, ...theme }, url, true, fixes, index);
}

/** The value that the sheet gives to exactly this selector text. */
function getValue(sheet: string, selector: string, property: string): string | undefined {
  // Splitting at the closing braces leaves one rule in each part, and a section comment before it
  // is stripped. The match takes in the opening brace and the property, so ".error" finds neither
  // ".error:hover" nor its own rule for another property.
  const rule = sheet
    .split('}\n')
    .map((part) => part.replace(/^\/\*.*\*\/\n/, ''))
    .find((part) => part.startsWith(`${selector} {\n    ${property}: `));
  return /: (.*) !important;/.exec(rule ?? '')?.[1];
}

const backgroundOfActive = ['.a,\n.b', 'background-color'] as const;
const backgroundOfHovered = ['.a:hover,\n.b:hover', 'background-color'] as const;
const backgroundOfPressed = [
  '.a:active, .a:focus,\n.b:active, .b:focus',
  'background-color',
] as const;

// With brightness 50 the sliders change the palette before the mix, and the partner stays pure
// white: 16 becomes 8, and on hover 8 × 0.925 + 255 × 0.075 = 26.5, rounded to 27.
test.each<{ theme: Partial<ThemeRecord>; rule: readonly [string, string]; value: string }>([
  { theme: {}, rule: ['body', 'background-color'], value: 'rgb(16, 20, 23)' },
  { theme: {}, rule: backgroundOfActive, value: 'rgb(16, 20, 23)' },
  { theme: {}, rule: backgroundOfHovered, value: 'rgb(34, 38, 40)' },
  { theme: {}, rule: backgroundOfPressed, value: 'rgb(40, 44, 46)' },
  { theme: {}, rule: ['a:hover', 'color'], value: 'rgb(189, 182, 168)' },
  { theme: {}, rule: ['a:active, a:focus', 'color'], value: 'rgb(211, 207, 197)' },
  { theme: {}, rule: ['td', 'border-color'], value: 'rgb(92, 89, 81)' },
  { theme: {}, rule: ['.error:hover', 'background-color'], value: 'rgb(78, 11, 34)' },
  { theme: {}, rule: ['.error', 'border-color'], value: 'rgb(156, 77, 67)' },
  { theme: {}, rule: ['.overlay', 'background-color'], value: 'rgba(16, 20, 23, 0.5)' },
  { theme: { mode: 0 }, rule: backgroundOfHovered, value: 'rgb(255, 243, 230)' },
  { theme: { mode: 0 }, rule: ['a:hover', 'color'], value: 'rgb(64, 64, 64)' },
  { theme: { mode: 0 }, rule: ['td', 'border-color'], value: 'rgb(128, 121, 114)' },
  { theme: { mode: 0 }, rule: ['.info', 'border-color'], value: 'rgb(101, 116, 200)' },
  { theme: { brightness: 50 }, rule: backgroundOfActive, value: 'rgb(8, 10, 12)' },
  { theme: { brightness: 50 }, rule: backgroundOfHovered, value: 'rgb(27, 28, 30)' },
  { theme: { mode: 0, sepia: 100 }, rule: backgroundOfActive, value: 'rgb(255, 255, 228)' },
])('with $theme, $rule is $value', ({ theme, rule, value }) => {
  expect(getValue(createSheet('https://any.test/', theme), ...rule)).toBe(value);
});

test('a site adds to the common rules or does without them', () => {
  const sheet = createSheet('https://empty.test/');
  expect(sheet).toMatch(/^\/\* Common theme \*\/\nbody \{/);
  // The block's only colour list is empty, so its title stands last with no rule after it.
  expect(sheet).toMatch(/\n\/\* Theme for empty\.test \*\/$/);
  expect(createSheet('https://site.test/')).toBe(
    '/* Theme for site.test */\n.hero {\n    background-image: none !important;\n}',
  );
});

test('a pattern never ends the comment that names it', () => {
  // Renaming the plain "site.test" block leaves the pattern block as the only site block for this
  // URL; the engine uses just one.
  const fixes = text.replace('==\nsite.test\n', '==\nother.test\n');
  expect(createSheet('https://site.test/1/edit', {}, fixes)).toContain(
    '/* Theme for site.test/* /edit */\nimg {',
  );
});

test('the font comes last', () => {
  const sheet = createSheet('https://site.test/', { useFont: true, fontFamily: 'Lora' });
  expect(sheet).toMatch(/\n\/\* Font \*\/\n[^]*font-family: Lora !important;/);
});

test('without a common block there is no sheet', () => {
  // The site block does match here, but without a common block its rules aren't written either.
  expect(createSheet('https://site.test/', {}, 'site.test\n\nINVERT\nimg')).toBe('');
});
