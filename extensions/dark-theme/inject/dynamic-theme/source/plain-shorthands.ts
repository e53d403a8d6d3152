// Most shorthands hold a colour, a line or nothing. Their text tells as much as the browser, which takes
// longer for an answer, and a millisecond and 300 KB in each frame for the first.
import { parseColorWithCache } from '../../../shared/colors/parse.ts';
import { getValueTokens } from '../values/value-tokens.ts';

const plainValue = /^(?:(?:rgba?\([\d., ]+\)|[a-z\d#.-]+)(?: |$))+$/;
const wholeWords = /rgba?\([^)]*\)|[^ ]+/g;
const wideKeywords = new Set(['inherit', 'initial', 'revert', 'revert-layer', 'unset']);

/** Gives the words of a valid value, or nothing where only the browser can tell what they set. */
export function readPlainWords(shorthand: string, value: string): string[] | null {
  if (!plainValue.test(value) || wideKeywords.has(value)) return null;
  const words = value.match(wholeWords);
  // Each colour can be for another side.
  return shorthand.endsWith('-color') && words && words.length > 1 ? null : words;
}

const lineWidth = /^(?:\d.*|thin|medium|thick)$/;
const lineStyle = /^(?:none|hidden|auto|dotted|dashed|solid|double|groove|ridge|inset|outset)$/;

/** What shorthands set besides that hold only a colour or nothing. */
const emptyValues = new Map([
  ['background-image', 'none'],
  ['background-repeat', 'repeat'],
  ['background-size', 'auto'],
  ['background-clip', 'border-box'],
  ['list-style-image', 'none'],
]);

/** Gives nothing where only the browser can tell. */
export function readLonghand(longhand: string, words: readonly string[]): string | undefined {
  if (longhand.endsWith('-color')) {
    const initialColor = longhand === 'background-color' ? 'rgba(0, 0, 0, 0)' : 'currentcolor';
    return words.find(isColor) ?? (words.some(isUnknownColor) ? undefined : initialColor);
  }
  if (longhand.endsWith('-width')) return words.find((word) => lineWidth.test(word)) ?? 'medium';
  if (longhand === 'border-image-source') return 'none';
  if (longhand.endsWith('-style')) return words.find((word) => lineStyle.test(word)) ?? 'none';
  const isEmpty = words.length === 1 && (words[0] === 'none' || isColor(words[0]!));
  return isEmpty ? emptyValues.get(longhand) : undefined;
}

/** Finds the colour in a shorthand that refers to custom properties, where it is clear which part it is. */
export function findColorPart(shorthand: string, value: string): string | undefined {
  if (/url\(|gradient\(/.test(value)) return undefined;
  const words = getValueTokens(value).map(({ text }) => text);
  const colors = words.filter((word) => isColor(word) || isUnknownColor(word));
  // A line's only word can stand for its width and style, too.
  const isClear = words.length > 1 || shorthand === 'background' || shorthand.endsWith('-color');
  return isClear && colors.length === 1 ? colors[0] : undefined;
}

function isColor(word: string): boolean {
  return parseColorWithCache(word) !== null;
}

/** Such as "canvas". */
function isUnknownColor(word: string): boolean {
  return !lineWidth.test(word) && !lineStyle.test(word) && CSS.supports('color', word);
}
