import type { TextMatch } from '../../../shared/text-search.ts';

const separatorsQuotesAndParentheses = /[\s,/"'()\\]/g;

/** No real page comes near it, and every level costs its reader another look at all that it holds. */
const MAX_NESTING = 50;

/**
 * The words, strings and functions of a value, each function with all that its parentheses hold. A value
 * that is nested without end has none.
 */
export function getValueTokens(value: string): TextMatch[] {
  const tokens: TextMatch[] = [];
  let start = 0;
  let depth = 0;
  let quote = '';

  function endToken(end: number): void {
    if (end > start) tokens.push({ text: value.slice(start, end), offset: start });
  }

  separatorsQuotesAndParentheses.lastIndex = 0;
  while (separatorsQuotesAndParentheses.test(value)) {
    const end = separatorsQuotesAndParentheses.lastIndex;
    const char = value[end - 1]!;
    if (char === '\\') {
      separatorsQuotesAndParentheses.lastIndex++;
    } else if (quote) {
      if (char === quote) quote = '';
    } else if (char === '"' || char === "'") {
      quote = char;
    } else if (char === '(') {
      depth++;
      if (depth > MAX_NESTING) return [];
    } else if (char === ')') {
      if (depth > 0) depth--;
      if (depth > 0) continue;
      // The next one can follow without a space.
      endToken(end);
      start = end;
    } else if (depth === 0) {
      endToken(end - 1);
      start = end;
    }
  }
  endToken(value.length);
  return tokens;
}
