/** A shorthand with a reference, and a longhand behind it. */
const hidingDeclarations =
  /(?:^|[;{\s/])(background|border|outline|column-rule|list-style|text-decoration|text-emphasis|-webkit-text-stroke)[-a-z]*\s*:(?=[^;]*?var\()[^;]*;[^]*?\b\1-(?!radius)[-a-z]+\s*:/;

/** No real rule without an image in it is as long, and the search would take the square of its length. */
export const MAX_RULE_LENGTH = 10_000;

/** Whether the browser may hide something of a rule with these declarations. */
export function hidesDeclarations(text: string): boolean {
  return text.length <= MAX_RULE_LENGTH && hidingDeclarations.test(text);
}
