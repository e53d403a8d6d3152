/** A line that only parts two passages. */
const SEPARATOR = /^\s*[-—*~<>=.]{3,}\s*$/;

/** Separators are shown as they are. */
export function isSeparator(unit: Element): boolean {
  return unit.tagName === 'HR' || SEPARATOR.test(unit.textContent);
}

/** Scene breaks, numbers and emoji read the same in every language. */
export function isWordless(unit: Element): boolean {
  return !/\p{Alphabetic}/u.test(unit.textContent);
}
