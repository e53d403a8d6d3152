import type { ThemeRecord } from '../shared/settings.ts';
import {
  getCSSFilterValue,
  getEmbeddedSVGFilterValue,
  getSVGFilterMatrixValue,
  getSVGReverseFilterMatrixValue,
} from '../shared/style-sheets/filter.ts';

/** Gives the same sheet with CSS functions in place of the SVG filters, if it has any. */
export function replaceSVGFilters(css: string, theme: ThemeRecord): string {
  const filter = getEmbeddedSVGFilterValue(getSVGFilterMatrixValue(theme));
  const reverseFilter = getEmbeddedSVGFilterValue(getSVGReverseFilterMatrixValue());
  return css
    .replaceAll(filter, getCSSFilterValue(theme) ?? 'none')
    .replaceAll(reverseFilter, 'invert(100%) hue-rotate(180deg)');
}
