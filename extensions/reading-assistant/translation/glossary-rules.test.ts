/*
 * Checks how stored glossary rules become a plan of expressions, and when that plan is built anew.
 * The tests put a state version and a rules cache into a stubbed value store, then read them back
 * through `getPreparedGlossaryRules`. The module under test keeps its last result between tests,
 * so they depend on a version number that rises with each stored set.
 */
import { beforeEach, expect, test } from 'vitest';
import { Logger } from '../core/logger.ts';
import { stubValueStore } from '../core/stub-value-store.ts';
import { getPreparedGlossaryRules } from './glossary-rules.ts';

let version = 0;

beforeEach(() => {
  Logger.config.level = 'OFF';
});

function storeRules(rules: object[], change: object = {}) {
  // With a number used before, the module would return the rules it prepared for an earlier test.
  version++;
  return stubValueStore({
    ao3_glossary_state_version: version,
    ao3_glossary_rules_cache: { version, engineVersion: 3, rules, ...change },
  });
}

const literal = (source: string, flags = 'g') => ({
  type: 'term',
  matchStrategy: 'regex',
  regex: { source, flags },
});

test('joins literal terms that stand together', async () => {
  const words = { type: 'term', matchStrategy: 'dom', parts: [['x']] };
  const own = { ...literal('(r)'), type: 'regex' };
  // The word rule between `a` and `b` does not part them, as it goes to another list. The lone `(`
  // does not compile and is dropped, while the other rules stay.
  storeRules([
    literal('a'),
    words,
    literal('b'),
    own,
    literal('('),
    literal('c', 'gi'),
    literal('d'),
  ]);
  const { domRules, executionPlan } = await getPreparedGlossaryRules();
  expect(domRules).toEqual([words]);
  const plan = executionPlan.map((item) => (item.type === 'single' ? item.rule.regex : item.regex));
  // `(r)` stays single because its own group would shift the numbering; `c` and `d` stay apart
  // because their flags differ.
  expect(plan).toEqual([/(a)|(b)/g, /(r)/g, /(c)/gi, /(d)/g]);
});

test('prepares rules again only after a change', async () => {
  const store = storeRules([literal('a')]);
  const rules = await getPreparedGlossaryRules();
  expect(await getPreparedGlossaryRules()).toBe(rules);
  // Only the state moves on; the stored cache still carries the old version, so its rules no
  // longer count.
  store.ao3_glossary_state_version = ++version;
  expect(await getPreparedGlossaryRules()).toEqual({ domRules: [], executionPlan: [] });
});

test.each([
  { what: 'rules of another engine', change: { engineVersion: 2 } },
  { what: 'a cache without rules', change: { rules: undefined } },
])('leaves $what alone', async ({ change }) => {
  storeRules([literal('a')], change);
  expect((await getPreparedGlossaryRules()).executionPlan).toEqual([]);
});
