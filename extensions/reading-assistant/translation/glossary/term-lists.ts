/** Cuts terms and their translations into words, and lists of them into entries. */
import { closingQuotes, endsQuote, keyValueSeparators } from '../../core/quote-aware-tokenizer.ts';

const QUOTE = /["'“”‘’]/;
const QUOTED = /^["'“‘].*["'”’]$/s;

export const TRANSLATION_SEPARATOR = /[\s·・]+/;

export interface GlossaryPair {
  key: string;
  value: string;
  /** "=" pairs the words of both sides. */
  separator: ':' | '=';
}

/** Cuts an entry at its first separator outside quotes. */
export function parseGlossaryKeyValuePair(entry: string): GlossaryPair | null {
  let closingQuote: string | undefined;
  for (let i = 0; i < entry.length; i++) {
    const character = entry[i]!;
    if (closingQuote) {
      if (character === closingQuote && endsQuote(entry, i + 1, keyValueSeparators)) {
        closingQuote = undefined;
      }
    } else if (keyValueSeparators.includes(character)) {
      const separator = /[:：]/.test(character) ? ':' : '=';
      return { key: entry.slice(0, i).trim(), value: entry.slice(i + 1).trim(), separator };
    } else {
      closingQuote = closingQuotes[character];
    }
  }
  return null;
}

/** Cuts a text into words; quotes keep together what belongs together, and stay. */
export function smartSplit(text: string, separator: RegExp): string[] {
  if (!QUOTE.test(text)) return text.split(separator);
  const words: string[] = [];
  let word = '';
  let openingQuote: string | undefined;
  for (const character of text) {
    if (!openingQuote && separator.test(character)) {
      words.push(word);
      word = '';
      continue;
    }
    word += character;
    if (!openingQuote) openingQuote = QUOTE.test(character) ? character : undefined;
    else if (character === openingQuote || character === closingQuotes[openingQuote]) {
      openingQuote = undefined;
    }
  }
  return [...words, word].map((untrimmed) => untrimmed.trim()).filter((part) => part !== '');
}

/** Whether quotes enclose the text, be they partners or not. */
export function isQuoted(text: string): boolean {
  return QUOTED.test(text);
}

/** Where quotes mark words of the term, those around its translation are marks too. */
export function sanitizeTranslation(translation: string, term: string): string {
  return QUOTE.test(term) && isQuoted(translation) ? translation.slice(1, -1).trim() : translation;
}
