/*
 * Draws a question mark in a ring, both in the surrounding text colour. `text-anchor` centres the
 * mark on x 8, while y 12 is its baseline, not its middle.
 */
import { m } from '../../tessaline/index.ts';
import type { Child } from '../../tessaline/index.ts';

export function HelpIcon(): Child {
  return m(
    'svg',
    { 'viewBox': '0 0 16 16', 'aria-hidden': 'true' },
    m('circle', {
      'cx': 8,
      'cy': 8,
      'r': 7,
      'fill': 'none',
      'stroke': 'currentColor',
      'stroke-width': 1,
    }),
    m(
      'text',
      {
        'x': 8,
        'y': 12,
        'fill': 'currentColor',
        'font-size': 12,
        'font-weight': 'bold',
        'text-anchor': 'middle',
      },
      '?',
    ),
  );
}
