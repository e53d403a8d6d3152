/**
 * Compares entries by identity and position, so equal but distinct objects make two lists differ.
 */
export function isSameList(a: readonly unknown[], b: readonly unknown[]): boolean {
  return a === b || (a.length === b.length && a.every((item, i) => item === b[i]));
}
