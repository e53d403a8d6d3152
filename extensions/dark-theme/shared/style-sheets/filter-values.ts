// A theme as a value of the CSS property "filter".
import { createFilterMatrix, Matrix } from '../colors/matrix.ts';
import type { ColorMatrix } from '../colors/matrix.ts';
import type { ThemeRecord } from '../settings.ts';

export const FilterMode = { light: 0, dark: 1 } as const;

export const INVERSION = 'invert(100%) hue-rotate(180deg)';

/** Null when the theme changes nothing. */
export function getCSSFilterValue(theme: ThemeRecord): string | null {
  const filters: string[] = [];
  // CSS applies the functions from left to right, so the inversion goes first and the sliders work
  // on the inverted colours: mode 1 with contrast 90 gives "invert(100%) hue-rotate(180deg)
  // contrast(90%)".
  if (theme.mode === FilterMode.dark) filters.push(INVERSION);
  if (theme.brightness !== 100) filters.push(`brightness(${theme.brightness}%)`);
  if (theme.contrast !== 100) filters.push(`contrast(${theme.contrast}%)`);
  if (theme.grayscale !== 0) filters.push(`grayscale(${theme.grayscale}%)`);
  if (theme.sepia !== 0) filters.push(`sepia(${theme.sepia}%)`);
  return filters.length > 0 ? filters.join(' ') : null;
}

export function getSVGFilterMatrixValue(theme: ThemeRecord): string {
  return toSVGMatrix(createFilterMatrix(theme));
}

export function getSVGReverseFilterMatrixValue(): string {
  // Takes no theme, because only the inversion is turned back; brightness, contrast and the other
  // sliders still act on the elements that get this filter.
  return toSVGMatrix(Matrix.invertNHue());
}

/** SVG takes four rows: the last one never changes. */
function toSVGMatrix(matrix: ColorMatrix): string {
  return matrix
    .slice(0, 4)
    .flat()
    .map((value) => value.toFixed(3))
    .join(' ');
}

const SVG_FILTER_ID = 'noctilumen-filter';

export function getEmbeddedSVGFilterValue(matrixValue: string): string {
  const svg = [
    '<svg xmlns="http://www.w3.org/2000/svg">',
    `<filter id="${SVG_FILTER_ID}" style="color-interpolation-filters: sRGB;">`,
    `<feColorMatrix type="matrix" values="${matrixValue}" />`,
    '</filter>',
    '</svg>',
  ].join('');
  // Base64 keeps the quotes, spaces and brackets of the markup from breaking the unquoted `url()`.
  // The fragment picks the filter by its id, so both must use the same constant.
  return `url(data:image/svg+xml;base64,${btoa(svg)}#${SVG_FILTER_ID})`;
}
