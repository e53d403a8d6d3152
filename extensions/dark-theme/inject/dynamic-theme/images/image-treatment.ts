import { modifyBackgroundColor } from '../../../shared/colors/modify.ts';
import { clamp } from '../../../shared/numbers.ts';
import type { ThemeRecord } from '../../../shared/settings.ts';
import type { FilterType, ImageDetails } from '../types.ts';

export type ImageTreatment =
  | { type: 'hide' }
  /** Show the image through the colour matrix of `theme`: by a copy in the style, or by a painted one. */
  | { type: 'filter' | 'paint'; theme: ThemeRecord }
  | { type: 'fill'; color: string }
  /** Leave the image, but ask for a filter on the elements that show it. */
  | { type: 'keep'; request: FilterType | null };

export interface ImageUse {
  /** The image comes from the page's own origin or from the style itself. */
  isOwn: boolean;
  /** The page lets images of our making show. */
  canReplace: boolean;
  /** The image stands where the browser also shows painted ones. */
  canPaint: () => boolean;
}

/** Icons of a few pixels are often drawn in a view box of 960 or 1024 units. */
const MAX_ICON_SIDE = 1024;

export function canBeIcon(details: Omit<ImageDetails, 'dataURL'>): boolean {
  const { isLarge, useViewBox, width, height } = details;
  return !isLarge || (useViewBox && Math.max(width, height) <= MAX_ICON_SIDE);
}

/** Decides what becomes of an image under a theme. */
export function getImageTreatment(
  details: ImageDetails,
  theme: ThemeRecord,
  { isOwn, canReplace, canPaint }: ImageUse,
): ImageTreatment {
  const { isDark, isLight, isTransparent, isLarge, solidColor, dataURL, width } = details;
  const isDarkTheme = theme.mode === 1;

  function recolor(changes: Partial<ThemeRecord>, request: FilterType): ImageTreatment {
    const changedTheme = { ...theme, ...changes };
    if (isOwn && canReplace && dataURL !== '') return { type: 'filter', theme: changedTheme };
    const isPainted = canBeIcon(details) && canPaint();
    return isPainted ? { type: 'paint', theme: changedTheme } : { type: 'keep', request };
  }

  const sepia = clamp(theme.sepia + 10, 0, 100);
  if (isDarkTheme && isLight && !isTransparent) {
    // A painted copy of one colour would be black, darker than the ground beneath it.
    if (isLarge || (solidColor && !canReplace)) return { type: 'hide' };
    if (solidColor) {
      return { type: 'fill', color: modifyBackgroundColor(solidColor, theme, false) };
    }
    return recolor({}, 'invert');
  }
  // Narrower ones are lines and spacers.
  if (isDarkTheme && isDark && isTransparent && width > 2) return recolor({ sepia }, 'invert');
  if (!isDarkTheme && isLight && !isLarge) {
    return recolor({ brightness: clamp(theme.brightness - 10, 5, 200), sepia }, 'dim');
  }
  return { type: 'keep', request: isDarkTheme && !isOwn ? 'none' : null };
}
