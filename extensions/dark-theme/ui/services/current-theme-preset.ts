import type { ThemeChange, ThemeRecord } from '../../shared/settings.ts';
import type { UIDataRecord } from '../../shared/ui-data.ts';
import { isURLInList } from '../../shared/url-patterns.ts';
import type { PageBodyProps } from '../page-props.ts';

export interface ThemeChoice {
  theme: ThemeRecord;
  change: (changes: ThemeChange) => void;
}

/** The theme of the active tab: the site's own, else that of a preset, else the global one. */
export function getCurrentThemePreset({ data, actions }: PageBodyProps): ThemeChoice {
  const { settings, forcedScheme } = data;
  const { customTheme, preset } = findSiteTheme(data);
  const { theme } = customTheme ?? preset ?? settings;

  return {
    theme: forcedScheme ? { ...theme, mode: forcedScheme === 'dark' ? 1 : 0 } : theme,
    change(changes) {
      changeTheme({ data, actions }, changes);
      // Who chooses dark or light by hand wants no automation to choose it.
      const { automation } = settings;
      if (changes.mode !== undefined && automation.behavior === 'Scheme') {
        actions.changeSettings({ automation: { ...automation, enabled: false } });
      }
    },
  };
}

/**
 * The page's own copy changes at once, and the site's theme is looked up in it anew: another change
 * before the next data builds on this one.
 */
function changeTheme({ data, actions }: PageBodyProps, changes: ThemeChange): void {
  const { customThemes, presets } = data.settings;
  const { customTheme, preset } = findSiteTheme(data);
  if (customTheme) {
    customTheme.theme = { ...customTheme.theme, ...changes };
    actions.changeSettings({ customThemes });
  } else if (preset) {
    preset.theme = { ...preset.theme, ...changes };
    actions.changeSettings({ presets });
  } else actions.setTheme(changes);
}

function findSiteTheme({ settings, activeTab }: UIDataRecord) {
  const customTheme = settings.customThemes.find(({ url }) => isURLInList(activeTab.url, url));
  const preset = settings.presets.find(({ urls }) => isURLInList(activeTab.url, urls));
  return { customTheme, preset };
}
