/** Also finds the root itself, as the site adds many a notice or comment alone. */
export function findWithin(root: ParentNode, selector: string): Element[] {
  const matches = [...root.querySelectorAll(selector)];
  if (root instanceof Element && root.matches(selector)) matches.unshift(root);
  return matches;
}
