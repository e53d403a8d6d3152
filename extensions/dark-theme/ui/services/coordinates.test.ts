/*
 * Sends texts through parsing and formatting in one go, with 90 as the limit.
 */
import { expect, test } from 'vitest';
import { formatCoordinate, parseCoordinate } from './coordinates.ts';

// '0x10' gives 0, though Number would read 16, because the decimal pattern turns it down; '-.5e1'
// passes and gives -5.
test.each([
  { text: ' 48,85 ', shown: '48.85°' },
  { text: '48.85 °', shown: '48.85°' },
  { text: '-۳۵٫۷°', shown: '-35.7°' },
  { text: '−33.87°', shown: '-33.87°' },
  { text: '٢٤,٩', shown: '24.9°' },
  { text: '২৩.৮', shown: '23.8°' },
  { text: '-.5e1', shown: '-5°' },
  { text: '100', shown: '90°' },
  { text: '-200', shown: '-90°' },
  { text: 'north', shown: '0°' },
  { text: '0x10', shown: '0°' },
  { text: ' ', shown: '' },
])('"$text" is shown as "$shown"', ({ text, shown }) => {
  expect(formatCoordinate(parseCoordinate(text, 90))).toBe(shown);
});
