/**
 * Compares two lists item by item, so order counts: ['a', 'b'] and ['b', 'a'] differ.
 */
export function isSameList(a: readonly string[], b: readonly string[]): boolean {
  return a.length === b.length && a.every((item, index) => item === b[index]);
}
