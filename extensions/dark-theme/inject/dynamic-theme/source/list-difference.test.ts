import { expect, test } from 'vitest';
import { findDifference, guessDifference, replaceRange } from './list-difference.ts';

const letters = 'abcdefghij';

test.each([
  { from: letters, to: `${letters}x`, added: 'x' },
  { from: letters, to: `x${letters}`, added: 'x' },
  { from: letters, to: 'abcdexfghij', added: 'x' },
  { from: letters, to: 'axbcdefghiyj', added: 'xbcdefghiy' },
  { from: letters, to: 'abcghij', added: '' },
  { from: letters, to: 'xy', added: 'xy' },
  { from: '', to: 'xy', added: 'xy' },
  { from: letters, to: '', added: '' },
])('finds what turns $from into $to', ({ from, to, added }) => {
  const [oldList, newList, items] = [from, to, added].map((text) => text.split('')) as string[][];
  const difference = findDifference(oldList!, newList!);
  expect(newList!.slice(difference.start, difference.newEnd)).toEqual(items);
  const { start, oldEnd } = difference;
  expect(replaceRange(oldList!, start, oldEnd, items!)).toEqual(newList);
  expect(guessDifference(oldList!, newList!)).toEqual(difference);
});
