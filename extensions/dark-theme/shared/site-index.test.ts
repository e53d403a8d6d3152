/*
 * Checks which entries of a site list match an address and in what order they come, then how
 * repeated patterns and repeated data are handled, and last that the remembered index belongs to
 * one list.
 */
import { expect, test } from 'vitest';
import {
  getURLMatchesFromIndexedList,
  indexURLTemplateList,
  isInListOptimized,
} from './site-index.ts';

/**
 * Each pattern is its own data, so the results show directly which ones matched.
 */
function findEntries(url: string, list: string[]): string[] {
  return getURLMatchesFromIndexedList(
    url,
    indexURLTemplateList(list, (template) => template),
  );
}

test('finds regular expressions, then hard patterns, then shorter hosts and wildcards first', () => {
  const list = [
    'www.site.test',
    'site.test/a/b',
    'site.test/a',
    'site.test',
    '*.site.test',
    'site.test/*/b',
    'https://*',
    '/b$/',
    'elsewhere.test',
  ];
  expect(findEntries('https://www.site.test/a/b', list)).toEqual([
    '/b$/',
    'https://*',
    'site.test',
    'site.test/*/b',
    'site.test/a',
    'site.test/a/b',
    '*.site.test',
    'www.site.test',
  ]);
});

test('of a pattern listed twice the later one holds, and shared data comes once', () => {
  const list = ['site.test', 'site.test/a', 'site.test'];
  const find = (assign: (template: string, index: number) => number) =>
    getURLMatchesFromIndexedList('https://site.test/a', indexURLTemplateList(list, assign));
  // The third entry ends at the same node as the first and overwrites its 0 with 2.
  expect(find((_template, index) => index)).toEqual([2, 1]);
  expect(find(() => 7)).toEqual([7]);
});

test('a new list gets an index of its own', () => {
  const url = 'https://site.test/';
  expect(isInListOptimized(url, ['site.test'])).toBe(true);
  expect(isInListOptimized(url, ['other.test'])).toBe(false);
  // An empty address is turned away before the list is looked at, so even "*" does not match.
  expect(isInListOptimized('', ['*'])).toBe(false);
});
