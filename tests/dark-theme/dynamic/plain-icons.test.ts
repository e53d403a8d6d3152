/*
 * Opens a live page with one small icon after another and waits until the fill of its path is the
 * expected one. The cases differ in where the path's colour comes from: the default black, a
 * parent, the svg element, a mask or a logo with a second, dark part.
 */
import { expect, test } from 'vitest';
import { styleOf } from '../../harness/index.ts';
import { openLivePage } from './live-page.ts';
import { themed } from './themed-page.ts';

/**
 * It has no fill of its own, so it takes what it inherits and is black without that.
 */
const shape = '<path d="M0 0h9v9z"/>';

test.each([
  { name: 'is light, like text', icon: `<svg>${shape}</svg>`, fill: themed('text', 'black') },
  {
    name: 'has the colour of its button',
    icon: `<b style="fill: #008000"><svg>${shape}</svg></b>`,
    fill: themed('text', '#008000'),
  },
  { name: 'can be hollow', icon: `<svg fill="none">${shape}</svg>`, fill: 'none' },
  {
    name: 'keeps the holes of its mask',
    icon: `<svg><mask>${shape}</mask></svg>`,
    fill: 'rgb(0, 0, 0)',
  },
  {
    name: 'is light as part of a dark logo',
    icon: `<svg class="logo" width="9" height="9">${shape}<path fill="#111" d="M0 9h9z"/></svg>`,
    fill: themed('text', 'black'),
  },
])('an icon without a colour $name', async ({ icon, fill }) => {
  const page = await openLivePage(icon);
  await expect.poll(() => styleOf(page, 'path', 'fill')).toBe(fill);
});
