import type { ThemeRecord } from '../shared/settings.ts';
import {
  getCSSFilterValue,
  getEmbeddedSVGFilterValue,
  getSVGFilterMatrixValue,
  getSVGReverseFilterMatrixValue,
} from '../shared/style-sheets/filter-values.ts';
import { OWN_CLASS } from './dynamic-theme/marks.ts';
import { mayPageShowGeneratedImages } from './dynamic-theme/images/image-policy.ts';

/** Gives the same sheet with CSS functions in place of the SVG filters, if it has any. */
export function replaceSVGFilters(css: string, theme: ThemeRecord): string {
  const [filter, reverseFilter] = getSVGFilterValues(theme);
  return css
    .replaceAll(filter, getCSSFilterValue(theme) ?? 'none')
    .replaceAll(reverseFilter, 'invert(100%) hue-rotate(180deg)');
}

function getSVGFilterValues(theme: ThemeRecord): [string, string] {
  return [
    getEmbeddedSVGFilterValue(getSVGFilterMatrixValue(theme)),
    getEmbeddedSVGFilterValue(getSVGReverseFilterMatrixValue()),
  ];
}

/** Nothing tells when the browser has loaded a filter; it takes a few milliseconds. */
const LOADING_MS = 100;

/**
 * Makes the browser load the theme's SVG filters before the page needs them. Says no when they are no
 * longer wanted, and on pages that may not use them: to a page's policy they are images.
 */
export async function loadSVGFilters(theme: ThemeRecord, signal: AbortSignal): Promise<boolean> {
  if (!(await mayPageShowGeneratedImages()) || signal.aborted) return false;
  // The head has nothing to show, so the filters change nothing there.
  const style = document.createElement('style');
  style.classList.add(OWN_CLASS);
  style.textContent = `head {
    display: block !important;
    position: absolute !important;
    filter: ${getSVGFilterValues(theme).join(' ')} !important;
}`;
  document.head?.append(style);
  signal.addEventListener('abort', () => style.remove(), { once: true });
  // Hidden pages have no frames, and load nothing before they are shown.
  await new Promise(requestAnimationFrame);
  await new Promise((resolve) => setTimeout(resolve, LOADING_MS));
  style.remove();
  return !signal.aborted;
}
