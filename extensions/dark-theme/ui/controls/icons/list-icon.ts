/*
 * Draws three rows, each a square bullet and a bar, at heights 0, 3.25 and 6.5.
 */
import { m } from '../../tessaline/index.ts';
import type { Child } from '../../tessaline/index.ts';

export function ListIcon(): Child {
  return m(
    'svg',
    { 'viewBox': '-1 -1 10 10', 'fill': 'currentColor', 'aria-hidden': 'true' },
    ...[0, 3.25, 6.5].map((y) => m('path', { d: `M0,${y} h1 v1 h-1 Z M2,${y} h6 v1 h-6 Z` })),
  );
}
