/*
 * Edits the list a, b once per case and checks the list that comes back, or the null for a text
 * that it has already.
 */
import { expect, test } from 'vitest';
import { changeList } from './change-list.ts';

// Index 2 is one past the end of the two entries, so an empty text there removes nothing.
test.each([
  { edit: 'a text in the last box', index: 2, text: 'c', result: ['a', 'b', 'c'] },
  { edit: 'another text', index: 0, text: 'c', result: ['c', 'b'] },
  { edit: 'an emptied box', index: 0, text: '', result: ['b'] },
  { edit: 'nothing in the last box', index: 2, text: '', result: ['a', 'b'] },
  { edit: 'a text of another box', index: 1, text: 'a', result: null },
  { edit: 'its own text', index: 1, text: 'b', result: null },
])('$edit gives $result', ({ index, text, result }) =>
  expect(changeList(['a', 'b'], index, text)).toEqual(result),
);
