/*
 * Draws a cogwheel in a given colour. The shared tooth goes into `defs`, and the wheel's origin is
 * moved to the middle of the 16 by 16 box.
 */
import { m } from '../../tessaline/index.ts';
import type { Child, ClassValue } from '../../tessaline/index.ts';
import { defineTooth, drawCogwheel } from './cogwheel.ts';

export interface SettingsIconProps {
  class?: ClassValue;
  color?: string;
}

export function SettingsIcon({
  class: givenClass,
  color = 'currentColor',
}: SettingsIconProps): Child {
  return m(
    'svg',
    { 'class': givenClass, 'viewBox': '0 0 16 16', 'fill': color, 'aria-hidden': 'true' },
    m('defs', {}, defineTooth()),
    drawCogwheel({ transform: 'translate(8 8)' }),
  );
}
