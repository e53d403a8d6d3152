/** A line that only parts two passages. */
const SEPARATOR = /^\s*[-—*~<>=.]{3,}\s*$/;

/** Separators are shown as they are. */
export function isSeparator(unit: Element): boolean {
  return unit.tagName === 'HR' || SEPARATOR.test(unit.textContent);
}
