import type { CustomThemeRecord, SettingsRecord } from '../../shared/settings.ts';
import { isSameList } from '../../shared/same-list.ts';

/** Whose style sheet is edited: a site's with a theme of its own, or that of all others. */
export interface EditedTheme {
  title: string;
  customTheme: CustomThemeRecord | null;
  stylesheet: string;
}

export function findEditedTheme(settings: SettingsRecord, sites: string): EditedTheme {
  const customTheme = settings.customThemes.find(({ url }) => url.join(' ') === sites);
  return {
    title: customTheme ? sites : 'All websites',
    customTheme: customTheme ?? null,
    stylesheet: (customTheme ?? settings).theme.stylesheet ?? '',
  };
}

/**
 * The settings may have changed since the editing began. Then the site's theme is known by its
 * addresses, and comes back if it is gone.
 */
export function putStylesheet(
  customThemes: CustomThemeRecord[],
  edited: CustomThemeRecord,
  stylesheet: string,
): CustomThemeRecord[] {
  const index = customThemes.findIndex(({ url }) => isSameList(url, edited.url));
  const { theme } = customThemes[index] ?? edited;
  const changed = { ...(customThemes[index] ?? edited), theme: { ...theme, stylesheet } };
  return index < 0 ? [...customThemes, changed] : customThemes.with(index, changed);
}
