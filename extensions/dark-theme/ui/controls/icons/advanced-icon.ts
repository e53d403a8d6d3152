/*
 * Draws three half-size cogwheels, one above two, by placing a single definition three times. The
 * tooth is defined beside it because the wheel refers to it by id.
 */
import { m } from '../../tessaline/index.ts';
import type { Child } from '../../tessaline/index.ts';
import { defineTooth, drawCogwheel } from './cogwheel.ts';

export function AdvancedIcon(): Child {
  return m(
    'svg',
    { 'viewBox': '0 0 16 16', 'fill': 'currentColor', 'aria-hidden': 'true' },
    m('defs', {}, defineTooth(), drawCogwheel({ id: 'cogwheel' })),
    ...['8 4', '4 11', '12 11'].map((center) =>
      m('use', { href: '#cogwheel', transform: `translate(${center}) scale(0.5)` }),
    ),
  );
}
