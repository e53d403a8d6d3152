/*
 * Checks daily windows given as clock texts, UTC intervals given in milliseconds, and sums of
 * durations. The clock tests build their dates with one helper, so expected and computed times are
 * both local. Windows come in plain, midnight-wrapping and empty form.
 */
import { expect, test } from 'vitest';
import {
  getDuration,
  getDurationInMinutes,
  isInTimeIntervalLocal,
  isInTimeIntervalUTC,
  nextTimeInterval,
} from './time-windows.ts';

/** A local time on the last day of a leap February. */
function at(time: string, day = 29): Date {
  const [hours = 0, minutes = 0] = time.split(':').map(Number);
  // The 30 seconds must make no difference, as windows are compared by hour and minute.
  return new Date(2024, 1, day, hours, minutes, 30);
}

test.each([
  {
    start: '18:00',
    end: '9:00',
    inside: ['18:00', '23:59', '0:00', '8:59'],
    outside: ['9:00', '17:59'],
  },
  { start: '09:00', end: '18:00', inside: ['9:00', '17:59'], outside: ['18:00', '8:59'] },
  { start: '9:00', end: '09:00', inside: [], outside: ['9:00', '10:00'] },
])('the window from $start to $end holds its start only', ({ start, end, inside, outside }) => {
  const isInside = (time: string) => isInTimeIntervalLocal(start, end, at(time));
  // Filtering both lists together catches a missing inside time as well as an accepted outside
  // one.
  expect([...inside, ...outside].filter(isInside)).toEqual(inside);
});

test.each([
  { now: '8:30', next: '9:00', day: 29 },
  { now: '9:00', next: '18:00', day: 29 },
  { now: '18:00', next: '9:00', day: 30 },
  { now: '20:00', next: '9:00', day: 30 },
])('at $now the next boundary is $next on day $day', ({ now, next, day }) => {
  // Day 30 of this February rolls over to 1 March. setSeconds returns the timestamp, not the date.
  const expected = at(next, day).setSeconds(0);
  expect(nextTimeInterval('18:00', '9:00', at(now))).toBe(expected);
  expect(nextTimeInterval('9:00', '18:00', at(now))).toBe(expected);
});

test('an empty window has no boundary', () => {
  expect(nextTimeInterval('9:00', '09:00')).toBeNull();
});

test('only an interval around midnight includes its bounds', () => {
  expect([10, 20, 15].map((moment) => isInTimeIntervalUTC(10, 20, moment))).toEqual([
    false,
    false,
    true,
  ]);
  expect([10, 20, 15].map((moment) => isInTimeIntervalUTC(20, 10, moment))).toEqual([
    true,
    true,
    false,
  ]);
});

test('adds up durations', () => {
  // One day, hour and minute make 90,060 seconds; with 1.5 more that is 90,061,500 ms.
  expect(getDuration({ days: 1, hours: 1, minutes: 1, seconds: 1.5 })).toBe(90_061_500);
  expect(getDurationInMinutes({ hours: 4 })).toBe(240);
  expect(getDurationInMinutes({ seconds: 30 })).toBe(0.5);
});
