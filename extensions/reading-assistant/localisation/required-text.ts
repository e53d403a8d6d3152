/** Punctuation that an escape makes plain is kept apart in an area of Unicode that no text uses. */
const PLAIN_AREA = 0xe000;

/** Innermost ones: those around them follow in the next round. */
const GROUP = /\([^()]*\)/g;
const CHARACTER_CLASS = /\[[^\]]*\]/g;
/** What may be missing, or stands for one of several characters or for none. */
const VARIABLE_PART = /(?:\\.|[^\\])(?:[*?]|\{[\d,]+\})\??|\\.|[.^$+]/;

/**
 * Gives the longest plain text that whatever a pattern matches must hold, in lower case if the pattern
 * ignores that. It may be empty. To search for it costs far less than to run the pattern.
 */
export function findRequiredText({ source, ignoreCase }: RegExp): string {
  let plain = source
    .replace(/\\(\W)/g, (_escape, character: string) => shift(character, PLAIN_AREA))
    .replace(CHARACTER_CLASS, '.');
  for (let last = ''; last !== plain;) {
    last = plain;
    plain = plain.replace(GROUP, '.');
  }
  if (plain.includes('|')) return '';
  const texts = plain.split(VARIABLE_PART);
  const longest = texts.reduce((text, next) => (next.length > text.length ? next : text));
  const text = longest.replace(/[\uE000-\uF8FF]/g, (character) => shift(character, -PLAIN_AREA));
  return ignoreCase ? text.toLowerCase() : text;
}

function shift(character: string, distance: number): string {
  return String.fromCharCode(character.charCodeAt(0) + distance);
}
