/*
 * Draws small SVG pictures in a live page and checks how one marked shape in each is themed. The
 * same kind of colour can count as text or as background, depending on the shape and on what lies
 * around it, and the expected colour says which. The shape is marked with the class `?`, and
 * `paint` names the property to read from it.
 */
import { expect, test } from 'vitest';
import { styleOf } from '../../harness/index.ts';
import { openLivePage } from './live-page.ts';
import { themed } from './themed-page.ts';

/**
 * Goes from pale blue to pale pink; the first stop has no offset and so sits at 0. A drawing
 * refers to it by its id.
 */
const paleGradient = `<linearGradient id="pale"><stop stop-color="#e0e7ff"/>
  <stop offset="1" stop-color="#fdf2f8"/></linearGradient>`;
/** It fills no corner. */
const roundBox = 'M20 0h60l20 20v40l-20 20h-60l-20 -20v-40z';

// The role given to `themed` is the point of a case: #fff is expected as text for the outline of a
// name, but as background for a disc.
test.each([
  {
    what: 'a pale blue line keeps its colour',
    drawing: '<path class="?" stroke="#bfdbfe" fill="none" d="M0 9q50 50 99 9"/>',
    paint: 'stroke',
    color: themed('text', '#bfdbfe'),
  },
  {
    what: 'a grid stays faint',
    drawing: '<path class="?" stroke="#ddd" d="M0 9h99M0 29h99"/>',
    paint: 'stroke',
    color: themed('background', '#ddd'),
  },
  {
    what: 'a name that inherits the thin outline of its box can be read',
    drawing: `<g fill="#8884d8" stroke="#fff"><rect width="99" height="80"/>
      <text class="?" x="9" y="40" style="fill: #000">Monday</text></g>`,
    paint: 'stroke',
    color: themed('text', '#fff'),
  },
  {
    what: 'a dark part of a badge is a ground for its text, also below a gloss',
    drawing: `<linearGradient id="gloss"><stop stop-color="#bbb" stop-opacity=".1"/></linearGradient>
      <path class="?" fill="#555" d="M0 0h40v20h-40z"/><path fill="#4c1" d="M40 0h50v20h-50z"/>
      <path fill="url(#gloss)" d="M0 0h90v20h-90z"/><text x="4" y="14" fill="#fff">build</text>`,
    paint: 'fill',
    color: themed('background', '#555'),
  },
  {
    what: 'a white disc does not glare on a pale gradient',
    drawing: `${paleGradient}<rect width="300" height="80" fill="url(#pale)"/>
      <circle class="?" cx="40" cy="40" r="30" fill="#fff"/>`,
    paint: 'fill',
    color: themed('background', '#fff'),
  },
  {
    what: 'a white box that nobody sees does not either',
    drawing: `<path class="?" fill="#fff" d="${roundBox}"/>`,
    paint: 'fill',
    color: themed('background', '#fff'),
  },
])('$what', async ({ drawing, paint, color }) => {
  const page = await openLivePage(`<svg width="300" height="80">${drawing}</svg>`);
  // The question mark has to be escaped in a selector. Polled, because the colour may change after
  // the page has opened.
  await expect.poll(() => styleOf(page, '.\\?', paint)).toBe(color);
});
