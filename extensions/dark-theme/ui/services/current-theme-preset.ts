import type { ThemeChange, ThemeRecord } from '../../shared/settings.ts';
import { isURLInList } from '../../shared/url-patterns.ts';
import type { PageBodyProps } from '../page-props.ts';

interface ThemeChoice {
  theme: ThemeRecord;
  change: (changes: ThemeChange) => void;
}

/** The theme of the active tab: the site's own, else that of a preset, else the global one. */
export function getCurrentThemePreset({ data, actions }: PageBodyProps): ThemeChoice {
  const { settings, activeTab, forcedScheme } = data;
  const { customThemes, presets, automation } = settings;
  const customTheme = customThemes.find(({ url }) => isURLInList(activeTab.url, url));
  const preset = customTheme ? null : presets.find(({ urls }) => isURLInList(activeTab.url, urls));
  const theme = (customTheme ?? preset ?? settings).theme;

  return {
    theme: forcedScheme ? { ...theme, mode: forcedScheme === 'dark' ? 1 : 0 } : theme,
    change(changes) {
      // Changed in place, so that another change before the next data builds on this one.
      if (customTheme) {
        customTheme.theme = { ...customTheme.theme, ...changes };
        actions.changeSettings({ customThemes });
      } else if (preset) {
        preset.theme = { ...preset.theme, ...changes };
        actions.changeSettings({ presets });
      } else actions.setTheme(changes);

      // Who chooses dark or light by hand wants no automation to choose it.
      if (changes.mode !== undefined && automation.behavior === 'Scheme') {
        actions.changeSettings({ automation: { ...automation, enabled: false } });
      }
    },
  };
}
