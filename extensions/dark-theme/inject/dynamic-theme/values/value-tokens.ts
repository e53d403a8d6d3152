import type { TextMatch } from '../../../shared/text-search.ts';

const specialCharacters = /[\s,/"'()\\]/;

/** The words, strings and functions of a value, each function with all that its parentheses hold. */
export function getValueTokens(value: string): TextMatch[] {
  if (!specialCharacters.test(value)) return value ? [{ text: value, offset: 0 }] : [];
  const tokens: TextMatch[] = [];
  let start = 0;
  let depth = 0;
  let quote = '';

  function endToken(end: number): void {
    if (end > start) tokens.push({ text: value.slice(start, end), offset: start });
  }

  for (let i = 0; i < value.length; i++) {
    const char = value[i]!;
    switch (char) {
      case '\\':
        i++;
        break;
      case '"':
      case "'":
        if (!quote) quote = char;
        else if (char === quote) quote = '';
        break;
      case '(':
        if (!quote) depth++;
        break;
      case ')':
        if (quote) break;
        if (depth > 0) depth--;
        if (depth > 0) break;
        // The next one can follow without a space.
        endToken(i + 1);
        start = i + 1;
        break;
      case ' ':
      case '\n':
      case '\t':
      case '\r':
      case '\f':
      case ',':
      case '/':
        if (quote || depth > 0) break;
        endToken(i);
        start = i + 1;
        break;
      default:
    }
  }
  endToken(value.length);
  return tokens;
}
