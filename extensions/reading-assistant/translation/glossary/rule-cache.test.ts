/*
 * Checks when glossary rules are compiled again and how the state version moves with it. Each test
 * changes the stubbed store directly, as a user or another page would, and then looks at the terms
 * it gets and the version left behind. The counts build on the setup: the store starts at 5 and
 * invalidating makes it 6, so the first compilation gives 7.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { Logger } from '../../core/logger.ts';
import { stubValueStore } from '../../core/stub-value-store.ts';
import {
  getPreparedGlossaryRules,
  invalidateGlossaryCache,
  settleGlossaryVersion,
} from './rule-cache.ts';

let store: Record<string, unknown>;

beforeEach(() => {
  Logger.config.level = 'OFF';
  vi.stubGlobal('GM_notification', vi.fn());
  store = stubValueStore({ ao3_glossary_state_version: 5 });
  setGlossary('cat: 猫');
  // The module keeps its prepared rules between tests, so they are dropped here. It has to follow
  // the stub, since it writes to the store.
  invalidateGlossaryCache();
});

/**
 * Doesn't invalidate anything, so a test can change the glossary unnoticed and see whether old
 * rules are still in use.
 */
function setGlossary(sensitive: string): void {
  store.ao3_custom_glossaries = [{ sensitive }];
}

const getTerms = async () =>
  (await getPreparedGlossaryRules()).domRules.map(({ originalTerm }) => originalTerm);

test('compiles once after a change', async () => {
  const rules = await getPreparedGlossaryRules();
  expect(store.ao3_glossary_state_version).toBe(7);
  expect(store.ao3_glossary_rules_cache).toMatchObject({ version: 7, engineVersion: 3 });
  setGlossary('dog: 狗');
  expect(await getPreparedGlossaryRules()).toBe(rules);
  invalidateGlossaryCache();
  expect(await getTerms()).toEqual(['dog']);
});

test('settles the version of changed glossaries, and once only', async () => {
  await settleGlossaryVersion();
  expect(store.ao3_glossary_state_version).toBe(7);
  invalidateGlossaryCache();
  await settleGlossaryVersion();
  await settleGlossaryVersion();
  await getPreparedGlossaryRules();
  // Invalidating gives 8 and the first settling compiles and gives 9. The second settling and the
  // request for rules find that version and leave it.
  expect(store.ao3_glossary_state_version).toBe(9);
});

test('follows what another page has compiled', async () => {
  await getTerms();
  const otherPage = structuredClone(store);
  setGlossary('dog: 狗');
  invalidateGlossaryCache();
  await getTerms();
  // The store goes back to version 7 while this page holds the dog rules of version 9. As the
  // glossary then says bird, "cat" can only come from the stored rules.
  Object.assign(store, otherPage);
  setGlossary('bird: 鸟');
  expect(await getTerms()).toEqual(['cat']);
  expect(store.ao3_glossary_state_version).toBe(7);
});

// Readable rules of version 6 are compiled again under the present version 8. Those of another
// engine or form count as no cache at all, so the version advances to 9.
test.each([
  { what: 'that are older than the version', change: { version: 6 }, version: 8 },
  { what: 'of another engine', change: { engineVersion: 2 }, version: 9 },
  { what: 'in another form', change: { rules: [] }, version: 9 },
])('compiles again instead of using rules $what', async ({ change, version }) => {
  await getTerms();
  // As if another page had made the change.
  store.ao3_glossary_state_version = 8;
  Object.assign(store.ao3_glossary_rules_cache as object, { version: 8 }, change);
  setGlossary('dog: 狗');
  expect(await getTerms()).toEqual(['dog']);
  expect(store.ao3_glossary_state_version).toBe(version);
  expect(store.ao3_glossary_rules_cache).toMatchObject({ version, engineVersion: 3 });
});
