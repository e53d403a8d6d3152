import type { FilterType } from '../types.ts';

type FilterSelectorHandler = (selector: string, type: FilterType) => void;

let handler: FilterSelectorHandler | null = null;

export function setFilterSelectorHandler(newHandler: FilterSelectorHandler | null): void {
  handler = newHandler;
}

/** Asks for a filter on the elements of a selector, for images whose own colours can't be changed. */
export function pushFilterSelector(selector: string, type: FilterType): void {
  if (selector) handler?.(selector, type);
}
