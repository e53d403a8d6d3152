/*
 * Checks which theme an address gets when several sources claim it: the site's own entries win
 * over presets, and presets over the global theme. The font family serves as a label that tells
 * which entry was picked.
 */
import { expect, test } from 'vitest';
import { DEFAULT_SETTINGS, DEFAULT_THEME } from '../shared/settings.ts';
import { chooseTheme } from './theme-messages.ts';

const themeOf = (fontFamily: string) => ({ ...DEFAULT_THEME, fontFamily });

const settings = {
  ...DEFAULT_SETTINGS,
  theme: themeOf('global'),
  customThemes: [
    { url: ['one.example'], theme: themeOf('custom 1') },
    { url: ['*.example'], theme: themeOf('custom 2') },
  ],
  presets: [
    { id: 'a', name: 'A', urls: ['two.example', 'news.test'], theme: themeOf('preset 1') },
    { id: 'b', name: 'B', urls: ['news.test'], theme: themeOf('preset 2') },
  ],
};

// two.example is in preset 1 too, yet the custom pattern wins; news.test is in both presets, and
// the first counts.
test.each([
  { url: 'https://one.example/', theme: 'custom 1' },
  { url: 'https://two.example/', theme: 'custom 2' },
  { url: 'https://news.test/', theme: 'preset 1' },
  { url: 'https://elsewhere.test/', theme: 'global' },
])('$url gets the theme "$theme"', ({ url, theme }) => {
  expect(chooseTheme(settings, url).fontFamily).toBe(theme);
});
