/*
 * Runs exports and imports against a stubbed value store and compares what it holds afterwards.
 * Most tests start a profile, restore a file into it in one or both modes, and read the same store
 * object again, which shows the values as they have become. They cover the round trip, damaged
 * files, older layouts, the matching of ids and names, and what an import must leave alone. The
 * stubs of the first hook have to be there before a profile starts.
 */
import { beforeAll, expect, test, vi } from 'vitest';
import { CrossTabSyncManager } from '../../core/cross-tab-sync.ts';
import { Logger, logSettings } from '../../core/logger.ts';
import { runDataMigration } from '../../core/storage-migrations.ts';
import { stubValueStore } from '../../core/stub-value-store.ts';
import { BASE_AI_PARAMS, ProfileManager } from '../../translation/parameter-profiles.ts';
import { getProviderById, getValidEngineName } from '../../translation/services.ts';
import { updateBlockerCache } from '../blocker/compiled-rules.ts';
import { DEFAULT_TEMPLATES, EXPORT_FORMATS } from '../export/default-templates.ts';
import { ExportTemplateStore, restoreDefaultTemplates } from '../export/template-store.ts';
import { normalizeAllApiKeys } from '../normalize-api-keys.ts';
import { findCategories } from './backup-contents.ts';
import { exportAllData } from './backup-file.ts';
import { importAllData, type ImportMode } from './backup-import.ts';
import completeBackup from './complete-backup.json' with { type: 'json' };

/**
 * Agrees to the question about a newer version, so a test cannot stop there.
 */
const restore = (file: unknown, categories: string[], mode: ImportMode) =>
  importAllData(file, categories, mode, async () => true);

/**
 * An export without a choice names all categories in its metadata.
 */
const allCategories = async () => (await exportAllData()).metadata.selectedCategories;

beforeAll(() => {
  // A bare EventTarget stands in for the document: it takes listeners and dispatches events, but
  // has no elements.
  vi.stubGlobal('document', new EventTarget());
  vi.stubGlobal('GM_info', { script: { version: '1.9.0' } });
  vi.spyOn(console, 'log').mockImplementation(() => {});
});

/** A profile as the assistant's first start leaves it. */
function startProfile(values: Record<string, unknown> = {}) {
  // Each call sets up another store, which the steps below and the code under test then use. An
  // earlier one keeps its values, so a test can still compare with it.
  const store = stubValueStore(values);
  ProfileManager.init();
  runDataMigration(BASE_AI_PARAMS);
  restoreDefaultTemplates();
  return store;
}

const params = { indent: 'force_indent', indentElements: ['work_text'], fontSize: '120' };

/**
 * By storage key, as the store takes them. The service custom_1 appears in several values and key
 * names, all of which have to follow when an import gives it another id.
 */
const settings = {
  transEngine: 'custom_1',
  to_lang: 'ja',
  from_lang: 'auto',
  enable_ui_trans: false,
  ao3_translation_mode: 'full_page',
  ao3_log_level: 'ERROR',
  hide_whitelist_prompt: true,
  enable_img_proxy: true,
  img_proxy_mode: 'custom',
  img_proxy_prefix: 'https://proxy.example/',
  deepseek_ai_keys_string: 'key 1, key 2',
  deepseek_ai_keys_array: ['key 1', 'key 2'],
  google_ai_model: 'gemini-2.5-flash',
  google_ai_custom_model_mapping: { 'gemini-2.5-flash': 'Flash' },
  custom_services_list: [
    { id: 'custom_1', name: 'Mine', url: 'https://a.example/', models: ['m'], modelsRaw: 'm' },
  ],
  custom_1_keys_string: 'own key',
  custom_1_keys_array: ['own key'],
  active_model_for_custom_1: 'm',
  service_collapsed_custom_1: true,
  ao3_custom_glossaries: [
    { id: 'g', name: '默认', sensitive: 'Ann:安', insensitive: '', forbidden: 'x', enabled: false },
  ],
  ao3_local_glossary_selected_id: 'g',
  ao3_glossary_metadata: { 'https://raw.example/a.txt': { version: '2', enabled: false } },
  ao3_online_glossary_order: ['https://raw.example/a.txt'],
  ao3_post_replace_rules: [{ id: 'r', name: '默认', content: 'a:b', enabled: true }],
  ao3_blocker_tags_black: "'Major Character Death' + 'Angst', *fluff*",
  ao3_blocker_stats_min_words: '1000',
  ao3_blocker_show_reasons: false,
  ao3_formatting_profiles: [{ id: 'fmt', name: '大字', params }],
  ao3_formatting_selected_id: 'fmt',
  ao3_fab_actions: { unit: { click: 'none' }, full_page: { click: 'toggle_panel' } },
  ao3_fab_position: { x: 5, y: 6 },
  ao3_export_templates: {
    html: [{ id: 't', name: '我的', isProtected: false, css: 'p { color: red }' }],
    epub: [],
    pdf: [],
  },
  ao3_export_selected_templates: { html: 't', epub: 'default_epub', pdf: 'default_pdf' },
  ao3_cache_max_days: 90,
};

test.each<ImportMode>(['merge', 'overwrite'])('%s brings everything back', async (mode) => {
  const original = startProfile({ ...settings, ao3_migration_version: 5 });
  const [first] = original.ao3_translation_profiles as { params: object }[];
  // Departs from the defaults, since a profile that was lost on the way would otherwise look the
  // same as one that was restored.
  first!.params = { ...first!.params, temperature: 0.7 };
  // Through text and back, as with a real file: members that are undefined disappear.
  const file = JSON.parse(JSON.stringify(await exportAllData()));

  // Plays the other phone, which has none of the settings yet.
  const store = startProfile();
  const { success, message } = await restore(file, await allCategories(), mode);
  expect(success, message).toBe(true);
  const id = String(store.transEngine);
  // The profile knew no such service, so the imported one was given a new id, and the chosen
  // engine follows it.
  expect(id).toMatch(/^custom_imp_\d+_\d+$/);
  // The service's new id apart, and with the terms of the online glossary yet to be loaded.
  const text = JSON.stringify(store).replaceAll(id, 'custom_1');
  // The members after the spread replace those of the settings. Profiles and templates are
  // compared with what the first start made of them.
  expect(JSON.parse(text)).toMatchObject({
    ...settings,
    ao3_glossary_metadata: { 'https://raw.example/a.txt': { enabled: false } },
    ao3_translation_profiles: original.ao3_translation_profiles,
    ao3_export_templates: original.ao3_export_templates,
  });
  // A version kept from the file would claim terms that this phone has not loaded.
  expect(text).not.toContain('"version":"2"');

  // Once more, it finds everything there. What is translated with these glossaries stays cached.
  expect(store.ao3_glossary_state_version).toBe(1);
  const again = await restore(file, await allCategories(), 'merge');
  // The service is found again and merged, not added a second time. The glossary is still fetched,
  // as its address is in the file.
  expect(again.message).toBe(
    '合并导入完成：合并 1 个自定义服务，缓存清理策略已导入。\n已触发 1 个在线术语表的后台同步。',
  );
  // The first import brought rules and raised this to 1; the second finds no difference and leaves
  // it.
  expect(store.ao3_glossary_state_version).toBe(1);
});

test.each<ImportMode>(['merge', 'overwrite'])(
  'to %s what is there already costs no cached translation',
  async (mode) => {
    const { ao3_post_replace_rules } = settings;
    // Any number but the one of a fresh start would do: it has to come out of the import as it
    // went in.
    const shaping = { ao3_post_replace_rules, ao3_glossary_state_version: 3 };
    const store = startProfile(shaping);
    await restore(await exportAllData(), await allCategories(), mode);
    expect(store).toMatchObject(shaping);
  },
);

// The last value is an object whose toString is no function, so that turning it into text throws.
// It also has a member named unit, as the actions of the floating button do.
test.each<unknown>([null, 'text', 5, true, {}, [{}], [{ id: 'x' }], { unit: 5, toString: 'y' }])(
  'a file full of %o changes nothing that the next start needs',
  async (value) => {
    const names = Object.keys(settings);
    const { data } = await exportAllData();
    const everywhere = Object.fromEntries(names.map((name) => [name, value]));
    // The wrong value goes in at three depths: under every setting's key among the static ones, in
    // place of whole sections, and in place of each member within a section.
    const files = [
      { data: { ...data, staticKeys: everywhere } },
      { data: Object.fromEntries(Object.keys(data).map((category) => [category, value])) },
      {
        data: Object.fromEntries(
          Object.entries(data).map(([category, section]) => [
            category,
            Object.fromEntries(Object.keys(section as object).map((name) => [name, value])),
          ]),
        ),
      },
    ];
    for (const file of files) {
      for (const mode of ['merge', 'overwrite'] as const) {
        // Each file and mode gets a full profile of its own, six for each value, so that damage
        // from one import cannot hide that of the next.
        const store = startProfile({ ...settings, ao3_migration_version: 5 });
        const { success } = await restore(file, await allCategories(), mode);
        expect(success).toBe(true);
        // From here on come the steps of a next start. None of them may throw on what the import
        // has left.
        normalizeAllApiKeys();
        ProfileManager.init();
        runDataMigration(BASE_AI_PARAMS);
        updateBlockerCache();
        // Had this been lost or changed, the next start would migrate the values again.
        expect(store.ao3_migration_version).toBe(5);
        expect(getValidEngineName()).toEqual(expect.any(String));
        // The default parameters are still in place.
        expect(ProfileManager.getParamsByEngine('openai')).toMatchObject({ chunk_size: 1600 });
        expect(getProviderById('custom_x')).toBeNull();
      }
    }
  },
);

test('reads the layouts of earlier versions', async () => {
  const store = startProfile({ from_lang: 'auto', ao3_migration_version: 5 });
  // It has no metadata, so it counts as version 1.0: no question is asked, and the restored values
  // are migrated. The names of the models are separated by a full-width comma, and the replacement
  // rules lie with the glossaries, without a section of their own.
  const data = {
    customServices: [{ id: 'custom_9', url: 'https://b.example/', modelsRaw: 'a，b', apiKey: 'k' }],
    apiKeys: { openai_keys_string: 'x' },
    glossaries: {
      local: 'Ann:安',
      onlineMetadata: { 'https://raw.example/b.txt': { version: '1' } },
      postReplace: { singleRules: { a: 'b' }, multiPartRules: [{ source: 'c d', target: 'e f' }] },
    },
    aiParameters: { custom_ai_temperature: 0.4, custom_ai_system_prompt: 'To ${toLangName}' },
    modelSelections: { google_ai_model: 'gemini-2.5-flash' },
  };
  const { message } = await restore({ data }, await allCategories(), 'merge');
  expect(message).toBe(
    '合并导入完成：新增 1 个自定义服务，内置服务 API Key 已更新，旧版术语表已迁移，' +
      '旧版替换规则已转换为新规则。\n已触发 1 个在线术语表的后台同步。',
  );
  // Both kinds of old rules end in one text: a single one as a:b, one of several parts as c d=e f.
  // The model's name is changed by the migration; in the round trip above it stays, because that
  // file has the current format version.
  expect(store).toMatchObject({
    custom_services_list: [{ url: 'https://b.example/', models: ['a', 'b'] }],
    openai_keys_array: ['x'],
    ao3_custom_glossaries: [{ name: '默认', sensitive: 'Ann:安', forbidden: '' }],
    ao3_post_replace_rules: [{ content: 'a:b，c d=e f', enabled: true }],
    google_ai_model: 'gemini-flash-latest',
    from_lang: 'auto',
  });
  // The placeholder loses its dollar sign, and the directives are added at the end of the prompt.
  expect(ProfileManager.getParamsByEngine('openai')).toMatchObject({
    temperature: 0.4,
    system_prompt: 'To {toLangName}\n\n{systemDirectives}',
  });
});

// The reader has a to_lang but no enable_RegExp, so just the second is taken from the file.
test('merging keeps what the reader has, also the keys of a service that both know', async () => {
  const store = startProfile({ ...settings, ao3_migration_version: 5, to_lang: 'de' });
  const service = { id: 'custom_7', name: 'Theirs', url: 'https://a.example/', modelsRaw: 'm, n' };
  // The first service has the address of the reader's own and is merged with it. The second has
  // another address but the reader's name for a service, and the same id as the first.
  const data = {
    staticKeys: { to_lang: 'fr', enable_RegExp: false, transEngine: 'custom_7' },
    customServices: [service, { ...service, url: 'https://c.example/', name: 'Mine' }],
    apiKeys: { custom_7_keys_string: 'own key, new key' },
    glossaries: { customGlossaries: [{ id: 'g', name: '默认', sensitive: 'Bob:鲍勃' }] },
  };
  await restore(
    { metadata: { exportFormatVersion: '1.3.9' }, data },
    await allCategories(),
    'merge',
  );
  // The keys of custom_7 reach custom_1, where the known one is not repeated. The second service
  // and the glossary differ from what has their name already, so they join under a numbered one.
  expect(store).toMatchObject({
    to_lang: 'de',
    enable_RegExp: false,
    transEngine: 'custom_1',
    custom_services_list: [{ name: 'Mine', models: ['m', 'n'] }, { name: 'Mine (1)' }],
    custom_1_keys_array: ['own key', 'new key'],
    ao3_custom_glossaries: [{ name: '默认' }, { name: '默认 (1)', insensitive: '' }],
  });
});

test('services that a file replaces keep their ids, by which they are chosen', async () => {
  const url = 'https://a.example/';
  // Both services have one address, so the address alone cannot tell which entry of the file
  // belongs to which.
  const store = startProfile({
    transEngine: 'custom_2',
    custom_services_list: ['custom_1', 'custom_2'].map((id) => ({ id, url, models: ['old'] })),
    active_model_for_custom_2: 'old',
    custom_2_keys_string: 'old key',
  });
  const data = {
    customServices: [
      { id: 'a', name: 'A', url, models: ['m'] },
      { id: 'b', name: 'B', url, models: ['m'] },
      { id: 'c', name: 'C', url, models: ['m'] },
    ],
    apiKeys: { b_keys_string: 'new key' },
  };
  await restore({ data }, ['customServices', 'apiKeys'], 'overwrite');
  // They are paired in order: a takes custom_1 and b takes custom_2, along with the key that the
  // file has under b. For c none is left, so it gets a new id.
  expect(store).toMatchObject({
    transEngine: 'custom_2',
    custom_services_list: [
      { id: 'custom_1', name: 'A' },
      { id: 'custom_2', name: 'B' },
      { id: expect.stringMatching(/^custom_imp_/), name: 'C' },
    ],
    custom_2_keys_array: ['new key'],
  });
  // The model chosen before, old, is no longer among the service's models.
  expect(getProviderById('custom_2')?.selectedModel).toBe('m');
});

test('a damaged screen size does not cost the floating button its place', async () => {
  const store = startProfile();
  const data = { uiState: { fabPosition: { x: 5, y: 6, width: 'wide', height: 900 } } };
  await restore({ data }, ['uiState'], 'overwrite');
  // Just the width is dropped. One bad member must not cost the others.
  expect(store.ao3_fab_position).toEqual({ x: 5, y: 6, height: 900 });
});

test('a shorter retention of the log holds at once', async () => {
  startProfile();
  CrossTabSyncManager.settings = [logSettings.logRetention];
  // Two days back, which is too old for the retention of 1 that the file brings.
  const timestampMs = Date.now() - 2 * 24 * 60 * 60 * 1000;
  // Copies an entry that the start has logged, so that it is complete apart from its age.
  const old = { ...Logger.history[0]!, timestampMs };
  Logger.history = [old];
  await restore({ data: { staticKeys: { ao3_log_auto_clear: 1 } } }, ['staticKeys'], 'overwrite');
  // Already true when the import returns, without another start.
  expect(Logger.history).not.toContain(old);
});

test('merged templates join the built-in ones, and are chosen as they were', async () => {
  const store = startProfile();
  const templates = { html: [{ id: 't', name: '默认', css: 'p {}' }] };
  const data = { exportTemplates: { templates, selected: { html: 't' } } };
  await restore({ data }, ['exportTemplates'], 'merge');
  // The file's template has the name of the built-in one and gets a number. The formats that the
  // file does not mention keep theirs.
  expect(store.ao3_export_templates).toMatchObject({
    html: [{ id: 'default_html' }, { name: '默认 (1)', css: 'p {}' }],
    epub: [{ id: 'default_epub' }],
  });
  // The choice in the file is by the old id, t, and has to reach the template under whatever id it
  // has now.
  expect(ExportTemplateStore.html.getCurrentProfile().css).toBe('p {}');
});

// The second case lists the sections in another order than it expects: the result follows the
// order of the categories, not that of the file.
test.each([
  {
    what: 'an empty file',
    data: { staticKeys: {}, customServices: [], uiState: { logModalFilter: 'ALL' } },
    found: [],
  },
  {
    what: 'each section that holds something',
    data: {
      cacheSettings: { maxDays: 30 },
      uiState: { fabPosition: {} },
      glossaries: { local: 'a' },
    },
    found: ['uiState', 'glossaries', 'cacheSettings'],
  },
  {
    what: 'a clean-up of the cache that is only switched off',
    data: { cacheSettings: { autoCleanupEnabled: false } },
    found: ['cacheSettings'],
  },
  {
    what: 'rules that an earlier version kept with the glossaries',
    data: { glossaries: { postReplaceString: 'a:b' } },
    found: ['postReplace'],
  },
])('finds $found in $what', ({ data, found }) => expect(findCategories(data)).toEqual(found));

test('a file without sections is refused', async () => {
  const store = startProfile();
  // A copy, because the store itself would change along with the values.
  const before = structuredClone(store);
  for (const file of [null, [], 'text', {}, { data: [] }]) {
    expect((await restore(file, ['staticKeys'], 'overwrite')).success).toBe(false);
  }
  expect(store).toEqual(before);
});

/** Services get new ids: numbers them in the order in which they appear. */
function numberIds(data: unknown): unknown {
  const ids: string[] = [];
  // The first id met becomes 'service 0' wherever it occurs, the next 'service 1'. An id within a
  // key such as one ending in _keys_string is replaced too, and the ending stays.
  const text = JSON.stringify(data).replace(/\bcustom_(?:imp_)?\d{13}(?:_\d+)?/g, (id) => {
    if (!ids.includes(id)) ids.push(id);
    return `service ${ids.indexOf(id)}`;
  });
  return JSON.parse(text);
}

test.each<ImportMode>(['merge', 'overwrite'])('%s restores every setting', async (mode) => {
  // These stay on each phone.
  startProfile({ ao3_export_selected_formats: ['epub'] });
  await restore(completeBackup, await allCategories(), mode);
  // At the next start.
  restoreDefaultTemplates();
  // Exported again, the profile has to give the file it came from, so a setting that just one of
  // the two directions handles is noticed.
  const { data } = await exportAllData();
  // The imported file is shared by both modes, and the changes below must not reach the second
  // run.
  const expected = structuredClone(completeBackup.data);
  for (const format of EXPORT_FORMATS) {
    // The first template of each format is the built-in one, whose style the start sets back to
    // the default whatever the file said.
    expected.exportTemplates.templates[format][0]!.css = DEFAULT_TEMPLATES[format][0]!.css;
  }
  for (const glossary of Object.values(expected.glossaries.metadata)) {
    // Its terms have yet to be loaded.
    Reflect.deleteProperty(glossary, 'version');
  }
  // Both are numbered by first appearance, so they agree just when the services also come in the
  // same order.
  expect(numberIds(data)).toEqual(numberIds(expected));
});
