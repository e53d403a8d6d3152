/** From `start` up to, not including, `end`. */
export interface TextRange {
  start: number;
  end: number;
}

export interface TextMatch {
  text: string;
  offset: number;
}

/** Bytes that a text takes in memory, at two for each 16-bit code unit. */
export function getStringSize(text: string): number {
  return text.length * 2;
}

/** The first pair of parentheses that opens at or after `searchStart`; null when it never closes. */
export function getParenthesesRange(text: string, searchStart = 0): TextRange | null {
  return findOpenCloseRange(text, searchStart, '(', ')', []);
}

/** The outermost balanced ranges. One that never closes hides all that follow it. */
export function getAllOpenCloseRanges(
  text: string,
  openToken: string,
  closeToken: string,
  exclusionRanges: readonly TextRange[] = [],
): TextRange[] {
  const excluded = mergeRanges(exclusionRanges);
  const ranges: TextRange[] = [];
  let range = findOpenCloseRange(text, 0, openToken, closeToken, excluded);
  while (range) {
    ranges.push(range);
    range = findOpenCloseRange(text, range.end, openToken, closeToken, excluded);
  }
  return ranges;
}

/** The trimmed parts between separators that stand outside all ranges. */
export function splitExcluding(
  text: string,
  separator: string,
  exclusionRanges: readonly TextRange[],
): string[] {
  const excluded = mergeRanges(exclusionRanges);
  const parts: string[] = [];
  let start = 0;
  let end = indexOutside(text, separator, start, excluded);
  while (end >= 0) {
    parts.push(text.slice(start, end).trim());
    start = end + separator.length;
    end = indexOutside(text, separator, start, excluded);
  }
  parts.push(text.slice(start).trim());
  return parts;
}

/** The matches of a global pattern that begin outside all ranges. */
export function getTokensExcluding(
  text: string,
  pattern: RegExp,
  exclusionRanges: readonly TextRange[],
): TextMatch[] {
  const excluded = mergeRanges(exclusionRanges);
  return getMatches(text, pattern).filter(({ offset }) => !findRangeAround(offset, excluded));
}

function getMatches(text: string, pattern: RegExp): TextMatch[] {
  return Array.from(text.matchAll(pattern), (match) => ({ text: match[0], offset: match.index }));
}

/**
 * A string ends at its own kind of quote on the same line; any other quote is an ordinary character.
 * What stands behind a backslash never ends or separates anything.
 */
const escapesAndStrings = /\\[^]|"[^"\\\n]*(?:\\[^][^"\\\n]*)*"|'[^'\\\n]*(?:\\[^][^'\\\n]*)*'/g;

/** The strings, brackets and parentheses of a CSS text, in which separators don't count. */
export function getTokenExclusionRanges(cssText: string): TextRange[] {
  // Most selectors and declarations have none.
  if (!/["'\\[(]/.test(cssText)) return [];
  const strings = getMatches(cssText, escapesAndStrings).map(({ text, offset }) => ({
    start: offset,
    end: offset + text.length,
  }));
  const brackets = getAllOpenCloseRanges(cssText, '[', ']', strings);
  const parentheses = getAllOpenCloseRanges(cssText, '(', ')', [...strings, ...brackets]);
  return [...strings, ...brackets, ...parentheses];
}

/**
 * `excluded` is sorted and free of overlaps. Each token is looked for again only once it is passed,
 * so the time grows with the length of the text and not with the depth of the nesting.
 */
function findOpenCloseRange(
  text: string,
  searchStart: number,
  openToken: string,
  closeToken: string,
  excluded: readonly TextRange[],
): TextRange | null {
  const start = indexOutside(text, openToken, searchStart, excluded);
  if (start < 0) return null;
  let depth = 1;
  let open = indexOutside(text, openToken, start + 1, excluded);
  let close = indexOutside(text, closeToken, start + 1, excluded);
  while (close >= 0) {
    if (open >= 0 && open < close) {
      depth++;
      open = indexOutside(text, openToken, open + 1, excluded);
      continue;
    }
    depth--;
    if (depth === 0) return { start, end: close + 1 };
    close = indexOutside(text, closeToken, close + 1, excluded);
  }
  return null;
}

function indexOutside(
  text: string,
  search: string,
  position: number,
  excluded: readonly TextRange[],
): number {
  let index = text.indexOf(search, position);
  while (index >= 0) {
    const range = findRangeAround(index, excluded);
    if (!range) return index;
    index = text.indexOf(search, range.end);
  }
  return -1;
}

function findRangeAround(position: number, sorted: readonly TextRange[]): TextRange | null {
  let low = 0;
  let high = sorted.length - 1;
  while (low <= high) {
    const middle = (low + high) >> 1;
    const range = sorted[middle]!;
    if (position < range.start) high = middle - 1;
    else if (position >= range.end) low = middle + 1;
    else return range;
  }
  return null;
}

function mergeRanges(ranges: readonly TextRange[]): TextRange[] {
  const merged: TextRange[] = [];
  for (const { start, end } of ranges.toSorted((a, b) => a.start - b.start)) {
    const last = merged.at(-1);
    if (last && start < last.end) last.end = Math.max(last.end, end);
    else merged.push({ start, end });
  }
  return merged;
}
