/*
 * Runs one toggle per case on a fixed site and checks which list changes. The result is a partial
 * change: a list that stays as it is must be absent from it, not repeated.
 */
import { expect, test } from 'vitest';
import { DEFAULT_SETTINGS } from '../shared/settings.ts';
import { getSiteToggle } from './site-toggle.ts';

const site = {
  url: 'https://www.site.example/page',
  isInDarkList: false,
  isDarkThemeDetected: null,
};
const host = 'www.site.example';

// In the case of the broader entry, removing the host from disabledFor would achieve nothing,
// since '*.example' still matches. The host therefore goes into enabledFor, and disabledFor is
// left alone. A site in both lists leaves enabledFor and is not added to disabledFor twice.
test.each([
  { name: 'notes a new site', settings: {}, change: { disabledFor: ['a.example', host] } },
  {
    name: 'removes a site that was noted',
    settings: { disabledFor: [host, 'a.example'] },
    change: { disabledFor: ['a.example'] },
  },
  {
    name: 'removes a site that was noted without "www."',
    settings: { disabledFor: ['a.example', 'site.example'] },
    change: { disabledFor: ['a.example'] },
  },
  {
    name: 'moves a site that was enabled by hand',
    settings: { enabledFor: [host] },
    change: { enabledFor: [], disabledFor: ['a.example', host] },
  },
  {
    name: 'turns off a site that both lists name',
    settings: { enabledFor: ['site.example'], disabledFor: [host] },
    change: { enabledFor: [], disabledFor: [host] },
  },
  {
    name: 'enables a site that a broader entry turns off',
    settings: { disabledFor: [host, '*.example'] },
    change: { enabledFor: [host] },
  },
  {
    name: 'enables where sites are off by default',
    settings: { enabledByDefault: false },
    change: { enabledFor: [host] },
  },
  {
    name: 'enables a site that is known to be dark',
    settings: {},
    facts: { isInDarkList: true },
    change: { enabledFor: [host] },
  },
  {
    name: 'enables a site that was found to be dark',
    settings: {},
    facts: { isDarkThemeDetected: true as const },
    change: { enabledFor: [host] },
  },
])('$name', ({ settings, facts, change }) => {
  // The order of the spreads matters: a case that brings its own disabledFor replaces the one with
  // 'a.example', while the others keep it and show that foreign entries survive.
  const before = { ...DEFAULT_SETTINGS, disabledFor: ['a.example'], ...settings };
  expect(getSiteToggle(before, { ...site, ...facts })).toEqual(change);
});
