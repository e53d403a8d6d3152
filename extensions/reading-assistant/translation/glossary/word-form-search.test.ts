/*
 * Runs `findWordForms` on short texts and compares the pieces of text it finds, which shows wrong
 * offsets as wrong words. The rules are built by hand, so the word forms are exactly those listed
 * here.
 */
import { expect, test } from 'vitest';
import type { WordFormRule } from './glossary-rules.ts';
import { findWordForms } from './word-form-search.ts';

function makeRule(parts: string[][], options: Partial<WordFormRule> = {}): WordFormRule {
  return {
    type: 'term',
    matchStrategy: 'dom',
    parts,
    replacement: '',
    glossaryIndex: 0,
    isGeneral: false,
    source: '',
    originalTerm: '',
    isUnordered: false,
    sortLength: 0,
    isSensitive: true,
    ...options,
  };
}

/**
 * Results come rule by rule, not in the order of the text.
 */
const find = (text: string, ...rules: WordFormRule[]) =>
  findWordForms(text, rules).map(({ start, end }) => text.slice(start, end));

const cat = makeRule([['cat', 'cats']]);
const harryPotter = makeRule([['Harry'], ['Potter', 'Potters']]);
const inAnyOrder = makeRule(harryPotter.parts, { isUnordered: true });

// "İ" grows when lower-cased, so "İİ CATS" fails if offsets shift. In "Harry Harry Potter" the
// chain from the first "Harry" breaks, and the second one starts the match. The empty form must be
// dropped before the search, which would otherwise never end.
test.each([
  { text: 'cats and a cat, concatenated', rule: cat, found: ['cats', 'cat'] },
  { text: 'Cat', rule: cat, found: [] },
  { text: 'İİ CATS', rule: makeRule(cat.parts, { isGeneral: true }), found: ['CATS'] },
  { text: 'Harry  Potters', rule: harryPotter, found: ['Harry  Potters'] },
  { text: 'HarryPotter, Potter Harry', rule: harryPotter, found: [] },
  { text: 'Potter—Harry', rule: inAnyOrder, found: ['Potter—Harry'] },
  { text: 'Harry \u0001Potter', rule: inAnyOrder, found: ['Harry \u0001Potter'] },
  { text: 'Harry \u0002Potter', rule: inAnyOrder, found: [] },
  { text: 'Harry and Potter', rule: inAnyOrder, found: [] },
  { text: 'Harry Harry Potter', rule: inAnyOrder, found: ['Harry Potter'] },
  { text: 'xHarry Potter', rule: inAnyOrder, found: [] },
  { text: 'anything', rule: makeRule([['']]), found: [] },
])('finds $found in "$text"', ({ text, rule, found }) => {
  expect(find(text, rule)).toEqual(found);
});

test('the earlier rule has the place', () => {
  const potter = makeRule([['Potter']]);
  expect(find('Harry Potter, Potter', harryPotter, potter)).toEqual(['Harry Potter', 'Potter']);
  // With "Potter" first, its place is taken, so the full name no longer fits.
  expect(find('Harry Potter, Potter', potter, harryPotter)).toEqual(['Potter', 'Potter']);
});
