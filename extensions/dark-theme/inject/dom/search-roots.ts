export type SearchRoot = Element | Document | ShadowRoot;

/**
 * Gives the places to search for whatever came with new elements. Each search costs a content script
 * much more than what it walks through, so a parent stands for its children where most of them are new.
 */
export function getSearchRoots(elements: Iterable<Element>): SearchRoot[] {
  const siblings = Map.groupBy(elements, (element) => element.parentNode as SearchRoot | null);
  return [...siblings].flatMap(([parent, children]) =>
    parent && children.length > 1 && children.length * 2 > parent.childElementCount
      ? [parent]
      : children,
  );
}
