import { expect, test } from 'vitest';
import { commitRow, removeRow, updateShownSites } from './site-list-edits.ts';

test.each([
  {
    name: 'a new site',
    row: 2,
    text: ' c.com ',
    sites: ['a.com', 'b.com', 'c.com'],
    focusedRow: 3,
  },
  { name: 'a changed site', row: 0, text: 'c.com', sites: ['c.com', 'b.com'], focusedRow: 1 },
  { name: 'an emptied row', row: 0, text: '', sites: ['b.com'], focusedRow: 0 },
  { name: 'an empty new row', row: 2, text: ' ', sites: ['a.com', 'b.com'], focusedRow: 2 },
  { name: 'a row that is gone', row: 5, text: '', sites: ['a.com', 'b.com'], focusedRow: 2 },
])('$name', ({ row, text, sites, focusedRow }) => {
  expect(commitRow(['a.com', 'b.com'], row, text)).toEqual({ sites, focusedRow });
});

test('a site that is listed already changes nothing', () => {
  expect(commitRow(['a.com', 'b.com'], 2, 'a.com ')).toBeNull();
});

test('of two quick removals none comes back', () => {
  const stored = ['a.com', 'b.com', 'c.com'];
  let shown = updateShownSites({ sites: [], sentAt: null }, stored, 0);
  const remove = (row: number, now: number) => {
    shown = { sites: removeRow(shown.sites, row).sites, sentAt: now };
  };
  const receive = (sites: string[], now: number) => {
    shown = updateShownSites(shown, sites, now);
    return shown.sites;
  };
  remove(0, 100);
  expect(receive(stored, 110)).toEqual(['b.com', 'c.com']);
  remove(0, 120);
  expect(receive(['b.com', 'c.com'], 130)).toEqual(['c.com']);
  expect(receive(['c.com'], 140)).toEqual(['c.com']);
  // From now on another page's changes show at once.
  expect(receive(['d.com'], 150)).toEqual(['d.com']);
});

test('a list that never comes back gives way to the stored one', () => {
  const shown = { sites: ['a.com', '/'], sentAt: 0 };
  expect(updateShownSites(shown, ['a.com'], 999)).toBe(shown);
  expect(updateShownSites(shown, ['a.com'], 1000).sites).toEqual(['a.com']);
});
