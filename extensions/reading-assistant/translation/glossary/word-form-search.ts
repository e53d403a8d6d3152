import { WORD_SEPARATORS } from '../word-separators.ts';
import type { WordFormRule } from './glossary-rules.ts';
import { convertInPlace, WORD_CHARACTER } from './rule-index.ts';
import { INLINE_MARK } from './unit-text.ts';

/** A term that was found in a text. */
export interface FoundTerm {
  rule: WordFormRule;
  start: number;
  end: number;
}

/** What may stand between two words of one term. */
const SEPARATOR = new RegExp(`${INLINE_MARK}|${WORD_SEPARATORS.source}`);

/**
 * Finds every term. Where two overlap, the earlier rule has the place; the characters that
 * `isTaken` marks belong to nobody.
 */
export function findWordForms(
  text: string,
  rules: WordFormRule[],
  isTaken = new Uint8Array(text.length),
): FoundTerm[] {
  const lowerCaseText = toLowerCaseInPlace(text);
  const found: FoundTerm[] = [];
  for (const rule of rules) {
    const searched = rule.isGeneral ? lowerCaseText : text;
    const accept = (start: number, end: number): void => {
      if (!standsAlone(text, start, end) || isTaken.subarray(start, end).includes(1)) return;
      isTaken.fill(1, start, end);
      found.push({ rule, start, end });
    };
    if (rule.isUnordered) findInAnyOrder(searched, getForms(rule), isTaken, accept);
    else findInOrder(searched, getForms(rule), accept);
  }
  return found;
}

type Accept = (start: number, end: number) => void;

function findInOrder(text: string, [firstWord = [], ...others]: string[][], accept: Accept): void {
  for (const form of firstWord) {
    for (const start of findAll(text, form, 1)) {
      const end = matchWords(text, start + form.length, others);
      if (end !== null) accept(start, end);
    }
  }
}

/** The place where the words end if they all follow, each after a separator. */
function matchWords(text: string, position: number, words: string[][]): number | null {
  let end = position;
  for (const forms of words) {
    const start = skipSeparators(text, end);
    const form = start > end ? forms.find((candidate) => text.startsWith(candidate, start)) : null;
    if (!form) return null;
    end = start + form.length;
  }
  return end;
}

interface Occurrence {
  word: number;
  start: number;
  end: number;
}

function findInAnyOrder(
  text: string,
  words: string[][],
  isTaken: Uint8Array,
  accept: Accept,
): void {
  // Hardly any term of a glossary occurs in a given text, so that is what has to be quick.
  if (!words.every((forms) => forms.some((form) => text.includes(form)))) return;
  const occurrences: Occurrence[] = [];
  for (const [word, forms] of words.entries()) {
    for (const form of forms) {
      for (const start of findAll(text, form, form.length)) {
        occurrences.push({ word, start, end: start + form.length });
      }
    }
  }
  occurrences.sort((a, b) => a.start - b.start || b.end - a.end);
  for (const [index, first] of occurrences.entries()) {
    if (isTaken[first.start]) continue;
    const end = followChain(text, occurrences, index, words.length);
    if (end !== null) accept(first.start, end);
  }
}

/** The place where a run of neighbouring occurrences ends that holds every word once. */
function followChain(
  text: string,
  occurrences: Occurrence[],
  first: number,
  wordCount: number,
): number | null {
  const seen = new Set<number>();
  let end = occurrences[first]!.start;
  for (let index = first; index < occurrences.length && seen.size < wordCount; index++) {
    const { word, start, end: occurrenceEnd } = occurrences[index]!;
    if (seen.has(word) || start < end) continue;
    if (skipSeparators(text, end) < start) break;
    seen.add(word);
    end = occurrenceEnd;
  }
  return seen.size === wordCount ? end : null;
}

function skipSeparators(text: string, position: number): number {
  let end = position;
  while (end < text.length && SEPARATOR.test(text.charAt(end))) end++;
  return end;
}

function standsAlone(text: string, start: number, end: number): boolean {
  return !WORD_CHARACTER.test(text.charAt(start - 1)) && !WORD_CHARACTER.test(text.charAt(end));
}

function findAll(text: string, form: string, step: number): number[] {
  const starts: number[] = [];
  for (let start = text.indexOf(form); start >= 0; start = text.indexOf(form, start + step)) {
    starts.push(start);
  }
  return starts;
}

const formsOfRules = new WeakMap<WordFormRule, string[][]>();

/** The forms of each word, the longest first. Rules live long and meet every unit of a page. */
function getForms(rule: WordFormRule): string[][] {
  const known = formsOfRules.get(rule);
  if (known) return known;
  const forms = rule.parts.map((part) =>
    part
      .filter((form) => form !== '')
      .map((form) => (rule.isGeneral ? toLowerCaseInPlace(form) : form))
      .toSorted((a, b) => b.length - a.length),
  );
  formsOfRules.set(rule, forms);
  return forms;
}

function toLowerCaseInPlace(text: string): string {
  return convertInPlace(text, (part) => part.toLowerCase());
}
