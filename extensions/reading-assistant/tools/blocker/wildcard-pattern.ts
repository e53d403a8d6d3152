import { normalizeBlockerInput } from './rule-grammar.ts';

export type TextMatcher = (text: string) => boolean;

/** What texts are compared by: letter case and the kind of quotes and dashes don't matter. */
export function normalizeText(text: string): string {
  return normalizeBlockerInput(text).trim().toLowerCase();
}

/**
 * Prepares a pattern, in which "*" stands for anything, for normalised texts. The pieces between the
 * stars are looked for one after the other: as a regular expression, six stars can take minutes.
 */
export function createMatcher(pattern: string): TextMatcher {
  const [start = '', ...pieces] = normalizeText(pattern).split('*');
  const end = pieces.pop();
  if (end === undefined) return (text) => text !== '' && text === start;
  return (text) => {
    if (text === '' || text.length < start.length + end.length) return false;
    if (!text.startsWith(start) || !text.endsWith(end)) return false;
    let from = start.length;
    for (const piece of pieces) {
      const found = text.indexOf(piece, from);
      if (found < 0) return false;
      from = found + piece.length;
    }
    return from <= text.length - end.length;
  };
}

/** Every text that matches the pattern holds it. */
export function getLongestPiece(pattern: string): string {
  const pieces = normalizeText(pattern).split('*');
  return pieces.reduce((longest, piece) => (piece.length > longest.length ? piece : longest));
}

export function matchBlockerPattern(text: string, pattern: string): boolean {
  return pattern !== '' && createMatcher(pattern)(normalizeText(text));
}
