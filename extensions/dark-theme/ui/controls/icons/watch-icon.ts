/*
 * Draws an alarm clock from a ring, two hands and two bells. `getClockHands` turns the time into
 * the points where the hands end, and both hands start at `clockCenter`.
 */
import { m } from '../../tessaline/index.ts';
import type { Child } from '../../tessaline/index.ts';
import { clockCenter, getClockHands, type Point } from './clock-hands.ts';

export interface WatchIconProps {
  /** From 0 to 23. */
  hours: number;
  minutes: number;
  color?: string;
}

/** An alarm clock that shows the given time. */
export function WatchIcon({ hours, minutes, color = 'white' }: WatchIconProps): Child {
  const { x, y } = clockCenter;
  // The minute hand is drawn fainter than the hour hand. The bells are one half disc, turned 30
  // degrees each way around the centre.
  const { hour, minute } = getClockHands(hours, minutes);
  const drawHand = (end: Point) => `M${x},${y} L${end.x},${end.y}`;
  return m(
    'svg',
    { 'viewBox': '0 0 16 16', 'aria-hidden': 'true' },
    m(
      'g',
      { 'fill': 'none', 'stroke': color, 'stroke-width': 1.5 },
      m('circle', { cx: x, cy: y, r: 5.5 }),
      m('path', { d: drawHand(hour) }),
      m('path', { d: drawHand(minute), opacity: 0.67 }),
    ),
    ...[30, -30].map((angle) =>
      m('path', {
        d: 'M6,1.5 a2,2 0 0 1 4,0 Z',
        fill: color,
        transform: `rotate(${angle} ${x} ${y})`,
      }),
    ),
  );
}
