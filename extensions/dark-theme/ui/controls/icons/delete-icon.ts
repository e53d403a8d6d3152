/*
 * Draws a dustbin as three filled paths in the surrounding text colour, hidden from screen
 * readers.
 */
import { m } from '../../tessaline/index.ts';
import type { Child } from '../../tessaline/index.ts';

const LID = 'M6,1 h4 v1.5 h4 v1.5 h-12 v-1.5 h4 Z';
/**
 * The second square, 1.25 units inside the first, is cut out and leaves the walls.
 */
const BIN = 'M3,5 h10 v10 h-10 Z M4.25,6.25 v7.5 h7.5 v-7.5 Z';
const SLATS = 'M5.25,7 h1 v6 h-1 Z M7.5,7 h1 v6 h-1 Z M9.75,7 h1 v6 h-1 Z';

export function DeleteIcon(): Child {
  return m(
    'svg',
    { 'viewBox': '0 0 16 16', 'fill': 'currentColor', 'aria-hidden': 'true' },
    m('path', { d: LID }),
    m('path', { 'fill-rule': 'evenodd', 'd': BIN }),
    m('path', { d: SLATS }),
  );
}
