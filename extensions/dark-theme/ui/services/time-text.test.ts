/*
 * Checks both written forms of a time against the same input.
 */
import { expect, test } from 'vitest';
import { to24HTime, toLong24HTime } from './time-text.ts';

// '12:30 a.m.' becomes 12 - 12 = 0 hours. Each part out of range counts as 0 by itself, so '-3:10'
// keeps its minutes.
test.each([
  { text: '9:05 pm', short: '21:05', long: '21:05' },
  { text: '12:30 a.m.', short: '0:30', long: '00:30' },
  { text: '12:15 PM', short: '12:15', long: '12:15' },
  { text: '9pm', short: '21:00', long: '21:00' },
  { text: '09:5', short: '9:05', long: '09:05' },
  { text: '25:70', short: '0:00', long: '00:00' },
  { text: '-3:10', short: '0:10', long: '00:10' },
  { text: '', short: '0:00', long: '00:00' },
])('"$text" is $short', ({ text, short, long }) => {
  expect(to24HTime(text)).toBe(short);
  expect(toLong24HTime(text)).toBe(long);
});
