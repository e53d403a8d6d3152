/*
 * Turns one parsed glossary term into the rule that is later matched against page text. A term
 * becomes one of three things: the user's own expression, a literal pattern compiled on first use,
 * or a list of accepted forms for each word. The last two keep a forbidden term in its own wording
 * instead of a translation.
 */
import { escapePattern } from '../../core/escape-pattern.ts';
import { WORD_SEPARATORS } from '../word-separators.ts';
import type { GlossaryRule, GlossaryTerm } from './glossary-rules.ts';
import { isQuoted, smartSplit } from './term-lists.ts';
import { generateWordForms } from './word-forms.ts';

/** Throws when the pattern of a "regex" term does not compile. */
export function createRule(term: GlossaryTerm): GlossaryRule {
  const { type, text, translation, isSensitive, isUnordered, glossaryIndex, source } = term;
  const base = { glossaryIndex, source, originalTerm: text, sortLength: text.length, isSensitive };
  if (type === 'regex') {
    // Compiled at once, unlike literal terms, so a faulty pattern fails here. `originalTerm` comes
    // after the spread to replace the plain text set in `base`.
    return {
      ...base,
      type,
      matchStrategy: 'regex',
      regex: new RegExp(text, 'g'),
      replacement: translation,
      originalTerm: `${text}:${translation}`,
    };
  }
  if (term.matchStrategy === 'regex') {
    let regex: RegExp | undefined;
    return {
      ...base,
      type,
      matchStrategy: 'regex',
      // A page holds few of the terms of a large glossary.
      get regex() {
        // Later reads give the same global expression, so its `lastIndex` carries over from one
        // use to the next.
        return (regex ??= new RegExp(getLiteralPattern(text), isSensitive ? 'g' : 'gi'));
      },
      replacement: type === 'forbidden' ? text : translation,
    };
  }
  const parts = smartSplit(text, WORD_SEPARATORS).map((word) => getForms(word, term));
  return {
    ...base,
    type,
    matchStrategy: 'dom',
    parts,
    replacement: type === 'forbidden' ? parts.map(([form]) => form).join(' ') : translation,
    isGeneral: !isSensitive,
    isUnordered,
  };
}

function getLiteralPattern(text: string): string {
  // A boundary is set only beside an ASCII letter or digit. `C++` gets one before the `C` but none
  // after the last `+`, where `\b` would demand a word character to follow; `北京` gets none.
  const start = /^[a-z\d]/i.test(text) ? '\\b' : '';
  const end = /[a-z\d]$/i.test(text) ? '\\b' : '';
  return start + escapePattern(text) + end;
}

/** A word in quotes is meant as it is written. */
function getForms(word: string, { type, isSensitive }: GlossaryTerm): string[] {
  // The quotes are stripped and the word gets this single form.
  if (isQuoted(word)) return [word.slice(1, -1).trim()];
  const options = { preserveCase: type === 'forbidden', forceLowerCase: !isSensitive };
  return [...generateWordForms(word, options)];
}
