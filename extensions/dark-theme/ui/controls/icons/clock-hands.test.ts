/*
 * Checks where both hands end, to three decimals, since sine and cosine leave rounding errors.
 */
import { expect, test } from 'vitest';
import { getClockHands } from './clock-hands.ts';

// At 21:15 the hour hand has made 9.25 twelfths of a turn, so it ends slightly above the centre's
// 8.5.
test.each([
  { time: [15, 0], hour: [11, 8.5], minute: [8, 4.5] },
  { time: [0, 30], hour: [8.776, 5.602], minute: [8, 12.5] },
  { time: [21, 15], hour: [5.026, 8.108], minute: [12, 8.5] },
])('the hands at $time', ({ time: [hours = 0, minutes = 0], hour, minute }) => {
  const hands = getClockHands(hours, minutes);
  for (const [end, [x = 0, y = 0]] of [
    [hands.hour, hour],
    [hands.minute, minute],
  ] as const) {
    expect(end.x).toBeCloseTo(x, 3);
    expect(end.y).toBeCloseTo(y, 3);
  }
});
