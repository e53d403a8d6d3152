/*
 * Checks how rules are grouped into plan steps, and which word rules are picked out as candidates
 * for a text. Rules are made with the real `createRule`, so the tests cover it together with
 * `prepareRules`.
 */
import { expect, test } from 'vitest';
import { createRule } from './create-rule.ts';
import { prepareRules } from './execution-plan.ts';
import type { GlossaryTerm } from './glossary-rules.ts';

const makeRule = (text: string, term: Partial<GlossaryTerm> = {}) =>
  createRule({
    type: 'term',
    matchStrategy: 'regex',
    text,
    translation: '',
    isSensitive: true,
    isUnordered: false,
    glossaryIndex: 0,
    source: '',
    ...term,
  });

/**
 * Unordered by default, so a rule is looked up by any of its words and not just the first.
 */
const words = (text: string, term: Partial<GlossaryTerm> = {}) =>
  makeRule(text, { matchStrategy: 'dom', isUnordered: true, ...term });

test('joins literal terms of the same kind that stand together', () => {
  const general = { isSensitive: false };
  const { domRules, executionPlan } = prepareRules([
    makeRule('a'),
    words('x'),
    makeRule('b'),
    makeRule('r', { type: 'regex' }),
    makeRule('c', general),
    makeRule('d'),
  ]);
  const plan = executionPlan.map((item) => (item.type === 'single' ? [item.rule] : item.rules));
  const getTerms = (rules: { originalTerm: string }[]) => rules.map((rule) => rule.originalTerm);
  // `x` is filtered out before grouping, so `a` and `b` meet. `r` shows as `r:` because an
  // expression's `originalTerm` has its translation, here empty, after a colon. `c` and `d` differ
  // in case sensitivity.
  expect(plan.map(getTerms)).toEqual([['a', 'b'], ['r:'], ['c'], ['d']]);
  expect(getTerms(domRules)).toEqual(['x']);
});

// A candidate need not be a full match. The Greek and `İ` cases cover letters whose lower case is
// special: sigma has two small forms, and `İ` grows to two code units.
test.each([
  { text: 'the Harry Potters', found: ['Harry Potter'] },
  { text: 'PotterHarry', found: ['Harry Potter'] },
  { text: 'xHarry xPotter', found: [] },
  { text: 'ΣΊΣΥΦΟς', found: ['σίσυφος'] },
  { text: 'İ CATS', found: ['cat'] },
  { text: '北京人', found: ['北京'] },
  { text: 'Haruki', found: [] },
])('finds $found for "$text"', ({ text, found }) => {
  const general = { isSensitive: false };
  const rules = [
    words('Harry Potter'),
    words('σίσυφος', general),
    words('cat', general),
    words('北京'),
  ];
  const { findWordFormRules } = prepareRules(rules);
  expect(findWordFormRules(text).map(({ originalTerm }) => originalTerm)).toEqual(found);
});
