/*
 * Runs the migrations on a stubbed value store and compares what is left in it. Most tests fill
 * the store through migrate, which runs the full migration at once; those about backups then put
 * values into the same store object and call migrateRestoredValues. That object is live: later
 * changes to it are what the next run reads, and what that run writes shows up in it.
 */
import { beforeAll, expect, test, vi } from 'vitest';
import { Logger } from './logger.ts';
import { migrateRestoredValues, rescueGoogleKeys, runDataMigration } from './storage-migrations.ts';
import { stubValueStore } from './stub-value-store.ts';

beforeAll(() => {
  // Takes listeners and events but has no elements. The imports have been evaluated before this,
  // so it serves only what runs within the tests.
  vi.stubGlobal('document', new EventTarget());
  vi.spyOn(console, 'log').mockImplementation(() => {});
});

/**
 * Stands for the current defaults. Several expectations below find these values where an old
 * default was replaced or a parameter was absent.
 */
const baseParams = {
  system_prompt: 'base {systemDirectives}',
  validation_thresholds: '6, 0.5, 6, 3',
  reasoning_effort: 'default',
};

function migrate(values: Record<string, unknown>) {
  const store = stubValueStore(values);
  runDataMigration(baseParams);
  return store;
}

// The key text stays as typed while the list made from it is split at both kinds of comma and
// loses the blank entry. For groq, the newer text wins over the old single key.
test('brings glossaries, rules and keys of the first version up to date', () => {
  const store = migrate({
    ao3_post_replace_string: 'a:b',
    ao3_local_glossary: { Sam: '山姆', Dean: '迪恩' },
    ao3_local_forbidden_terms: ['x', 'y'],
    deepseek_api_key: 'k1，k2, ,k3',
    groq_api_key: 'old',
    groq_ai_keys_string: 'new',
    google_ai_keys_array: ['g1', 'g2'],
    google_ai_model: 'gemini-2.5-flash',
    enable_debug_mode: false,
  });
  expect(store).toMatchObject({
    ao3_migration_version: 5,
    ao3_post_replace_rules: [{ name: '默认', content: 'a:b', enabled: true }],
    ao3_custom_glossaries: [
      { name: '默认', sensitive: 'Sam:山姆, Dean:迪恩', insensitive: '', forbidden: 'x, y' },
    ],
    deepseek_ai_keys_string: 'k1，k2, ,k3',
    deepseek_ai_keys_array: ['k1', 'k2', 'k3'],
    groq_ai_keys_string: 'new',
    google_ai_keys_string: 'g1, g2',
    google_ai_model: 'gemini-flash-latest',
    ao3_log_level: 'OFF',
  });
  // toMatchObject lets further keys pass, so the removal of old ones needs checks of its own.
  expect(store).not.toHaveProperty('ao3_local_glossary');
  expect(store).not.toHaveProperty('deepseek_api_key');
});

test('rewrites the prompts of every version, and a second run changes nothing', () => {
  const store = migrate({
    custom_ai_temperature: 0.7,
    ao3_translation_profiles: [
      {
        id: 'profile_default',
        params: {
          system_prompt: `Keep ph_123456 (six digits) and RELATIONSHIP_TAG, paragraph_1.
            ### Example Input: 1. This is the <em>first</em> sentence. 2. ---
            3. Her name is ph_123456. 4. This is the fourth sentence.
            ### CRITICAL OUTPUT INSTRUCTIONS: as a list`,
          user_prompt:
            'Translate the following numbered list to {toLangName} (output translation only):',
          validation_thresholds: '10, 0.8, 10, 5',
        },
      },
      { id: 'profile_own' },
    ],
    ao3_formatting_profiles: [{ id: 'fmt_1', params: { indent: 'false', margins: '5' } }],
  });
  // Numbering from 1 becomes [#0] and up, and the six-digit placeholder loses a digit along with
  // its prefix. The fourth sentence and the output instructions give way to {systemDirectives},
  // while RELATIONSHIP_TAG and paragraph_1 stay.
  const lines = [
    'Keep ytr_12345 (five digits) and RELATIONSHIP_TAG, paragraph_1.',
    '            ### Example Input:',
    '\t\t[#0] This is the <em>first</em> sentence.',
    '\t\t[#1] ---',
    '\t\t[#2] Her name is ytr_12345.',
    '',
    '{systemDirectives}',
  ];
  // The order counts: the added profile comes right behind the default one, before the reader's
  // own, which stays without params. The loose temperature of 0.7 has moved into the default
  // profile.
  expect(store.ao3_translation_profiles).toEqual([
    {
      id: 'profile_default',
      params: {
        system_prompt: lines.join('\n'),
        user_prompt: 'Translate the following JSON array to {toLangName} (output JSON only):',
        temperature: 0.7,
        validation_thresholds: '6, 0.5, 6, 3',
        reasoning_effort: 'default',
      },
    },
    expect.objectContaining({
      id: 'profile_traditional_init',
      services: ['google_translate', 'bing_translator'],
      params: expect.objectContaining({
        system_prompt: baseParams.system_prompt,
        chunk_size: 3000,
      }),
    }),
    { id: 'profile_own' },
  ]);
  expect(store.ao3_formatting_profiles).toMatchObject([
    { params: { indent: 'force_zero', margins: '5', indentElements: { length: 5 } } },
  ]);

  // A clone, because the next run writes into the same store object.
  const before = structuredClone(store);
  migrateRestoredValues(baseParams, true, []);
  // Giving the log history the same value on both sides takes it out of the comparison.
  expect({ ...store, ao3_log_history: 0 }).toEqual({ ...before, ao3_log_history: 0 });
});

test('a backup of the current layout keeps its own values', () => {
  const store = migrate({});
  const params = {
    system_prompt: ' My P_1 and ph_2, six digits. ### CRITICAL OUTPUT INSTRUCTIONS: none',
    validation_thresholds: '10, 0.8, 10, 5',
  };
  // Put in after the migration has run, as a restored backup would be. The model and the
  // thresholds look like those that the tests above see replaced.
  Object.assign(store, {
    from_lang: 'auto',
    google_ai_model: 'gemini-2.5-flash-lite',
    ao3_translation_profiles: [{ id: 'profile_default', params }],
  });
  migrateRestoredValues(baseParams, true, []);
  // The empty object stands for the added second profile, since toMatchObject wants arrays of
  // equal length.
  expect(store).toMatchObject({
    from_lang: 'auto',
    google_ai_model: 'gemini-2.5-flash-lite',
    ao3_translation_profiles: [{ params: { ...params, reasoning_effort: 'default' } }, {}],
  });
  // Now the layout counts as an old one, but only the listed key is brought up to date; the prompt
  // and thresholds of the profile, which is not listed, stay.
  migrateRestoredValues(baseParams, false, ['google_ai_model']);
  expect(store).toMatchObject({
    google_ai_model: 'gemini-flash-lite-latest',
    from_lang: 'auto',
    ao3_translation_profiles: [{ params }, {}],
  });
});

// The loose temperature of 0.4 replaces the profile's own 0, whichever layout the backup has, and
// the prompt beside it is kept.
test.each([true, false])('loose parameters of a backup reach the default profile', (isCurrent) => {
  const params = { system_prompt: 'My own', temperature: 0 };
  const store = migrate({});
  store.ao3_translation_profiles = [{ id: 'profile_default', params }];
  store.custom_ai_temperature = 0.4;
  migrateRestoredValues(baseParams, isCurrent, ['custom_ai_temperature']);
  expect(store.ao3_translation_profiles).toMatchObject([
    { params: { ...params, temperature: 0.4 } },
    {},
  ]);
});

// The null profile makes a task fail. The version stays at 1, so the next run takes up the work
// from there and reaches 5 once the list can be read.
test('a failing task stops the ones after it, until it succeeds', () => {
  const store = migrate({ ao3_translation_profiles: [null], ao3_log_auto_clear: 3 });
  expect(store.ao3_migration_version).toBe(1);
  // This value goes although the run was broken off, so its removal does not depend on the tasks
  // that were stopped.
  expect(store).not.toHaveProperty('ao3_log_auto_clear');
  // One more entry follows the notice, so another log line at the end of a run would shift this
  // index.
  expect(Logger.history.at(-2)?.message).toContain('已中断后续迁移');
  store.ao3_translation_profiles = [];
  runDataMigration(baseParams);
  expect(store.ao3_migration_version).toBe(5);
});

// Here the null comes second: the default profile still receives the temperature, and the null
// keeps its place in the list.
test('a malformed profile costs no setting of the first version', () => {
  const profiles = [{ id: 'profile_default' }, null];
  const store = migrate({ custom_ai_temperature: 0.7, ao3_translation_profiles: profiles });
  expect(store.ao3_translation_profiles).toMatchObject([{ params: { temperature: 0.7 } }, null]);
});

// The store starts at version 5, yet the defaults are still removed. toEqual also fails on a key
// too many.
test('only settings that differ from their defaults stay stored', () => {
  const defaults = { to_lang: 'zh-CN', enable_transDesc: false, transEngine: 'google_translate' };
  const changed = { ao3_log_auto_clear: '3', show_fab: false };
  const store = migrate({ ao3_migration_version: 5, ...defaults, ...changed });
  expect(store).toEqual({ ao3_migration_version: 5, ...changed });
});

// The store is filled without migrate, so the text can only come from rescueGoogleKeys itself.
test('the Google keys of an old installation get a text before key texts are normalised', () => {
  const store = stubValueStore({ google_ai_keys_array: ['g1'], google_ai_keys_string: '' });
  rescueGoogleKeys();
  expect(store.google_ai_keys_string).toBe('g1');
});
