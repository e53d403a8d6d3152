/*
 * Draws the sun and moon icons as SVG in a shared box of 16 by 16, in the colour of the
 * surrounding text unless another is given.
 */
import { m } from '../tessaline/index.ts';
import type { Child } from '../tessaline/index.ts';

interface IconProps {
  color?: string;
}

export function SunIcon({ color = 'currentColor' }: IconProps): Child {
  // One short ray is turned about the centre (8, 8), from 22.5° to 337.5° in steps of 45°.
  const rays = Array.from({ length: 8 }, (_, index) =>
    m('path', { d: 'M13,8 h1', transform: `rotate(${22.5 + 45 * index} 8 8)` }),
  );
  return drawIcon(
    m('circle', { cx: 8, cy: 8, r: 3, fill: color }),
    m('g', { 'stroke': color, 'stroke-width': 1.5 }, ...rays),
  );
}

export function MoonIcon({ color = 'currentColor' }: IconProps): Child {
  const d = 'M6,2.5 A5.75,5.75 0 1 0 13.5,10 A6.5,6.5 0 0 1 6,2.5 Z';
  return drawIcon(m('path', { d, fill: color }));
}

export function drawIcon(...shapes: Child[]): Child {
  return m('svg', { 'viewBox': '0 0 16 16', 'aria-hidden': 'true' }, ...shapes);
}
