/*
 * Checks the list edits as pure functions, with made-up times in place of a clock. The table runs
 * replaceSite on a list of two, and the later tests play edits against stored lists that arrive
 * late or never.
 */
import { expect, test } from 'vitest';
import { removeSite, replaceSite, updateKnownSites } from './site-list-edits.ts';

test.each([
  {
    name: 'a new site',
    site: '',
    text: ' c.com ',
    sites: ['a.com', 'b.com', 'c.com'],
    focusedRow: 3,
  },
  {
    name: 'a changed site',
    site: 'a.com',
    text: 'c.com',
    sites: ['c.com', 'b.com'],
    focusedRow: 1,
  },
  { name: 'an emptied row', site: 'a.com', text: '', sites: ['b.com'], focusedRow: 0 },
  { name: 'an empty new row', site: '', text: ' ', sites: ['a.com', 'b.com'], focusedRow: 2 },
  {
    name: 'a site that is gone',
    site: 'x.com',
    text: '',
    sites: ['a.com', 'b.com'],
    focusedRow: 2,
  },
])('$name', ({ site, text, sites, focusedRow }) => {
  // With two sites the empty row is row 2. So an added third site moves the focus to 3, while
  // removing the unknown x.com takes nothing out and focuses 2.
  expect(replaceSite(['a.com', 'b.com'], site, text)).toEqual({ sites, focusedRow });
});

test('a site that is listed already changes nothing', () => {
  expect(replaceSite(['a.com', 'b.com'], '', 'a.com ')).toBeNull();
});

test('of two quick removals none comes back', () => {
  const stored = ['a.com', 'b.com', 'c.com'];
  let known = updateKnownSites({ sites: [], sentAt: null }, stored, 0);
  const remove = (site: string, now: number) => {
    known = { sites: removeSite(known.sites, site).sites, sentAt: now };
  };
  const receive = (sites: string[], now: number) => {
    known = updateKnownSites(known, sites, now);
    return known.sites;
  };
  remove('a.com', 100);
  expect(receive(stored, 110)).toEqual(['b.com', 'c.com']);
  remove('b.com', 120);
  // This answers the first removal only and still holds b.com; taking it over would bring that
  // site back.
  expect(receive(['b.com', 'c.com'], 130)).toEqual(['c.com']);
  expect(receive(['c.com'], 140)).toEqual(['c.com']);
  // From now on another page's changes show at once.
  expect(receive(['d.com'], 150)).toEqual(['d.com']);
});

test('a list that never comes back gives way to the stored one', () => {
  const known = { sites: ['a.com', '/'], sentAt: 0 };
  expect(updateKnownSites(known, ['a.com'], 999)).toBe(known);
  // The wait ends at exactly 1000 ms, as 999 is the last that counts as waiting. The refused entry
  // "/" goes then.
  expect(updateKnownSites(known, ['a.com'], 1000).sites).toEqual(['a.com']);
});
