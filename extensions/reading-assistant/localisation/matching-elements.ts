/** Also finds the root itself, as the site adds many a notice or comment alone. */
export function findMatching(root: ParentNode, selector: string): Element[] {
  try {
    const inside = root.querySelectorAll(selector);
    return root instanceof Element && root.matches(selector) ? [root, ...inside] : [...inside];
  } catch {
    // A slip in one of the dictionary's selectors shall cost no other text.
    return [];
  }
}

export function isIgnored(element: Element | null, regions: string): boolean {
  return element?.closest(regions) != null;
}
