/*
 * Draws a keyboard in strokes, coloured by `--icon-color` or, where that is unset, by the text
 * colour.
 */
import { m } from '../../tessaline/index.ts';
import type { Child } from '../../tessaline/index.ts';

const SPACE_BAR = 'M4,10 h8';
/**
 * Three keys at height 6 and two at height 8, each two units long.
 */
const KEYS = 'M4,6 h2 M7,6 h2 M10,6 h2 M5.5,8 h2 M8.5,8 h2';

export function KeyboardIcon(): Child {
  return m(
    'svg',
    { 'viewBox': '0 0 16 16', 'aria-hidden': 'true' },
    m(
      'g',
      { 'fill': 'none', 'stroke-width': 1, 'style': 'stroke: var(--icon-color, currentColor)' },
      m('rect', { x: 2, y: 4, width: 12, height: 8 }),
      m('path', { d: `${SPACE_BAR} ${KEYS}` }),
    ),
  );
}
