import type {
  CustomThemeRecord,
  PresetRecord,
  ThemeChange,
  ThemeRecord,
} from '../../shared/settings.ts';
import type { UIDataRecord } from '../../shared/ui-data.ts';
import { isURLInList } from '../../shared/url-patterns.ts';
import type { PageBodyProps } from '../page-props.ts';

export interface ThemeChoice {
  /** The sites that have the theme for themselves, if it is such a one. */
  sites: string[];
  theme: ThemeRecord;
  change: (changes: ThemeChange) => void;
}

interface SiteTheme {
  customTheme?: CustomThemeRecord;
  preset?: PresetRecord;
}

type FindSiteTheme = (data: UIDataRecord) => SiteTheme;

/** The theme of the active tab: the site's own, else that of a preset, else the global one. */
export function getCurrentThemePreset(props: PageBodyProps): ThemeChoice {
  return createThemeChoice(props, (data) => ({ ...findCustomTheme(data), ...findPreset(data) }));
}

/** The same for a layout that knows no presets. */
export function getCurrentCustomTheme(props: PageBodyProps): ThemeChoice {
  return createThemeChoice(props, findCustomTheme);
}

const findCustomTheme: FindSiteTheme = ({ settings, activeTab }) => ({
  customTheme: settings.customThemes.find(({ url }) => isURLInList(activeTab.url, url)),
});

const findPreset: FindSiteTheme = ({ settings, activeTab }) => ({
  preset: settings.presets.find(({ urls }) => isURLInList(activeTab.url, urls)),
});

function createThemeChoice(props: PageBodyProps, findSiteTheme: FindSiteTheme): ThemeChoice {
  const { data, actions } = props;
  const { settings, forcedScheme, isEnabled } = data;
  const { customTheme, preset } = findSiteTheme(data);
  const { theme } = customTheme ?? preset ?? settings;

  return {
    sites: customTheme?.url ?? [],
    theme: forcedScheme ? { ...theme, mode: forcedScheme === 'dark' ? 1 : 0 } : theme,
    change(changes) {
      // Looked up anew: another change before the next data builds on this one.
      changeTheme(props, findSiteTheme(data), changes);
      // Who chooses dark or light by hand wants no automation to choose it.
      const { automation } = settings;
      if (changes.mode !== undefined && automation.behavior === 'Scheme') {
        // It may be all that keeps the extension switched on.
        actions.changeSettings({
          enabled: isEnabled,
          automation: { ...automation, enabled: false },
        });
      }
    },
  };
}

/** The page's own copy changes at once. */
function changeTheme(
  { data, actions }: PageBodyProps,
  { customTheme, preset }: SiteTheme,
  changes: ThemeChange,
): void {
  const { customThemes, presets } = data.settings;
  if (customTheme) {
    customTheme.theme = { ...customTheme.theme, ...changes };
    actions.changeSettings({ customThemes });
  } else if (preset) {
    preset.theme = { ...preset.theme, ...changes };
    actions.changeSettings({ presets });
  } else actions.setTheme(changes);
}
