/*
 * Checks how the range finder pairs tokens and how excluded ranges hide tokens from pairing and
 * splitting.
 */
import { expect, test } from 'vitest';
import { getAllOpenCloseRanges, getParenthesesRange, splitExcluding } from './text-search.ts';

test.each([
  ['a(b(c)d)e(f)', 0, 'a', '(b(c)d)'],
  ['a(b(c)d)e(f)', 2, 'a(b', '(c)'],
  ['a)b(c)', 0, 'a)b', '(c)'],
])('finds the parentheses in %s from %i', (text, start, before, found) => {
  const range = getParenthesesRange(text, start)!;
  expect([text.slice(0, range.start), text.slice(range.start, range.end)]).toEqual([before, found]);
});

test('a range that never closes hides those behind it', () => {
  // The only closing token brings the depth from 2 back to 1, so the outer pair stays open and the
  // result is null.
  expect(getParenthesesRange('(a(b)')).toBeNull();
  expect(getAllOpenCloseRanges('{a}{b{c}', '{', '}')).toEqual([{ start: 0, end: 3 }]);
});

test('ranges may come in any order and overlap', () => {
  const text = '0,1,2,3,4,5';
  const ranges = [
    { start: 6, end: 8 },
    { start: 1, end: 4 },
    { start: 2, end: 3 },
  ];
  // The ranges merge into 1 to 4 and 6 to 8, which leaves the commas at 5 and 9 to split at.
  expect(splitExcluding(text, ',', ranges)).toEqual(['0,1,2', '3,4', '5']);
  expect(getAllOpenCloseRanges('(a)(b)', '(', ')', [{ start: 0, end: 1 }])).toEqual([
    { start: 3, end: 6 },
  ]);
});
