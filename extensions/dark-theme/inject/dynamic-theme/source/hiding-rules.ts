/** Shorthands that can hold colours, and their longhands. */
const declarations =
  /(?:^|[;{\s/])(background|border|outline|column-rule|list-style|text-decoration|text-emphasis|-webkit-text-stroke)(-[-a-z]+)?\s*:([^;]*)/g;

/**
 * Whether the browser may hide something of a rule with these declarations: it does so with a shorthand
 * that has a reference, and a longhand behind it.
 */
export function hidesDeclarations(text: string): boolean {
  if (!text.includes('var(')) return false;
  const shorthands = new Set<string>();
  for (const [, shorthand = '', longhand, value = ''] of text.matchAll(declarations)) {
    if (longhand && shorthands.has(shorthand)) return true;
    if (value.includes('var(')) shorthands.add(shorthand);
  }
  return false;
}
