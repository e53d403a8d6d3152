import { modifyBackgroundColor, modifyForegroundColor } from '../../shared/colors/modify.ts';
import { getSRGBLightness, parseColorWithCache } from '../../shared/colors/parse.ts';
import type { ThemeRecord } from '../../shared/settings.ts';

/**
 * Puts the theme's colours into the CSS of a site fix, which names them by the page's: `${white}`
 * becomes the themed background, `${black}` the themed text.
 */
export function replaceCSSTemplates(css: string, theme: ThemeRecord): string {
  return css.replace(/\$\{(.+?)\}/g, (_template, text: string) => {
    const color = parseColorWithCache(text);
    if (!color) return text;
    const isLight = getSRGBLightness(color.r, color.g, color.b) > 0.5;
    return isLight ? modifyBackgroundColor(color, theme) : modifyForegroundColor(color, theme);
  });
}
