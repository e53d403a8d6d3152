import { smartUnquote, tokenizeQuoteAware } from '../quote-aware-tokenizer.ts';
import { normalizeBlockerInput } from './rule-grammar.ts';

const SEPARATORS = [',', '，'];

/** Adds an entry to a list as people write it, so that it is read back as itself. */
export function addToRuleList(list: string, entry: string): string {
  const entries = splitRuleList(list);
  if (entries.some((other) => smartUnquote(other) === smartUnquote(entry))) return list;
  const atEnd = [...entries, entry].join(', ');
  // An apostrophe that somebody typed by hand may open a quote that swallows all behind it.
  return splitRuleList(atEnd).length > entries.length ? atEnd : [entry, ...entries].join(', ');
}

function splitRuleList(list: string): string[] {
  return tokenizeQuoteAware(list, SEPARATORS)
    .map(({ value }) => value)
    .filter((entry) => entry !== '');
}

/** Encloses a text, such as "Spider-Man", that would be cut at its marks. */
export function quoteEntry(text: string): string {
  const quotes = ["'", '"'].map((quote) => `${quote}${text}${quote}`);
  const readsBack = (quoted: string): boolean => {
    const [token, ...others] = tokenizeQuoteAware(normalizeBlockerInput(quoted));
    const isWhole = others.length === 0 && token !== undefined;
    return isWhole && smartUnquote(token.value) === normalizeBlockerInput(text);
  };
  return quotes.find(readsBack) ?? quotes[0]!;
}
