// The first look at any element's `style` takes the browser a millisecond and 300 KB in each frame, while
// most styles in markup are so simple that their text tells the same. What the page's policy forbids
// isn't in it.
import { iterateDeclarationTexts } from '../source/declaration-text.ts';
import { readLonghand, readPlainWords } from '../source/plain-shorthands.ts';
import { findHiddenLonghands } from '../source/rule-declarations.ts';
import { getAllLonghands, getLonghands } from '../source/shorthands.ts';
import { textLineShorthands } from '../values/property-roles.ts';
import { inlineOverrides } from './inline-override-table.ts';

type Color = [property: string, value: string];

/** Has no comments, escapes, custom properties or `!important`, and closes all that it opens. */
const plainText = /^(?!.*--)(?:[\w\s#%.,:;/-]|\([^()[\]{}"'\\*]*\)|"[^"\\\n]*"|'[^'\\\n]*')*$/s;

function isPlainStyle(text: string): boolean {
  return !canLoadFiles(text) && !hidesValues(text) && plainText.test(text);
}

/** Whether the text, set as an attribute with more behind it, means all that the element's style does. */
export function canBeSetAgain(text: string): boolean {
  return !hidesValues(text) && isClosed(text);
}

export function hidesValues(text: string): boolean {
  return findHiddenLonghands(text).length > 0;
}

/** Whether a further declaration would be read as one. */
function isClosed(text: string): boolean {
  let lastProperty = '';
  iterateDeclarationTexts(
    `${text.replace(/(?<![;\s])[;\s]*$/, ';')}--next:0`,
    () => true,
    (property) => (lastProperty = property),
  );
  return lastProperty === '--next';
}

const loadingText = /\\|url\((?!["']?#)|image-set\(|var\(/i;

/** A text that we set is ours to the browser: it would load what the page's policy forbids, too. */
export function canLoadFiles(text: string): boolean {
  return loadingText.test(text);
}

/** Gives the colours of a style attribute, or nothing where only the browser can tell. */
export function readPlainColors(text: string): Color[] | null {
  if (!isPlainStyle(text)) return null;
  const colors: Color[] = [];
  let isReadable = true;
  iterateDeclarationTexts(
    text.toLowerCase(),
    (property) => (isReadable &&= /^[a-z][a-z-]*$/.test(property) && property !== 'all'),
    (property, value) => {
      const own = readColors(property, value);
      isReadable &&= own !== null;
      colors.push(...(own ?? []));
    },
  );
  return isReadable ? colors : null;
}

function readColors(property: string, value: string): Color[] | null {
  const longhands = textLineShorthands.has(property)
    ? [`${property}-color`]
    : getLonghands(property, value) && getAllLonghands(property, value);
  if (!longhands && !inlineOverrides.has(property)) return [];
  // In old documents the browser takes even more than it says.
  if (!CSS.supports(property, value)) return null;
  if (!longhands) return /^[#\w]+$/.test(value) ? [[property, value]] : null;
  const words = readPlainWords(property, value);
  if (!words) return null;
  const colors: Color[] = [];
  for (const name of longhands) {
    if (!name.endsWith('-color') || !inlineOverrides.has(name)) continue;
    const color = readLonghand(name, words);
    if (color === undefined) return null;
    colors.push([name, color]);
  }
  return colors;
}
