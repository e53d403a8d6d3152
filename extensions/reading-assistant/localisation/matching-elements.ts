import { findWithin } from '../core/find-within.ts';

/** A slip in one of the dictionary's selectors shall cost no other text. */
export function findMatching(roots: ParentNode[], selector: string): Element[] {
  try {
    return roots.flatMap((root) => findWithin(root, selector));
  } catch {
    return [];
  }
}

export function isIgnored(element: Element | null, regions: string): boolean {
  return element?.closest(regions) != null;
}
