import { modifyBackgroundColor } from '../../../shared/colors/modify.ts';
import { clamp } from '../../../shared/numbers.ts';
import type { ThemeRecord } from '../../../shared/settings.ts';
import type { FilterType, ImageDetails } from '../types.ts';

export type ImageTreatment =
  | { type: 'hide' }
  /** Show the image through the colour matrix of `theme`. */
  | { type: 'filter'; theme: ThemeRecord }
  | { type: 'fill'; color: string }
  /** Leave the image, but ask for a filter on the elements that show it. */
  | {
      type: 'keep';
      request: FilterType | null;
      /** Light text can't stand on it unless the filter is granted. */
      isBright?: boolean;
    };

export interface ImageUse {
  /** The image comes from the page's own origin or from the style itself. */
  isOwn: boolean;
  /** The page lets images of our making show. */
  canReplace: boolean;
}

/** Decides what becomes of an image under a theme. */
export function getImageTreatment(
  details: ImageDetails,
  theme: ThemeRecord,
  { isOwn, canReplace }: ImageUse,
): ImageTreatment {
  const { isDark, isLight, isTransparent, isLarge, solidColor, dataURL, width } = details;
  const canFilter = isOwn && canReplace && dataURL !== '';
  const isDarkTheme = theme.mode === 1;

  if (isDarkTheme && isLight && !isTransparent) {
    if (isLarge) return { type: 'hide' };
    if (solidColor && canReplace) {
      return { type: 'fill', color: modifyBackgroundColor(solidColor, theme, false) };
    }
    return canFilter
      ? { type: 'filter', theme }
      : { type: 'keep', request: 'invert', isBright: true };
  }
  // Narrower ones are lines and spacers.
  if (isDarkTheme && isDark && isTransparent && width > 2) {
    const sepia = clamp(theme.sepia + 10, 0, 100);
    return canFilter
      ? { type: 'filter', theme: { ...theme, sepia } }
      : { type: 'keep', request: 'invert' };
  }
  if (!isDarkTheme && isLight && !isLarge) {
    const brightness = clamp(theme.brightness - 10, 5, 200);
    const sepia = clamp(theme.sepia + 10, 0, 100);
    if (canFilter) return { type: 'filter', theme: { ...theme, brightness, sepia } };
    return { type: 'keep', request: 'dim' };
  }
  return { type: 'keep', request: isDarkTheme && !isOwn ? 'none' : null };
}
