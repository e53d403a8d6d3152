/** Cuts lists that people type, where quotes keep together what belongs together. */

export interface QuoteToken {
  /** Trimmed; quotes and backslashes stay as typed. */
  value: string;
  /** The separator before it; none at the start of the text. */
  op: string | null;
}

export const closingQuotes: Record<string, string> = { '"': '"', "'": "'", '“': '”', '‘': '’' };
/** They end a quote, so that a quoted term may stand before its meaning. */
export const keyValueSeparators = [':', '：', '=', '＝'];

export function tokenizeQuoteAware(text: string, separators = [',', '+', '-']): QuoteToken[] {
  const tokens: QuoteToken[] = [];
  const endsOfQuote = [...separators, ...keyValueSeparators];
  let op: string | null = null;
  let value = '';
  let closingQuote: string | undefined;

  const endToken = () => {
    value = value.trim();
    if (value !== '' || op !== null) tokens.push({ value, op });
    value = '';
  };

  for (let i = 0; i < text.length; i++) {
    const character = text[i]!;
    if (character === '\\' && i + 1 < text.length) {
      value += character + text[++i]!;
    } else if (closingQuote) {
      value += character;
      if (character === closingQuote && endsQuote(text, i + 1, endsOfQuote)) {
        closingQuote = undefined;
      }
    } else if (separators.includes(character)) {
      endToken();
      op = character;
    } else {
      closingQuote = closingQuotes[character];
      value += character;
    }
  }
  endToken();
  return tokens;
}

/** Any other character behind it makes the mark an apostrophe, or a quote within the quote. */
export function endsQuote(text: string, index: number, endsOfQuote: string[]): boolean {
  while (index < text.length && text[index]!.trim() === '') index++;
  return index === text.length || endsOfQuote.includes(text[index]!);
}

/** Trims a text and takes one pair of quotes off that encloses it. */
export function smartUnquote(text: string): string {
  const trimmed = text.trim();
  const isQuoted = trimmed.length >= 2 && closingQuotes[trimmed[0]!] === trimmed.at(-1);
  return isQuoted ? trimmed.slice(1, -1) : trimmed;
}
