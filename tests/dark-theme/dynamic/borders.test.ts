/*
 * Checks that theming border colours leaves the widths, styles and pictures of borders as the
 * cascade decides them. Each case gives one paragraph both classes, so that a rule for .b can
 * override part or all of what .a sets, often where .a takes its colour from a variable. The
 * expected values are computed longhands, not colours of the theme.
 */
import { expect, test } from 'vitest';
import { styleOf } from '../../harness/index.ts';
import { openThemedPage } from './themed-page.ts';

// In each, the last rule for a property holds.
test.each([
  {
    name: 'drawn over none',
    css: '.a { border: 0 } .b { border: 1px solid red }',
    look: { 'border-top-width': '1px', 'border-top-style': 'solid' },
  },
  {
    name: 'drawn over none, one side at a time',
    css: '.a { border-left: none } .b { border-left: 1px dotted red }',
    look: { 'border-left-width': '1px', 'border-left-style': 'dotted' },
  },
  {
    name: 'taken away from a coloured one',
    css: ':root { --c: red } .a { border: 1px solid var(--c) } .b { border: none }',
    look: { 'border-top-width': '0px' },
  },
  {
    name: 'of another width and style',
    css: `:root { --c: red } .a { border: 1px solid var(--c) }
      .b { border-width: 3px; border-bottom-style: dashed }`,
    look: { 'border-top-width': '3px', 'border-bottom-style': 'dashed' },
  },
  {
    name: 'around a picture frame',
    css: `.a { border: 5px solid red; border-image: linear-gradient(red, blue) 5 }
      .b { border-width: 2px }`,
    look: { 'border-image-slice': '5', 'border-top-width': '2px' },
  },
  {
    name: 'of a picture beside a colour',
    css: '.a { border: 5px solid var(--c, red); border-image: linear-gradient(var(--d, red), blue) 5 }',
    look: {
      'border-image-slice': '5',
      'border-image-source': 'linear-gradient(rgb(255, 0, 0), rgb(0, 0, 255))',
    },
  },
  {
    name: 'without the picture of an earlier one',
    css: '.a { border-image: linear-gradient(red, blue) 5 } .b { border: 1px solid red }',
    look: { 'border-image-source': 'none' },
  },
  {
    name: 'that is an outline',
    css: ':root { --c: red } .a { outline: 2px solid var(--c) } .b { outline: 0 }',
    look: { 'outline-style': 'none' },
  },
])('keeps a border $name', async ({ css, look }) => {
  // Rules for .a and .b weigh the same, so order decides. With a 1px solid border in .a and a
  // width of 3px in .b, the top must be 3px wide, while a bottom style set in .b must not spread
  // to the other sides.
  const page = await openThemedPage(css, '<p class="a b">text</p>');
  for (const [property, value] of Object.entries(look)) {
    expect(await styleOf(page, 'p', property), property).toBe(value);
  }
});
