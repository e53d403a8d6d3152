import { filterModeSites, ThemeEngine } from '../shared/settings.ts';
import type { SettingsRecord } from '../shared/settings.ts';

/** The version of the settings whose site lists are `enabledFor` and `disabledFor`. */
export const SITE_LISTS_VERSION = 2;

/** What older versions stored in place of the two site lists. */
export const olderSiteListKeys = ['siteList', 'siteListEnabled', 'applyToListedOnly'];

type StoredRecord = Record<string, unknown>;

/**
 * The site lists in today's form. A record without any of the older keys needs no more than the
 * version: its lists are in today's form already.
 */
export function migrateSiteListsV2(stored: StoredRecord): Partial<SettingsRecord> {
  const schemeVersion = SITE_LISTS_VERSION;
  if (!olderSiteListKeys.some((key) => stored[key] !== undefined)) return { schemeVersion };
  const siteList = toList(stored.siteList);
  const enabledByDefault = !stored.applyToListedOnly;
  return enabledByDefault
    ? {
        schemeVersion,
        enabledByDefault,
        enabledFor: toList(stored.siteListEnabled),
        disabledFor: siteList,
      }
    : { schemeVersion, enabledByDefault, enabledFor: siteList, disabledFor: [] };
}

function toList(value: unknown): string[] {
  return Array.isArray(value) ? value : [];
}

/** The automation used to be only its mode, with the behaviour stored beside it. */
export function migrateAutomationSettings({
  automationBehaviour,
  ...settings
}: StoredRecord): StoredRecord {
  const { automation } = settings;
  if (typeof automation !== 'string') return settings;
  return {
    ...settings,
    automation: { enabled: automation !== '', mode: automation, behavior: automationBehaviour },
  };
}

/** The sites that need a filter work better with the plain one. */
export function migrateBuiltInSVGFilterToCSSFilter(settings: SettingsRecord): SettingsRecord {
  const customThemes = settings.customThemes.map((customTheme) => {
    const { builtIn, url, theme } = customTheme;
    const isForFilterSite = builtIn || url.includes(filterModeSites[2]!);
    if (!isForFilterSite || theme.engine !== ThemeEngine.svgFilter) return customTheme;
    return { ...customTheme, theme: { ...theme, engine: ThemeEngine.cssFilter } };
  });
  return { ...settings, customThemes };
}
