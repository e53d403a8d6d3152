import { generateUID } from '../../shared/generate-uid.ts';
import { getURLHostOrProtocol } from '../../shared/page-eligibility.ts';
import type { SettingsRecord } from '../../shared/settings.ts';
import { isURLInList, isURLMatched } from '../../shared/url-patterns.ts';

export const MAX_ALLOWED_PRESETS = 3;

type ThemeSettings = Pick<SettingsRecord, 'theme' | 'customThemes' | 'presets'>;
type ThemeLists = Pick<SettingsRecord, 'customThemes' | 'presets'>;

/** What can be chosen for a site beside the presets, which go by their ids. */
export const themeChoices = {
  /** The theme of all sites. */
  DEFAULT: 'default',
  ADD_PRESET: 'add-preset',
  /** A theme for this site alone. */
  CUSTOM: 'custom',
} as const;

/** No list could name a page such as "about:config". */
export function canBeListed(url: string): boolean {
  const { host, protocol } = new URL(url);
  return host !== '' || protocol === 'file:';
}

export function getThemeChoice({ customThemes, presets }: ThemeLists, url: string): string {
  if (customThemes.some((custom) => isURLInList(url, custom.url))) return themeChoices.CUSTOM;
  return presets.find(({ urls }) => isURLInList(url, urls))?.id ?? themeChoices.DEFAULT;
}

/** Gives the lists in which the chosen theme is the only one that names the site. */
export function chooseTheme(settings: ThemeSettings, url: string, choice: string): ThemeLists {
  const host = getURLHostOrProtocol(url);
  const theme = { ...settings.theme };
  const customThemes = settings.customThemes.filter((custom) => !isURLInList(url, custom.url));
  const presets = settings.presets.map((preset) => ({
    ...preset,
    urls: preset.urls.filter((template) => !isURLMatched(url, template)),
  }));

  if (choice === themeChoices.CUSTOM) customThemes.push({ url: [host], theme });
  else if (choice === themeChoices.ADD_PRESET) {
    const name = getFreeName(presets.map((preset) => preset.name));
    presets.push({ id: `preset-${generateUID()}`, name, urls: [host], theme });
  } else presets.find(({ id }) => id === choice)?.urls.push(host);
  return { customThemes, presets };
}

function getFreeName(names: string[]): string {
  let number = 1;
  while (names.includes(`Theme ${number}`)) number++;
  return `Theme ${number}`;
}
