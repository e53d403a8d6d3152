/*
 * Checks which rows are drawn for various scroll positions, list sizes and places of the focus.
 */
import { expect, test } from 'vitest';
import { getVisibleRows } from './visible-rows.ts';

/**
 * Each case overrides part of this. As it stands, the last row is floor(50 / 20) = 2.
 */
const list = { count: 100, rowHeight: 20, scrollOffset: 0, visibleHeight: 50, focusedRow: null };

// Rows that only touch the view count: offset 40 with height 40 gives ceil(40 / 20) - 1 = 1 to
// floor(80 / 20) = 4.
test.each([
  { view: 'the start', change: {}, rows: [0, 1, 2] },
  {
    view: 'edges on the bounds',
    change: { scrollOffset: 40, visibleHeight: 40 },
    rows: [1, 2, 3, 4],
  },
  { view: 'the end', change: { scrollOffset: 1950 }, rows: [97, 98, 99] },
  { view: 'a list that shrank', change: { count: 2, scrollOffset: 400, focusedRow: 20 }, rows: [] },
  {
    view: 'one row taller than the view',
    change: { rowHeight: 500, scrollOffset: 600 },
    rows: [1],
  },
  {
    view: 'the focus above',
    change: { scrollOffset: 210, focusedRow: 3 },
    rows: [3, 10, 11, 12, 13],
  },
  { view: 'the focus within', change: { focusedRow: 1 }, rows: [0, 1, 2] },
  { view: 'the focus below', change: { focusedRow: 50 }, rows: [0, 1, 2, 50] },
])('rows in view: $view', ({ change, rows }) =>
  expect(getVisibleRows({ ...list, ...change })).toEqual(rows),
);
