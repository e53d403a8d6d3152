/*
 * Checks which addresses a site-list entry matches, both one by one and through the index built
 * from a list. A table of entries runs through both ways, which must agree; a separate test covers
 * the one-label entry, where they differ. The last tests feed costly regular expressions and
 * follow how such an entry is given up. That state stays with the entry's text between calls, so
 * the order of the expectations matters there.
 */
import { describe, expect, test, vi } from 'vitest';
import { indexURLTemplateList, isURLInIndexedList } from './site-index.ts';
import { isTooSlow, isURLInList, isURLMatched } from './url-patterns.ts';

/**
 * Ports are compared as text, and a parsed address has an empty port where it is the protocol's
 * own, so the entry with :443 misses the plain https address. The entry /(/ counts as an
 * expression but doesn't compile, and the empty one yields no pattern; both match nothing.
 */
const cases: { pattern: string; matches: string[]; misses: string[] }[] = [
  {
    pattern: 'site.test',
    matches: ['https://site.test/', 'http://www.site.test/a?b#c', 'http://site.test:8080/'],
    misses: ['https://m.site.test/', 'https://www.m.site.test/', 'https://site.test.com/'],
  },
  {
    pattern: '*.site.test',
    matches: ['https://m.site.test/', 'https://a.b.site.test/'],
    misses: ['https://site.test/'],
  },
  {
    pattern: 'site.*',
    matches: ['https://site.com/', 'https://www.site.org/'],
    misses: ['https://site.co.uk/', 'https://other.com/'],
  },
  { pattern: '*', matches: ['https://a.b.c/d', 'file:///home/page.html'], misses: ['no address'] },
  {
    pattern: 'site.test/a',
    matches: ['https://site.test/a', 'https://site.test/a/', 'https://site.test/a/b?c'],
    misses: ['https://site.test/ab', 'https://site.test/', 'https://site.test/?/a'],
  },
  {
    pattern: 'site.test/a$',
    matches: ['https://site.test/a', 'https://site.test/a/'],
    misses: ['https://site.test/a/b'],
  },
  {
    pattern: 'site.test/*/edit',
    matches: ['https://site.test/7/edit'],
    misses: ['https://site.test/edit'],
  },
  { pattern: '^site.test', matches: ['https://site.test/'], misses: ['https://www.site.test/'] },
  {
    pattern: 'site.test:8080',
    matches: ['http://site.test:8080/'],
    misses: ['http://site.test/', 'http://site.test:8081/'],
  },
  { pattern: 'https://site.test:443', matches: [], misses: ['https://site.test/'] },
  {
    pattern: 'https://site.test',
    matches: ['https://site.test/'],
    misses: ['http://site.test/'],
  },
  {
    pattern: '[2001:DB8:0::1]:81',
    matches: ['http://[2001:db8::1]:81/'],
    misses: ['http://[2001:db8::1]/'],
  },
  {
    pattern: '*.München.test/A',
    matches: ['https://m.xn--mnchen-3ya.test/A'],
    misses: ['https://m.xn--mnchen-3ya.test/a'],
  },
  {
    pattern: 'https://site.test/watch?v=1#top',
    matches: ['https://site.test/watch?v=2'],
    misses: ['https://site.test/'],
  },
  { pattern: '[::1]', matches: ['http://[::1]/', 'http://[::1]:81/'], misses: ['http://[::2]/'] },
  { pattern: '/home/me', matches: ['file:///home/me/a.html'], misses: ['file:///home/you'] },
  {
    pattern: '/^https:.*[?&]dark=1/',
    matches: ['https://any.test/?dark=1'],
    misses: ['https://any.test/?dark=2'],
  },
  { pattern: '/(/', matches: [], misses: ['https://site.test/('] },
  { pattern: '', matches: [], misses: ['https://site.test/', 'file:///'] },
];

describe.each(cases)('$pattern', ({ pattern, matches, misses }) => {
  // The extra entry matches none of the addresses, so a hit in the index has to come from the
  // pattern.
  const index = indexURLTemplateList(['elsewhere.test', pattern]);

  test.each(matches)('matches %s', (url) => {
    expect(isURLMatched(url, pattern)).toBe(true);
    expect(isURLInIndexedList(url, index)).toBe(true);
  });

  test.each(misses)('leaves out %s', (url) => {
    expect(isURLMatched(url, pattern)).toBe(false);
    expect(isURLInIndexedList(url, index)).toBe(false);
  });
});

test('a pattern of one label takes any subdomain in a short list only', () => {
  // The address has two labels more than the entry, which matchHost accepts only because the entry
  // has a single one.
  expect(isURLInList('http://a.b.localhost/', ['localhost'])).toBe(true);
  const index = indexURLTemplateList(['localhost']);
  expect(isURLInIndexedList('http://www.localhost/', index)).toBe(true);
  expect(isURLInIndexedList('http://a.localhost/', index)).toBe(false);
});

test('an entry that is no text is an error', () => {
  // A number has no startsWith, so the first check of the entry throws.
  expect(() => isURLMatched('https://site.test/', 5 as unknown as string)).toThrow(TypeError);
});

test.each([
  { slow: String.raw`/^https:\/\/(\w+\.?)+\.site\.test/`, address: `https://${'a'.repeat(60)}/` },
  // It fits until the hyphen comes.
  {
    slow: String.raw`/^https:\/\/[\w.]+\/(\w*)*$/`,
    address: `https://other.test/${'a'.repeat(60)}-`,
  },
])('$slow takes ever longer and is given up, and no other', ({ slow, address }) => {
  // Each round of this group needs its dot, which leaves one way to divide a host. With the
  // optional dot of the first slow entry, 60 letters can be divided in 2^59 ways.
  const quick = String.raw`/^https:\/\/(\w+\.)+site\.test/`;
  // The short address comes first to show that the entry works until the long one is tried.
  expect(isURLInList('https://m.site.test/', [slow])).toBe(true);
  expect(isTooSlow(slow)).toBe(false);
  expect(isURLInList(address, [slow, quick])).toBe(false);
  expect([slow, quick].map(isTooSlow)).toEqual([true, false]);
  // The same address matched above; an entry that is given up loses even the matches it had.
  expect(isURLInList('https://m.site.test/', [slow])).toBe(false);
  expect(isURLInList('https://m.site.test/', [quick])).toBe(true);
});

test('an expression is asked once for each address, and all that is tried has one limit', () => {
  const path = 'some.words/'.repeat(20);
  const slow = String.raw`/(.*\.)*example\.com/`;
  const quick = String.raw`/(\w+\.)+example\.com/`;
  const start = performance.now();
  // The addresses differ, so an answer kept for one can't serve the next.
  for (let i = 0; i < 10; i++) isURLInList(`https://frame-${i}.test/${path}`, [slow, quick]);
  expect(performance.now() - start).toBeLessThan(1000);
  expect([slow, quick].map(isTooSlow)).toEqual([true, false]);
  // The loop has already asked about frame 9, so the answer must come without a new search.
  const search = vi.spyOn(RegExp.prototype, 'test');
  isURLInList(`https://frame-9.test/${path}`, [quick]);
  expect(search).not.toHaveBeenCalled();
  // The spy sits on the prototype that regular expressions share, so it has to come off again.
  search.mockRestore();
});
