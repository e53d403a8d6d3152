import { isURLInList } from '../../../shared/url-patterns.ts';
import type { PageBodyProps } from '../../page-props.ts';
import type { ThemeChoice } from '../../services/current-theme-preset.ts';

/** The site's own theme, else the global one: this layout knows no presets. */
export function getEditedTheme({ data, actions }: PageBodyProps): ThemeChoice {
  const { settings, activeTab } = data;
  const findOwnTheme = () =>
    settings.customThemes.find(({ url }) => isURLInList(activeTab.url, url));
  return {
    theme: (findOwnTheme() ?? settings).theme,
    change(changes) {
      const own = findOwnTheme();
      if (!own) return actions.setTheme(changes);
      // In place, so that another change before the next data builds on this one.
      own.theme = { ...own.theme, ...changes };
      actions.changeSettings({ customThemes: settings.customThemes });
    },
  };
}
