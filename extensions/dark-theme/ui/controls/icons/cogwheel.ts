import { m } from '../../tessaline/index.ts';
import type { NodeSpec } from '../../tessaline/index.ts';

const TOOTH = 'M-1.25,-6.5 h2.5 L2.25,-3.5 h-4.5 Z';
const RING = 'M-5,0 a5,5 0 1 0 10,0 a5,5 0 1 0 -10,0 Z M-3,0 a3,3 0 1 0 6,0 a3,3 0 1 0 -6,0 Z';

/** The shape that the wheels of an icon are made of. Icons that share a page may share it. */
export function defineTooth(): NodeSpec {
  return m('path', { id: 'cog', d: TOOTH });
}

/** A wheel around the origin. */
export function drawCogwheel(props = {}): NodeSpec {
  return m(
    'g',
    props,
    m('path', { 'fill-rule': 'evenodd', 'd': RING }),
    ...[0, 60, 120, 180, 240, 300].map((angle) =>
      m('use', { href: '#cog', transform: `rotate(${angle})` }),
    ),
  );
}
