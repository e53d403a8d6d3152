/*
 * Feeds the three migrations records as older versions stored them and compares the whole result,
 * so a leftover key of the old form fails a test as much as a wrong value does.
 */
import { expect, test } from 'vitest';
import { DEFAULT_SETTINGS, DEFAULT_THEME } from '../shared/settings.ts';
import type { SettingsRecord } from '../shared/settings.ts';
import {
  migrateAutomationSettings,
  migrateBuiltInSVGFilterToCSSFilter,
  migrateSiteListsV2,
} from './settings-migrations.ts';

// With applyToListedOnly the one list becomes enabledFor and siteListEnabled is dropped, so
// 'b.com' vanishes. Otherwise the same list becomes disabledFor, and a null siteListEnabled turns
// into an empty list. Without older keys only the version comes back.
test.each([
  {
    name: 'listed sites only',
    stored: { siteList: ['a.com'], siteListEnabled: ['b.com'], applyToListedOnly: true },
    lists: { enabledByDefault: false, enabledFor: ['a.com'], disabledFor: [] },
  },
  {
    name: 'all sites but the listed ones',
    stored: { siteList: ['a.com'], siteListEnabled: null },
    lists: { enabledByDefault: true, enabledFor: [], disabledFor: ['a.com'] },
  },
  { name: 'nothing of an older version', stored: { disabledFor: ['a.com'] }, lists: {} },
])('site lists of $name', ({ stored, lists }) => {
  expect(migrateSiteListsV2(stored)).toEqual({ schemeVersion: 2, ...lists });
});

test.each([
  ['time', { enabled: true, mode: 'time', behavior: 'Scheme' }],
  ['', { enabled: false, mode: '', behavior: 'Scheme' }],
])('the older automation "%s"', (automation, expected) => {
  const settings = migrateAutomationSettings({ automation, automationBehaviour: 'Scheme' });
  expect(settings).toEqual({ automation: expected });
});

test('sites that need a filter leave the SVG filter, others keep it', () => {
  const theme = { ...DEFAULT_THEME, engine: 'svgFilter' } as const;
  // The first entry qualifies by builtIn, the second by its address alone, which the migration
  // takes from a fixed position in filterModeSites; reordering that list would break this case.
  const customThemes = [
    { url: ['a.com'], theme, builtIn: true },
    { url: ['b.com', 'docs.google.com'], theme },
    { url: ['c.com'], theme },
  ] satisfies SettingsRecord['customThemes'];
  const migrated = migrateBuiltInSVGFilterToCSSFilter({ ...DEFAULT_SETTINGS, customThemes });
  const engines = migrated.customThemes.map((customTheme) => customTheme.theme.engine);
  expect(engines).toEqual(['cssFilter', 'cssFilter', 'svgFilter']);
});
