/*
 * Checks how kept themes are joined, separated by site, limited in size and number, and forgotten.
 * The store belongs to the module, so what one test leaves is still there in the next.
 */
import { expect, test, vi } from 'vitest';
import type { KeptTheme } from '../shared/messages.ts';
import { forgetTheme, getKeptTheme, keepTheme } from './kept-themes.ts';
import type { MessageSender } from './messenger.ts';

function createSender(origin: string, tab = {}): MessageSender {
  const fullTab = { cookieStoreId: 'firefox-default', incognito: false, ...tab };
  return { origin, tab: fullTab as browser.tabs.Tab };
}

function createTheme(key: string, sheets: Record<string, string>): KeptTheme {
  const entries = Object.entries(sheets).map(
    ([name, css]) => [name, { css, ruleCount: 1 }] as const,
  );
  return { key, sheets: new Map(entries), surroundings: '', variableUses: new Map() };
}

const site = createSender('https://kept.example');
const getNames = (sender: MessageSender) => [...(getKeptTheme(sender)?.sheets.keys() ?? [])];

test('joins what the pages of a site have left under the same theme', () => {
  keepTheme(createTheme('dark', { a: '1', b: '2' }), site);
  // The key is the same, so these sheets are laid over the first ones: b becomes '3' but keeps its
  // place. Another key, as with 'light' below, replaces everything.
  keepTheme(createTheme('dark', { b: '3', c: '4' }), site);
  expect(getNames(site)).toEqual(['a', 'b', 'c']);
  expect(getKeptTheme(site)?.sheets.get('b')?.css).toBe('3');
  keepTheme(createTheme('light', { d: '5' }), site);
  expect(getNames(site)).toEqual(['d']);
  forgetTheme(site);
  expect(getKeptTheme(site)).toBeUndefined();
});

test('tells a site nothing about a reader whom it does not know', () => {
  keepTheme(createTheme('dark', { a: '1' }), site);
  const others = [
    createSender('https://other.example'),
    createSender('https://kept.example', { cookieStoreId: 'firefox-container-1' }),
    createSender('https://kept.example', { incognito: true }),
  ];
  expect(others.map(getKeptTheme)).toEqual([undefined, undefined, undefined]);
  const privatePage = createSender('https://secret.example', { incognito: true });
  keepTheme(createTheme('dark', { a: '1' }), privatePage);
  expect(getKeptTheme(createSender('https://secret.example'))).toBeUndefined();
});

test('drops the sites that were not used for longest, and what is too large', () => {
  const sites = Array.from({ length: 12 }, (_, i) => createSender(`https://${i}.example`));
  for (const sender of sites) keepTheme(createTheme('dark', { a: '1' }), sender);
  // With room for 10, the 11th and 12th site push out the first two. A theme left by an earlier
  // test is older still and goes before them.
  expect(sites.filter((sender) => !getKeptTheme(sender))).toEqual(sites.slice(0, 2));
  const last = sites.at(-1)!;
  // Name and text make 1 + 999,999 characters, exactly the limit. Joined with a it would be
  // 1,000,002, so the new theme is kept alone. The next one has 1,000,001 and leaves nothing, as
  // the old entry is dropped first.
  keepTheme(createTheme('dark', { b: 'x'.repeat(999_999) }), last);
  expect(getNames(last)).toEqual(['b']);
  keepTheme(createTheme('dark', { c: 'x'.repeat(1_000_000) }), last);
  expect(getNames(last)).toEqual([]);
});

test('forgets a site after a while', () => {
  vi.useFakeTimers();
  keepTheme(createTheme('dark', { a: '1' }), site);
  vi.advanceTimersByTime(5 * 60_000);
  // Starts the ten minutes anew: the joined theme is still there at minute 14 and gone at 15.
  keepTheme(createTheme('dark', { b: '2' }), site);
  vi.advanceTimersByTime(9 * 60_000);
  expect(getNames(site)).toEqual(['a', 'b']);
  vi.advanceTimersByTime(60_000);
  expect(getKeptTheme(site)).toBeUndefined();
  keepTheme(createTheme('dark', { a: '1' }), site);
  forgetTheme(site);
  // One that is left would hold the theme.
  expect(vi.getTimerCount()).toBe(0);
  vi.useRealTimers();
});
