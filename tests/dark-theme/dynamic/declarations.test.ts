/*
 * Opens a small page with the theme applied for each case and compares computed styles, or in a
 * few tests the colours painted on the screen, with the expected ones. Expected colours mostly
 * come from themed(), which is asked for a role (text, background or border) and the original
 * colour, so the cases state which role a colour must be given rather than its exact result. Many
 * cases pit two rules against each other, because what the theme adds for one rule must not
 * outlive a later rule that wins in the cascade. No test relies on the page of another.
 */
import { expect, test } from 'vitest';
import { styleOf } from '../../harness/index.ts';
import { visibleColor } from '../visible-color.ts';
import { applyTheme, halfOf, normalize, openThemedPage, themed } from './themed-page.ts';

const white = themed('background', 'white');

// The role does not follow from the property alone. A ground below a mask image from a URL is
// drawn like a sign and so counts as text, while "mask: none" or a gradient as mask leaves it a
// background. Faint black shadows stay black. Blend modes that darken become normal, unless the
// element has a ground of its own, as with #f64.
test.each([
  ['color: black', 'color', themed('text', 'black')],
  ['color: initial', 'color', themed('text', 'black')],
  ['background-color: WHITE', 'background-color', white],
  ['background: rgba(255, 255, 255, 0.5)', 'background-color', halfOf(white)],
  ['background-color: transparent', 'background-color', 'rgba(0, 0, 0, 0)'],
  ['background-color: #000; mask-image: url("data:,")', 'background-color', themed('text', '#000')],
  ['background: white; mask: none', 'background-color', white],
  ['background: white; mask: linear-gradient(#000, #0000)', 'background-color', white],
  ['outline: 1px solid #ddd', 'outline-color', themed('border', '#ddd')],
  ['fill: #333', 'fill', themed('text', '#333')],
  [
    'text-decoration: underline dotted #333 2px',
    'text-decoration',
    `underline 2px dotted ${themed('text', '#333')}`,
  ],
  ['scrollbar-color: gray white', 'scrollbar-color', `${themed('text', 'gray')} ${white}`],
  ['color-scheme: light', 'color-scheme', 'dark'],
  [
    'box-shadow: 0 0 1px, inset 0 0 2px white',
    'box-shadow',
    `rgb(0, 0, 0) 0px 0px 1px 0px, ${white} 0px 0px 2px 0px inset`,
  ],
  ['text-shadow: none', 'text-shadow', 'none'],
  ['box-shadow: 0 0 9px #0000000d', 'box-shadow', 'rgba(0, 0, 0, 0.05) 0px 0px 9px 0px'],
  ['box-shadow: 0 100px 9px #0000000d', 'box-shadow', 'rgba(0, 0, 0, 0.05) 0px 100px 9px 0px'],
  [
    'box-shadow: inset 0 1px 1px #0000000d',
    'box-shadow',
    'rgba(0, 0, 0, 0.05) 0px 1px 1px 0px inset',
  ],
  ['mix-blend-mode: multiply', 'mix-blend-mode', 'normal'],
  ['mix-blend-mode: darken', 'mix-blend-mode', 'normal'],
  ['mix-blend-mode: color-burn', 'mix-blend-mode', 'normal'],
  ['mix-blend-mode: screen', 'mix-blend-mode', 'screen'],
  ['mix-blend-mode: multiply; background: #f64', 'mix-blend-mode', 'multiply'],
  [
    'color: black; border-color: color-mix(in srgb, currentcolor 50%, transparent)',
    'border-top-color',
    halfOf(themed('text', 'black')),
  ],
])('themes "%s"', async (declarations, property, value) => {
  const page = await openThemedPage(`p { ${declarations} }`, '<p>text</p>');
  expect(normalize(await styleOf(page, 'p', property))).toBe(value);
});

// The p has the colour written out and the b takes it from --c, where its use cannot be seen in
// the value itself. Both must end up the same, also where the role depends on more than the
// property, as for the ground of a box 2px high.
test.each([
  ['accent-color', '#333'],
  ['stop-color', '#333'],
  ['flood-color', '#333'],
  ['scrollbar-color', '#333', ' rgb(255, 255, 255)'],
  ['text-shadow', '#0000000d', ' 0 0 9px'],
  ['list-style-image', '#333', ', white)', 'linear-gradient('],
  ['height: 2px; background-color', '#333'],
  ['height: 2px; background-color', '#e5e5e5'],
])('themes "%s: %s" alike from a variable', async (declaration, color, end = '', start = '') => {
  const page = await openThemedPage(
    `:root { --c: ${color} }
    p { ${declaration}: ${start}${toFunction(color)}${end} }
    b { ${declaration}: ${start}var(--c)${end} }`,
    '<p></p><b></b>',
  );
  // "height: 2px; background-color" gives "background-color"; a plain property name stays whole.
  const property = declaration.split(' ').at(-1)!;
  const value = await styleOf(page, 'p', property);
  // Equality alone would also hold if #333 had been left unthemed in both rules.
  expect(value).not.toContain(toFunction('#333'));
  expect(await styleOf(page, 'b', property)).toBe(value);
});

/** Plain scrollbar colours are themed in this form alone. */
function toFunction(color: string): string {
  return color === '#333' ? 'rgb(51, 51, 51)' : color;
}

// 0d is 13 of 255, about 5%. On a white page such a black shade makes a row slightly darker; on
// the dark page the row must become lighter instead, whether the shade is black or white and
// whether it is a ground or an inset shadow that fills the box.
test.each([
  'background: #0000000d',
  'background: #ffffff0d',
  'background: #091e420f',
  'box-shadow: inset 0 0 0 9999px rgba(0, 0, 0, 0.05)',
  '--ink: 0, 0, 0; --shade: rgba(var(--ink), 0.05); box-shadow: inset 0 0 0 9999px var(--shade)',
])('marks a row by a light shade: %s', async (declarations) => {
  const page = await openThemedPage(
    `body { background: white } p { height: 40px; ${declarations} }`,
    '<p></p>',
  );
  // The row is 40px high at the top of the page, so y = 30 lies on it and y = 90 on the bare
  // ground below.
  const [ground, row] = [await visibleColor(page, 20, 90), await visibleColor(page, 20, 30)];
  expect(row[0]! - ground[0]!).toBeGreaterThan(5);
});

// The condition always holds and comes last, so black wins over red. The theme has to go into
// rules nested in a style rule to find it.
test('themes conditions within the rule of a pseudo-element', async () => {
  const page = await openThemedPage(
    'p::before { content: ""; color: red; @supports (color: red) { color: black } }',
  );
  const color = await page.$eval('p', (element) => getComputedStyle(element, '::before').color);
  expect(color).toBe(themed('text', 'black'));
});

// The second rule has the same selector and comes later, so it has to win over the first and over
// everything the theme derived from the first. Shorthands with var() are the hard cases: their
// longhands cannot be read from the rule, as the value is known only once it is computed.
test.each([
  ['border: 1px solid red', 'border: none', 'border-top-width', '0px'],
  ['border: 1px solid red', 'border: initial', 'border-top-width', '0px'],
  ['background: white', 'background: none', 'background-color', 'rgba(0, 0, 0, 0)'],
  [
    'text-decoration: underline var(--c, red)',
    'text-decoration: none',
    'text-decoration-line',
    'none',
  ],
  ['column-rule: 1px solid var(--c, red)', 'column-rule-style: none', 'column-rule-style', 'none'],
  ['list-style: var(--l, square)', 'list-style: none', 'list-style-type', 'none'],
  ['filter: none', 'filter: blur(2px)', 'filter', 'blur(2px)'],
  ['filter: invert(1)', 'filter: grayscale(1)', 'filter', 'grayscale(1)'],
  ['filter: invert(1)', 'all: unset', 'filter', 'none'],
])('after "%s" keeps "%s"', async (first, second, property, value) => {
  const page = await openThemedPage(`p { ${first} } p { ${second} }`);
  expect(await styleOf(page, 'p', property)).toBe(value);
});

/**
 * What #333 becomes where a ground serves as a drawn line instead of a surface.
 */
const ink = themed('text', '#333');

// A ground counts as a line if its box is declared thin, also by another rule that fits the same
// element, or if the class is named like an icon's bar. Dark and white lines then get the text
// role, light grey ones the border role: hsl(0 0% 90%) is 0.9 × 255 ≈ 230, or #e6e6e6. A larger
// height later on, a height that only holds in a media query, or a line-height does not make a
// line.
test.each([
  ['i { height: 2px; background: #333 }', ink],
  ['i { height: 4px; background: #333 }', ink],
  ['i { height: 0.2rem; background: white }', themed('text', 'white')],
  ['i { width: 0.5px; background: #e5e5e5 }', themed('border', '#e5e5e5')],
  [
    ':root { --l: 90% } i { width: 1px; background: hsl(0 0% var(--l)) }',
    themed('border', '#e6e6e6'),
  ],
  ['.menu .bar { height: 2px } .dark .menu.wide .bar { background: #333 }', ink],
  ['.menu .bar { background: #333 } .bar { height: 2px }', ink],
  ['.menu .icon-bar { background: #333 }', ink],
  ['.cover, .bar { background: #333 } .bar { height: 2px }', ink],
  ['.bar, .divider { background: #333 } .divider { height: 2px }', themed('background', '#333')],
  ['.bar { height: 2px } .bar { height: 40px; background: #333 }', themed('background', '#333')],
  [
    '.bar { background: #333 } @media (width < 9px) { .bar { height: 2px } }',
    themed('background', '#333'),
  ],
  ['i { line-height: 2px; background: #333 }', themed('background', '#333')],
  ['i { height: 2px; background: #333 } i { background: transparent }', 'rgba(0, 0, 0, 0)'],
])('draws lines by the grounds of thin boxes: %s', async (css, color) => {
  // The i holds only a blank, which does not count as text. With letters in it, a light ground
  // would have to stay a dark surface.
  const page = await openThemedPage(
    css,
    '<div class="dark"><p class="menu wide"><i class="bar icon-bar"> </i></div>',
  );
  expect(normalize(await styleOf(page, 'i', 'background-color'))).toBe(color);
});

// An hr, a slider's track and a pseudo-element with empty content hold no text, so their grounds
// may become lines. Content with letters and the file button do hold text and keep a background
// colour. In the nested case, the thin ::before of i must not make the ::before of b thin, though
// both are written as "&::before".
test.each([
  ['hr.wide { background: #333 }', 'hr', ink],
  ['i::before { content: ""; height: 2px; background: #333 }', 'i::before', ink],
  ['i::before { content: "text"; height: 2px; background: white }', 'i::before', white],
  [
    'i { &::before { width: 2px } } b { &::before { content: ""; background: white } }',
    'b::before',
    white,
  ],
  ['input::-moz-range-track { height: 2px; background: #333 }', 'input::-moz-range-track', ink],
  [
    'input::file-selector-button { height: 2px; background: white }',
    'input::file-selector-button',
    white,
  ],
])('knows where no text can stand: %s', async (css, part, color) => {
  const page = await openThemedPage(css, '<b><i></i></b><hr class="wide"><input type="range">');
  // "i::before" gives "i" and "before". "hr" has no second part, so the style of the element
  // itself is read.
  const [selector, pseudo] = part.split('::');
  const ground = await page.$eval(
    selector!,
    (element, name) => getComputedStyle(element, name && `::${name}`).backgroundColor,
    pseudo,
  );
  expect(ground).toBe(color);
});

// The second shadow leaves out its blur, which then is 0. Without blur a shadow is a copy of the
// bar and has to get the same colour as the bar; the blurred one of b remains an ordinary black
// shadow.
test('draws the other bars of a menu button by sharp shadows', async () => {
  const shadows = '0 6px 0 #333, 0 12px #333';
  const page = await openThemedPage(
    `i, b { height: 2px } i { box-shadow: ${shadows} } b { box-shadow: 0 1px 2px #000 }`,
    '<i></i><b></b>',
  );
  expect(await styleOf(page, 'i', 'box-shadow')).toBe(
    `${ink} 0px 6px 0px 0px, ${ink} 0px 12px 0px 0px`,
  );
  expect(await styleOf(page, 'b', 'box-shadow')).toBe('rgb(0, 0, 0) 0px 1px 2px 0px');
});

// The five columns cover letters, a child element, a form field, a custom element, and a lone
// blank that becomes text later. Light ink as their ground would make the text on it unreadable.
test('keeps a thin ground dark where text stands, or comes', async () => {
  const page = await openThemedPage(
    '.column { flex: 1; height: 1px; background: white }',
    `<p class="column">text</p> <p class="column"><b></b></p> <input class="column">
      <custom-text class="column"></custom-text> <p class="column later"> </p>`,
  );
  // This changes the text node in place. No node is added, so watching for new children would not
  // notice it.
  await page.$eval('.later', (column) => (column.firstChild!.nodeValue = 'text'));
  const grounds = await page.$$eval('.column', (columns) =>
    columns.map((column) => getComputedStyle(column).backgroundColor),
  );
  // A set with one entry means that all five grounds agree.
  expect(new Set(grounds)).toEqual(new Set([white]));
});

// Both rules fit the same pseudo-element with equal weight, so the later one decides. Whatever the
// theme adds for a sign from a variable, or for none, must leave "b" in place.
test.each(['var(--sign)', 'none'])(
  'after the sign %s keeps the text of the next rule',
  async (sign) => {
    const page = await openThemedPage(
      `:root { --sign: "a" } .a::before { content: ${sign} } .b::before { content: "b" }`,
      '<p class="a b"></p>',
    );
    const content = await page.$eval(
      'p',
      (element) => getComputedStyle(element, '::before').content,
    );
    expect(content).toBe('"b"');
  },
);

// The shorthand with var() also resets the position to 0 0. If the theme repeated it with more
// weight than .second, each icon would show the first picture of the strip.
test('keeps the part of a picture that each icon shows', async () => {
  const page = await openThemedPage(
    `:root { --icons: url("data:,icons") }
    .icon { background: var(--icons) no-repeat }
    .second { background-position: -20px 0 }`,
    '<p class="icon second"></p>',
  );
  expect(await styleOf(page, 'p', 'background-position')).toBe('-20px 0px');
});

// The letters are transparent and show the dark gradient behind them. Gradient and clipping may
// come from different rules, and a filter that the page sets before or after them must not leave
// the ink dark.
test.each([
  'p { background: linear-gradient(#111, #333); background-clip: text }',
  'p { background: linear-gradient(#111, #333) text; filter: blur(0) } .ink { filter: none }',
  'p { background: linear-gradient(#111, #333) text } .ink { filter: blur(0) }',
  'p { background-clip: text } .ink { background-image: linear-gradient(#111, #333) }',
])('keeps text readable whose ink is a gradient: %s', async (css) => {
  // Full blocks at 80px leave no gaps, so the point looked at below surely hits ink.
  const page = await openThemedPage(
    `p { position: absolute; inset: 0; font: 80px monospace; color: transparent } ${css}`,
    '<p class="ink">███</p>',
  );
  // The darkest of the channels has to exceed 180, where the original ink is at most 51 (#333).
  expect(Math.min(...(await visibleColor(page, 60, 40)))).toBeGreaterThan(180);
});

test('a picture without a filter stays as it is within text whose ink is a gradient', async () => {
  const page = await openThemedPage(
    'p { background: linear-gradient(#111, #333) text } img { filter: none }',
    '<p><img></p>',
  );
  // The filter of the p also applies to everything painted inside it, so the picture's own filter
  // has to be checked apart from it.
  expect(await styleOf(page, 'p', 'filter')).not.toBe('none');
  expect(await styleOf(page, 'img', 'filter')).toBe('none');
});

// The later shorthand resets both the image and the clipping. A filter left over from .ink would
// then invert plain text along with its ground.
test('text whose gradient gives way to an ordinary background is not inverted', async () => {
  const page = await openThemedPage(
    `.ink { background: linear-gradient(#111, #333); background-clip: text }
    .plain { background: white }`,
    '<p class="ink plain">text</p>',
  );
  expect(await styleOf(page, 'p', 'filter')).toBe('none');
});

test('an ordinary background keeps text as it is when a later sheet brings a gradient', async () => {
  const page = await openThemedPage('.plain { background: white }', '<p class="plain">text</p>');
  // This sheet comes later, but p weighs less than .plain, so the gradient is never shown.
  await page.addStyleTag({ content: 'p { background: linear-gradient(#111, #333) text }' });
  await applyTheme(page);
  await expect.poll(() => styleOf(page, 'p', 'filter')).toBe('none');
});

// Goes to the other mode and back, since colours already replaced must be worked out from the
// original ones both times. Themed black taken as the source would give a wrong colour.
test('gives all colours anew in the other mode', async () => {
  const page = await openThemedPage('p { color: black; background: #ffffff80 }');
  const light = { mode: 0 } as const;
  await applyTheme(page, light);
  expect(await styleOf(page, 'p', 'color')).toBe(themed('text', 'black', light));
  await applyTheme(page);
  expect(await styleOf(page, 'p', 'color')).toBe(themed('text', 'black'));
});
