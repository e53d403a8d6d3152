/** Punctuation that an escape makes plain is kept apart in an area of Unicode that no text uses. */
const PLAIN_AREA = 0xe000;

/** Most patterns begin with enough of it. The last letter may be optional. */
const PLAIN_START = /^\^?(?:\\s\*)?([\w ,']{8,})\w/;
/** Innermost ones: those around them follow in the next round. */
const GROUP = /\([^()]*\)/g;
const CHARACTER_CLASS = /\[[^\]]*\]/g;
/** A text of the page has neither. */
const TAG_OR_ENTITY = /<[^<>]*>|&(?:\w+;)?/g;
/** What may be missing, or stands for one of several characters or for none. */
const VARIABLE_PART = /(?:\\.|[^\\])(?:[*?]|\{[\d,]+\})\??|\\.|[.^$+]/;

const requiredTexts = new Map<RegExp, { text: string; ignoreCase: boolean }>();

/** Rules out most patterns at a fraction of what it costs to run them. */
export function mayMatch(pattern: RegExp, text: string): boolean {
  let required = requiredTexts.get(pattern);
  if (!required) {
    const { ignoreCase } = pattern;
    const requiredText = findRequiredText(pattern.source);
    required = { text: ignoreCase ? requiredText.toLowerCase() : requiredText, ignoreCase };
    requiredTexts.set(pattern, required);
  }
  return (required.ignoreCase ? text.toLowerCase() : text).includes(required.text);
}

/** Gives a long text, without markup, that whatever the pattern matches must hold. It may be empty. */
export function findRequiredText(source: string): string {
  const start = source.includes('|') ? undefined : PLAIN_START.exec(source)?.[1];
  if (start) return start;
  let plain = source
    .replace(/\\(\W)/g, (_escape, character: string) => shift(character, PLAIN_AREA))
    .replace(CHARACTER_CLASS, '.');
  for (let last = ''; last !== plain;) {
    last = plain;
    plain = plain.replace(GROUP, '.');
  }
  if (plain.includes('|')) return '';
  const texts = plain.replace(TAG_OR_ENTITY, '.').split(VARIABLE_PART);
  const longest = texts.reduce((text, next) => (next.length > text.length ? next : text));
  return longest.replace(/[\uE000-\uF8FF]/g, (character) => shift(character, -PLAIN_AREA));
}

function shift(character: string, distance: number): string {
  return String.fromCharCode(character.charCodeAt(0) + distance);
}
