/*
 * Checks how colours that reach a property through custom properties are themed. What a variable
 * holds is themed by the role in which it is used, so one variable can need several results, and
 * uses may hide behind aliases, fallbacks, shorthands or channels. Most tests open a themed page
 * and compare computed styles of its paragraph with the exact themed colour. After a page changes
 * its styles, the tests call applyTheme before they read again, while the last two call the
 * theme's module directly.
 */
import { expect, test } from 'vitest';
import { styleOf } from '../../harness/index.ts';
import { applyTheme, halfOf, normalize, openThemedPage, theme, themed } from './themed-page.ts';

/**
 * Gives types to the module that the themed page holds as a global; callbacks that run in the page
 * use it.
 */
declare const module: typeof import('./themed-styles.ts');

/**
 * Writes a gradient as the browser serialises it, with each stop themed as a background, so that
 * it can be compared as text.
 */
const gradient = (...colors: string[]): string =>
  `linear-gradient(${colors.map((color) => themed('background', color)).join(', ')})`;

// Bare channels such as "255 255 255" are no colour until a function wraps them, so their role and
// alpha show at the use. In the cases with a second background, the other rule must lose as it
// does in the source: its condition fails, its scope holds no paragraph, or its layer yields to
// rules outside layers. An added background-size matters because a shorthand with a variable
// cannot be split into longhands before the variable is resolved.
test.each([
  {
    name: 'one variable in two roles',
    css: ':root { --c: white } p { background-color: var(--c); color: var(--c) }',
    colors: {
      'background-color': themed('background', 'white'),
      'color': themed('text', 'white'),
    },
  },
  {
    name: 'a variable that refers to another',
    css: ':root { --a: #aabbcc; --b: var(--a) } p { background-color: var(--b) }',
    colors: { 'background-color': themed('background', '#aabbcc') },
  },
  {
    name: 'a value with a comment',
    css: ':root { --c: #fff /* paper */ } p { background-color: var(--c) }',
    colors: { 'background-color': themed('background', 'white') },
  },
  {
    name: 'a use with a comment',
    css: ":root { --c: #dddddd } p { border: 1px solid /* it's thin */ var(--c) }",
    colors: { 'border-top-color': themed('border', '#dddddd') },
  },
  {
    name: 'a colour beside an image',
    css: ':root { --c: url("data:,") white } p { background: var(--c) }',
    colors: { 'background-color': themed('background', 'white') },
  },
  {
    name: 'a colour in place of an image',
    css: ':root { --c: url("data:,") } p { --c: white; background: var(--c) }',
    colors: { 'background-color': themed('background', 'white') },
  },
  {
    name: 'the stops of a gradient',
    css: ':root { --c: white, #eeeeee } p { background: linear-gradient(var(--c)) }',
    colors: { 'background-image': gradient('white', '#eeeeee') },
  },
  {
    name: 'the colours of a gradient that is a variable itself',
    css: `:root { --a: 255 255 255; --b: #eeeeee; --c: linear-gradient(rgb(var(--a)), var(--b)) }
      p { --alias: var(--c); background: var(--alias) }`,
    colors: { 'background-image': gradient('white', '#eeeeee') },
  },
  {
    name: 'a value that an element overrides',
    css: ':root { --c: white } body { --c: #ffd0d0 } p { background: var(--c) }',
    colors: { 'background-color': themed('background', '#ffd0d0') },
  },
  {
    name: 'channels with an alpha at their use',
    css: ':root { --c: 255 255 255 } p { background-color: rgb(var(--c) / 0.5) }',
    colors: { 'background-color': halfOf(themed('background', 'white')) },
  },
  {
    name: 'channels of hue, saturation and lightness',
    css: ':root { --c: 220 80% 90%; --d: var(--c) } p { background-color: hsl(var(--d)) }',
    colors: { 'background-color': themed('background', 'hsl(220 80% 90%)') },
  },
  {
    name: 'an alpha that is a variable',
    css: `p { --alpha: 1; background-color: rgb(255 255 255 / var(--alpha)) }
      .half { --alpha: 0.5 }`,
    colors: { 'background-color': themed('background', 'white') },
  },
  {
    name: 'a hue that each element sets for itself',
    css: `p { --hue: 120; background-color: hsl(var(--hue), 100%, 25%) }
      .danger { --hue: 0 }`,
    colors: { 'background-color': themed('background', 'hsl(120, 100%, 25%)') },
  },
  {
    name: 'a light colour that is made from a strong one',
    css: ':root { --c: hsl(220 80% 50%) } p { background-color: hsl(from var(--c) h s 90%) }',
    colors: { 'background-color': themed('background', 'hsl(220 80% 90%)') },
  },
  {
    name: 'a colour that can be read on another',
    css: ':root { --c: white } p { color: contrast-color(var(--c)) }',
    colors: { color: themed('text', 'black') },
  },
  {
    name: 'a line under text',
    css: ':root { --c: #333333 } p { text-decoration: underline var(--c) }',
    colors: { 'text-decoration-color': themed('text', '#333333') },
  },
  {
    name: 'a whole border',
    css: ':root { --b: 1px solid #dddddd } p { border: var(--b) }',
    colors: { 'border-top-color': themed('border', '#dddddd') },
  },
  {
    name: 'a border of which only the width varies',
    css: ':root { --w: 1px } p { border: var(--w) solid #dddddd }',
    colors: { 'border-top-color': themed('border', '#dddddd') },
  },
  {
    name: 'a background of which the size is set anew',
    css: ':root { --c: white } .a,p:not( .b ){ background: /* ; */ var(--c)!important; background-size: cover }',
    colors: { 'background-color': themed('background', 'white') },
  },
  {
    name: 'an important background of which the size is set anew',
    css: `:root { --c: white } p { background: var(--c) !important; background-size: cover }
      body p { background-color: #ffd0d0 }`,
    colors: { 'background-color': themed('background', 'white') },
  },
  {
    name: 'a background that is another one elsewhere, after braces that open nothing',
    css: `:root { --a: white; --b: #ffd0d0 } i::after { content: "{" }
      p { /* i { */ background: var(--a); background-size: cover }
      @media print { p { background: var(--b); background-size: cover } }
      i { p { background: var(--b); background-size: cover } }`,
    colors: { 'background-color': themed('background', 'white') },
  },
  ...[
    '@container (width < 1px) { RULE }',
    '@scope (i) { RULE }',
    '@layer late { RULE }',
    '@supports (top: 0) { @layer late { RULE } }',
  ].map((group) => ({
    name: `a background that is another one in "${group}"`,
    css: `:root { --a: white; --b: #ffd0d0 } body { container-type: inline-size }
      p { background: var(--a); background-size: cover }
      ${group.replace('RULE', 'p { background: var(--b); background-size: cover }')}`,
    colors: { 'background-color': themed('background', 'white') },
  })),
  {
    name: 'a border of which one side is set anew',
    css: `:root { --b: #dddddd } body { & > p { border: 1px solid var(--b); border-left: 4px solid var(--b) } }`,
    colors: {
      'border-top-color': themed('border', '#dddddd'),
      'border-left-color': themed('border', '#dddddd'),
      'border-left-width': '4px',
    },
  },
  {
    name: 'an image that a condition within its rule brings',
    css: `:root { --i: linear-gradient(white, #eeeeee) }
      p { @media (width > 0) { background: var(--i); background-size: cover } }`,
    colors: { 'background-image': gradient('white', '#eeeeee') },
  },
  {
    name: 'a colour that is there from the start',
    css: `@property --c { syntax: "<color>"; inherits: false; initial-value: white }
      @property --d { syntax: "*"; inherits: true; initial-value: #eeeeee }
      p { background: var(--c, red); color: var(--d) }`,
    colors: { 'background-color': themed('background', 'white'), 'color': themed('text', '#eee') },
  },
  {
    name: 'a fallback',
    css: 'p { background: var(--none, #eeeeee) }',
    colors: { 'background-color': themed('background', '#eeeeee') },
  },
  {
    name: 'a colour that is there unless another is set',
    css: `:root { --c: var(--none, white); --d: var(--none, 255, 255, 255) }
      p { background: var(--c); color: rgb(var(--d)) }`,
    colors: {
      'background-color': themed('background', 'white'),
      'color': themed('text', 'white'),
    },
  },
  {
    name: 'a hue that is worked out',
    css: ':root { --c: calc(200 + 20) 80% 90% } p { background: hsl(var(--c)) }',
    colors: { 'background-color': themed('background', 'hsl(220 80% 90%)') },
  },
  {
    name: 'a border of which the width is a variable too',
    css: ':root { --b: 1px solid #dddddd; --w: 0 0 2px } p { border: var(--b); border-width: var(--w) }',
    colors: {
      'border-bottom-color': themed('border', '#dddddd'),
      'border-bottom-width': '2px',
      'border-top-width': '0px',
    },
  },
  {
    name: 'a variable that asks for the colour around it',
    css: ':root { --c: inherit } body { color: #008000 } p { color: var(--c) }',
    colors: { color: themed('text', '#008000') },
  },
  {
    name: 'an empty variable, which sets nothing',
    css: `body { --c: ; color: #008000 }
      p { color: var(--c); background-color: var(--c) }`,
    colors: { 'color': themed('text', '#008000'), 'background-color': 'rgba(0, 0, 0, 0)' },
  },
  {
    name: 'a variable that only other elements have',
    css: 'b { --c: white } p { background-color: var(--c) }',
    colors: { 'background-color': 'rgba(0, 0, 0, 0)' },
  },
  {
    name: 'the ink of a masked icon',
    css: ':root { --ink: black } p { background-color: var(--ink); mask: url("data:,") }',
    colors: { 'background-color': themed('text', 'black') },
  },
])('themes $name', async ({ css, colors }) => {
  // Several cases check more than colours. A border-width of "0 0 2px" gives 0px at the top and
  // 2px at the bottom, and a variable that is empty or belongs to other elements must leave the
  // background transparent. The ink of a masked icon is a background by property, yet is expected
  // in the colour for text, since the mask makes it the drawing itself.
  const page = await openThemedPage(css);
  for (const [property, color] of Object.entries(colors)) {
    // The property is passed as the message, so a failure in a case with several colours names the
    // one that differs.
    expect(normalize(await styleOf(page, 'p', property)), property).toBe(color);
  }
});

test('themes a variable in a role that a later style reveals', async () => {
  // At first the white variable has no use at all, and the background asks for a variable that
  // does not exist.
  const page = await openThemedPage(':root { --c: white } p { background: var(--late) }');
  await page.evaluate(() => {
    const style = document.createElement('style');
    // One sheet brings both halves: a value for the variable already in use, and a first use as
    // text for the one already declared.
    style.textContent = ':root { --late: #eeeeee } p { color: var(--c) }';
    document.head.append(style);
  });
  await applyTheme(page);
  expect(await styleOf(page, 'p', 'color')).toBe(themed('text', 'white'));
  expect(await styleOf(page, 'p', 'background-color')).toBe(themed('background', '#eeeeee'));
});

// A variable that nothing declares may be known later. Declared for other elements alone, it
// leaves the paragraph's declaration invalid and so transparent; registered with an initial value,
// it has a colour everywhere.
test.each([
  { what: 'declares elsewhere', late: 'i { --late: white }', color: 'rgba(0, 0, 0, 0)' },
  {
    what: 'registers',
    late: '@property --late { syntax: "<color>"; inherits: true; initial-value: #ffd0d0 }',
    color: themed('background', '#ffd0d0'),
  },
])('looks again at a variable that a later sheet $what', async ({ late, color }) => {
  const page = await openThemedPage('p { background-color: var(--late) }');
  // As long as no sheet mentions the variable, the paragraph is expected to have the themed white,
  // not a transparent ground.
  expect(await styleOf(page, 'p', 'background-color')).toBe(themed('background', 'white'));
  await page.evaluate((css) => {
    const style = document.createElement('style');
    style.textContent = css;
    document.head.append(style);
  }, late);
  await applyTheme(page);
  // Polls, since the new answer may come after applyTheme has returned.
  await expect.poll(() => styleOf(page, 'p', 'background-color')).toBe(color);
});

test('follows the variables that the page sets on its root element', async () => {
  const page = await openThemedPage('p { background-color: var(--c) }');
  // The second round replaces a value that was themed before, so a result kept from the first
  // would show up here.
  for (const color of ['#ffffff', '#ffe0e0']) {
    await page.evaluate((value) => document.documentElement.style.setProperty('--c', value), color);
    await applyTheme(page);
    expect(await styleOf(page, 'p', 'background-color')).toBe(themed('background', color));
  }
});

// Covers three ways in which a colour can be written: channels from a variable with an alpha at
// the use, a literal with an alpha, and a plain name in a border.
test('gives every colour its new brightness without writing a rule', async () => {
  const page = await openThemedPage(`
    :root { --c: 255 255 255 }
    p { background-color: rgb(var(--c) / 0.5); color: rgba(1, 2, 3, 0.5); border: 1px solid red }`);
  const change = { brightness: 60 };
  // The settings are passed whole, with the changed brightness over the defaults, and applyTheme
  // is not called. The new colours must therefore come from the palette alone.
  await page.evaluate((value) => module.recolorPalette(value), { ...theme, ...change });
  // An alpha of 0.5 has to survive the change of brightness, hence half of the themed colour.
  expect(normalize(await styleOf(page, 'p', 'background-color'))).toBe(
    halfOf(themed('background', 'white', change)),
  );
  expect(normalize(await styleOf(page, 'p', 'color'))).toBe(
    halfOf(themed('text', 'rgb(1, 2, 3)', change)),
  );
  expect(await styleOf(page, 'p', 'border-top-color')).toBe(themed('border', 'red', change));
});

test('asks for the inversion of all that show an image from a variable', async () => {
  const icon = 'https://other.example/icon.svg';
  // The paragraph uses the alias, so the image reaches it through two variables.
  const page = await openThemedPage(
    `:root { --icon: url(${icon}); --alias: var(--icon) } p { background: var(--alias) }`,
  );
  // The filter is set for the variable that holds the address. The request must name the selector
  // of the rule at the far end of the chain, which is p.
  await page.evaluate(() => module.variablesStore.setVarFilterType('--icon', 'invert'));
  expect(await page.evaluate(() => module.filterRequests)).toContainEqual(['p', 'invert']);
});
