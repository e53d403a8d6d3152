import { parseSelectors } from '../../shared/css-text.ts';
import type { FilterType } from '../dynamic-theme/types.ts';

/** Selectors whose images the theme can't recolour, in the order in which they were reported. */
export type FilterSelectors = Record<FilterType, Set<string>>;

export function createFilterSelectors(): FilterSelectors {
  return { invert: new Set(), dim: new Set(), none: new Set() };
}

/** Says whether the set has changed. Selectors that others cover are not kept. */
export function addFilterSelector(selectors: Set<string>, selectorText: string): boolean {
  let hasChanged = false;
  for (const selector of parseSelectors(selectorText)) {
    // The filters stand in every shadow tree, so this one would reach the hosts of them all.
    if (!selector || selector.includes(':host')) continue;
    if ([...selectors].some((other) => isSelectorWithin(selector, other))) continue;
    for (const other of selectors) {
      if (isSelectorWithin(other, selector)) selectors.delete(other);
    }
    selectors.add(selector);
    hasChanged = true;
  }
  return hasChanged;
}

/** Whether a selector only narrows another or goes on to descendants, so that its filter is there. */
function isSelectorWithin(selector: string, outer: string): boolean {
  if (!selector.startsWith(outer)) return false;
  const rest = selector.slice(outer.length);
  return rest === '' || /^(?:[.:#[>]| +[^ +~])/.test(rest);
}
