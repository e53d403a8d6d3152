/*
 * Turns the sections of a backup into pending changes in the run's DraftStore; committing them is
 * left to the caller. A section usually passes through getMembers or acceptValue, and is then
 * written over the stored values or merged with them, as isOverwrite says. Reads go through the
 * same store, so later steps see what earlier ones wrote. Order matters for the id maps:
 * importGlossaries and importPostReplace set glossaryIds and ruleSetIds, which importUiState looks
 * up, and serviceIds must be filled before importAiParameters and importUiState use it.
 */
import { buttonSettings } from '../../core/button-settings.ts';
import { cacheSettings } from '../../core/cache-settings.ts';
import {
  AI_PROFILES_KEY,
  DEFAULT_FORMAT_PARAMS,
  FORMATTING_PROFILES_KEY,
  FORMATTING_SELECTED_ID_KEY,
} from '../../core/defaults.ts';
import { getMembers } from '../../core/value-guards.ts';
import {
  CUSTOM_GLOSSARIES_KEY,
  GLOSSARY_METADATA_KEY,
  IMPORTED_GLOSSARY_KEY,
  LAST_SELECTED_GLOSSARY_KEY,
  ONLINE_GLOSSARY_ORDER_KEY,
  POST_REPLACE_RULES_KEY,
  type GlossaryMetadata,
  type LocalGlossary,
} from '../../translation/glossary/stores.ts';
import { SEEDED_PROFILES } from '../../translation/parameter-profiles.ts';
import type { PostReplaceRuleSet } from '../../translation/post-replacement.ts';
import type { TranslationProfile } from '../../translation/types.ts';
import { mergeRuleLists, ruleLists } from '../blocker/rule-list-text.ts';
import { blockerRows } from '../blocker/stored-settings.ts';
import {
  DEFAULT_TEMPLATES,
  EXPORT_FORMATS,
  type ExportFormat,
  type ExportTemplate,
} from '../export/default-templates.ts';
import { templateSettings } from '../export/template-settings.ts';
import { acceptValue } from './accept-value.ts';
import { COLLAPSED_PREFIX_KEY } from './backup-file.ts';
import type { ImportRun, ImportSection } from './import-run.ts';
import { addRecords, deepEqual, type NamedRecord } from './merge-rules.ts';
import { panelState } from './panel-state.ts';

export const importGlossaries: ImportSection = (run) => {
  const { store, isOverwrite } = run;
  const section = getMembers(run.data.glossaries);
  // The helpers below merge with whatever the store returns. Blanking the four values first makes
  // them start from nothing, so one path serves both modes.
  if (isOverwrite) {
    store.write(CUSTOM_GLOSSARIES_KEY, []);
    store.write(IMPORTED_GLOSSARY_KEY, {});
    store.write(GLOSSARY_METADATA_KEY, {});
    store.write(ONLINE_GLOSSARY_ORDER_KEY, []);
  }
  // Must come before the local glossaries: their merge then sees the migrated one, and skips an
  // entry of the file with the same three texts.
  importLegacyTerms(run, section);
  importLocalGlossaries(run, section);
  importOnlineGlossaries(run, section);
  const order = acceptValue<string[]>(ONLINE_GLOSSARY_ORDER_KEY, section.onlineOrder) ?? [];
  const storedOrder = store.readList<string>(ONLINE_GLOSSARY_ORDER_KEY);
  // A Set keeps the first position of each address: stored [a, b] and [b, c] from the file give
  // [a, b, c]. When overwriting, the stored part is already empty.
  store.write(ONLINE_GLOSSARY_ORDER_KEY, [...new Set([...storedOrder, ...order])]);
  store.restore(LAST_SELECTED_GLOSSARY_KEY, section.lastSelected);
};

/** Once there was one glossary, in two texts. */
function importLegacyTerms({ store, log }: ImportRun, section: Record<string, unknown>): void {
  const [sensitive, forbidden] = [section.local, section.forbidden].map((terms) =>
    typeof terms === 'string' ? terms : '',
  );
  // Either text alone is enough for a migration; a value that isn't a string has become '' above.
  if (!sensitive && !forbidden) return;
  const id = `local_migrated_${Date.now()}`;
  const glossary = { id, name: '默认', sensitive, insensitive: '', forbidden, enabled: true };
  const key = CUSTOM_GLOSSARIES_KEY;
  store.write(key, [...store.readList(key), glossary]);
  log.push('旧版术语表已迁移');
}

function importLocalGlossaries(run: ImportRun, section: Record<string, unknown>): void {
  const { store, isOverwrite, log } = run;
  const key = CUSTOM_GLOSSARIES_KEY;
  const entries = acceptValue<Partial<LocalGlossary>[]>(key, section.customGlossaries) ?? [];
  // Fills in absent texts, because isSame compares with ===: undefined would differ from a stored
  // '' and let a duplicate through.
  const withAllTexts = entries.map(
    (entry) => ({ sensitive: '', insensitive: '', forbidden: '', ...entry }) as LocalGlossary,
  );
  // Only the three texts decide whether a glossary is there already, not its name or switch. One
  // skipped as a duplicate gets no entry in newIds. When overwriting, nothing is skipped, and ids
  // change only on a clash.
  const { records, newIds } = addRecords(store.readList<LocalGlossary>(key), withAllTexts, {
    prefix: 'local_imp_',
    isMerging: !isOverwrite,
    isSame: (a, b) =>
      a.sensitive === b.sensitive && a.insensitive === b.insensitive && a.forbidden === b.forbidden,
  });
  store.write(key, records);
  run.glossaryIds = newIds;
  if (newIds.size > 0) log.push(`新增 ${newIds.size} 个本地术语表`);
}

/** Only earlier versions put the terms into the file; else they are loaded again afterwards. */
function importOnlineGlossaries({ store }: ImportRun, section: Record<string, unknown>): void {
  // The other member name, onlineMetadata, is used only when metadata is undefined.
  const { importedGlossaries, metadata = section.onlineMetadata } = section;
  // Has to be read before the write below, since the version check needs to know which terms were
  // there without the file's.
  const storedTerms = store.read<object>(IMPORTED_GLOSSARY_KEY) ?? {};
  const terms = acceptValue<object>(IMPORTED_GLOSSARY_KEY, importedGlossaries) ?? {};
  store.write(IMPORTED_GLOSSARY_KEY, { ...storedTerms, ...terms });

  const key = GLOSSARY_METADATA_KEY;
  const stored = store.read<Record<string, GlossaryMetadata>>(key) ?? {};
  const imported = acceptValue<Record<string, GlossaryMetadata>>(key, metadata) ?? {};
  const merged = Object.entries(imported).map(([address, facts]) => {
    // The stored switch wins over the file's, which counts only for an address without one. The
    // version comes from the stored entry alone, never from the file.
    const { enabled = facts.enabled, version } = stored[address] ?? {};
    // A version without its terms would count as up to date, and stay empty for ever.
    const hasTerms = Object.hasOwn(storedTerms, address) && !Object.hasOwn(terms, address);
    // With stored terms and none in the file, the stored version stays. For a new address, or one
    // whose terms the file brings, it becomes undefined. After an overwrite there are no stored
    // terms, so that holds for every imported address.
    return [address, { ...facts, enabled, version: hasTerms ? version : undefined }] as const;
  });
  store.write(key, { ...stored, ...Object.fromEntries(merged) });
}

export const importPostReplace: ImportSection = (run) => {
  const { data, store, isOverwrite, log } = run;
  // Where earlier versions kept them.
  const source = data.postReplace ?? data.glossaries;
  // Leaves before any write, so a file with neither section keeps the stored rules even when
  // overwriting.
  if (!source) return;
  const section = getMembers(source);
  const entries = acceptValue<PostReplaceRuleSet[]>(
    POST_REPLACE_RULES_KEY,
    section.postReplaceRules,
  );
  const stored = isOverwrite ? [] : store.readList<PostReplaceRuleSet>(POST_REPLACE_RULES_KEY);
  // Rule sets with equal content count as one when merging, whatever they are called; the stored
  // one stays as it is.
  const { records, newIds } = addRecords(stored, entries ?? [], {
    prefix: 'replace_imp_',
    isMerging: !isOverwrite,
    isSame: (a, b) => a.content === b.content,
  });
  run.ruleSetIds = newIds;
  if (newIds.size > 0) log.push(`新增 ${newIds.size} 个替换规则`);

  const content = readLegacyRules(section);
  if (content) {
    // Pushing is harmless to the stored list, because addRecords returns a new array.
    records.push({ id: `replace_legacy_${Date.now()}`, name: '默认', content, enabled: true });
    log.push('旧版替换规则已转换为新规则');
  }
  store.write(POST_REPLACE_RULES_KEY, records);
};

/**
 * Gives the old rules as one text, or '' if there are none. A postReplaceString that isn't blank
 * comes first, then postReplace as a string, then postReplace as an object. For the last,
 * singleRules { a: 'b' } and a multi-part rule from x to y give 'a:b，x=y'. Multi-part rules
 * lacking a source or target are dropped.
 */
function readLegacyRules({ postReplaceString, postReplace }: Record<string, unknown>): string {
  if (typeof postReplaceString === 'string' && postReplaceString.trim()) return postReplaceString;
  if (typeof postReplace === 'string') return postReplace;
  const { singleRules, multiPartRules } = getMembers(postReplace);
  const single = Object.entries(getMembers(singleRules)).map(
    ([source, target]) => `${source}:${String(target)}`,
  );
  const multiPart = (Array.isArray(multiPartRules) ? multiPartRules : [])
    .map(getMembers)
    .filter(({ source, target }) => source && target)
    .map(({ source, target }) => `${String(source)}=${String(target)}`);
  return [...single, ...multiPart].join('，');
}

const LEGACY_AI_KEYS = [
  'custom_ai_system_prompt',
  'custom_ai_user_prompt',
  'custom_ai_temperature',
  'custom_ai_chunk_size',
  'custom_ai_para_limit',
  'custom_ai_request_rate',
  'custom_ai_request_capacity',
  'custom_ai_lazy_load_margin',
  'custom_ai_validation_thresholds',
  'ao3_ai_param_last_action',
];

export const importAiParameters: ImportSection = ({
  data,
  store,
  isOverwrite,
  serviceIds,
  log,
}) => {
  const section = getMembers(data.aiParameters);
  for (const key of LEGACY_AI_KEYS) {
    const value = section[key];
    const isPrompt = key === 'custom_ai_system_prompt' && typeof value === 'string';
    // Rewrites placeholders of the system prompt: 'to ${lang}' becomes 'to {lang}'. The other keys
    // go in as they are. In both modes a stored value stays where the file has nothing usable.
    store.restore(key, isPrompt ? value.replaceAll('${', '{') : value);
  }

  const entries = acceptValue<TranslationProfile[]>(AI_PROFILES_KEY, section[AI_PROFILES_KEY]);
  // An absent, unusable or empty list changes no profile, not even when overwriting.
  if (!entries?.length) return;
  // Points the profiles at the services' present ids. An id not in the map, such as that of a
  // built-in service, stays.
  const profiles = entries.map((profile) => ({
    ...profile,
    services: (profile.services ?? []).map((id) => serviceIds.get(id) ?? id),
  }));
  const stored = store.readList<TranslationProfile>(AI_PROFILES_KEY);
  // Equal params make two profiles the same, whatever their names. Those added beside stored ones
  // lose their protection.
  const { records, newIds } = addRecords(
    stored,
    profiles.map((profile) => ({ ...profile, isProtected: false })),
    {
      prefix: 'profile_imp_',
      isMerging: true,
      isSame: (a, b) => deepEqual(a.params, b.params),
    },
  );
  // What nobody has changed yet gives way, like a general setting at its default.
  const replaces = isOverwrite || deepEqual(stored, SEEDED_PROFILES);
  // The replacing list keeps the file's ids and protection flags; the merged one has new ids where
  // they clashed and unique names.
  store.write(AI_PROFILES_KEY, replaces ? profiles : records);
  if (isOverwrite) log.push('AI 参数配置已覆盖');
  else if (newIds.size > 0) log.push(`新增 ${newIds.size} 个 AI 参数配置`);
};

export const importUiState: ImportSection = (run) => {
  const { data, store, serviceIds } = run;
  const section = getMembers(data.uiState);
  const { localGlossarySelectedId: glossaryId, postReplaceSelectedId: ruleSetId } = section;
  // The file's selection may name a record that got a new id on import. Ids not in the maps are
  // kept, including those of records skipped as duplicates.
  const state: Record<string, unknown> = {
    ...section,
    localGlossarySelectedId: run.glossaryIds.get(glossaryId) ?? glossaryId,
    postReplaceSelectedId: run.ruleSetIds.get(ruleSetId) ?? ruleSetId,
  };
  // Goes by the known panel names, so other members of the section are never stored here.
  for (const [name, { key }] of Object.entries(panelState)) {
    // Of the switches, "off" counts too.
    if (state[name] || state[name] === false) store.restore(key, state[name]);
  }
  for (const [id, isCollapsed] of Object.entries(getMembers(section.serviceCollapsedStates))) {
    // A mapped id is replaced by the present one. An unmapped id beginning with 'custom_' belongs
    // to no imported service and is dropped; others, as of built-in services, are used unchanged.
    const localId = serviceIds.get(id) ?? (id.startsWith('custom_') ? undefined : id);
    if (localId) store.restore(COLLAPSED_PREFIX_KEY + localId, isCollapsed);
  }
};

export const importBlockerSettings: ImportSection = ({ data, store, isOverwrite, log }) => {
  const section = getMembers(data.blockerSettings);
  let isChanged = false;
  for (const { key, fallback } of blockerRows) {
    const stored = store.read(key);
    const value = section[key];
    const isList = Object.hasOwn(ruleLists, key);
    // Rule lists are the one kind of row where both sides can be kept, provided both are strings.
    // A merge that adds nothing is not written and doesn't count as a change.
    if (!isOverwrite && isList && typeof stored === 'string' && typeof value === 'string') {
      const merged = mergeRuleLists(key, stored, value);
      if (merged === stored) continue;
      store.write(key, merged);
      isChanged = true;
    } else {
      // When merging, the file may fill only a row that is unset, empty or still at its default;
      // another stored value wins.
      const isFree = stored === undefined || stored === '' || stored === fallback;
      if ((isOverwrite || isFree) && store.restore(key, value)) isChanged = true;
    }
  }
  if (isChanged) log.push('屏蔽规则已更新');
};

export const importFormatting: ImportSection = ({ data, store, isOverwrite, log }) => {
  type Profile = NamedRecord & { params: object };
  const section = getMembers(data.formatting);
  const key = FORMATTING_PROFILES_KEY;
  const profiles = acceptValue<Profile[]>(key, section[key]);
  if (!profiles?.length) return;
  const stored = store.readList<Profile>(key);
  const { records, newIds } = addRecords(stored, profiles, {
    prefix: 'fmt_imp_',
    isMerging: true,
    isSame: (a, b) => deepEqual(a.params, b.params),
  });
  // every() is true for an empty list, so having no profile counts as untouched, like having a
  // single one with the default params.
  const isUntouched =
    stored.length <= 1 && stored.every(({ params }) => deepEqual(params, DEFAULT_FORMAT_PARAMS));
  if (isOverwrite || isUntouched) {
    // The list goes in with its own ids, so the file's selected id still fits it. A merge may
    // change ids, and leaves the stored selection alone.
    store.write(key, profiles);
    store.restore(FORMATTING_SELECTED_ID_KEY, section[FORMATTING_SELECTED_ID_KEY]);
  } else {
    store.write(key, records);
  }
  if (isOverwrite) log.push('文章格式设置已覆盖');
  else if (newIds.size > 0) log.push(`新增 ${newIds.size} 个文章格式方案`);
};

export const importFabActions: ImportSection = ({ data, store, isOverwrite, log }) => {
  const { key } = buttonSettings.actions;
  // When merging, any stored value wins, even one equal to the default.
  if (!isOverwrite && store.read(key) !== undefined) return;
  if (store.restore(key, data.fabActions)) log.push('悬浮按钮操作项已导入');
};

type TemplateSet = Partial<Record<ExportFormat, ExportTemplate[]>>;

export const importExportTemplates: ImportSection = (run) => {
  const { templates, selected } = getMembers(run.data.exportTemplates);
  const imported = acceptValue<TemplateSet>(templateSettings.templates.key, templates) ?? {};
  if (run.isOverwrite) overwriteTemplates(run, imported, selected);
  else mergeTemplates(run, imported, selected);
};

function overwriteTemplates(
  { store, log }: ImportRun,
  imported: TemplateSet,
  selection: unknown,
): void {
  // One format with a template is enough to go on; with none, the stored templates and selection
  // stay.
  if (EXPORT_FORMATS.every((format) => !imported[format]?.length)) return;
  // Gives every format a list, so a format the file lacks ends up with [] rather than its stored
  // templates.
  const complete = EXPORT_FORMATS.map((format) => [format, imported[format] ?? []]);
  store.write(templateSettings.templates.key, Object.fromEntries(complete));
  store.restore(templateSettings.selected.key, selection);
  log.push('导出模板已覆盖');
}

function mergeTemplates(
  { store, log }: ImportRun,
  imported: TemplateSet,
  importedSelection: unknown,
): void {
  const { key } = templateSettings.templates;
  const { key: selectionKey } = templateSettings.selected;
  // With nothing stored, the defaults are the base, so the merged value written below contains
  // them too.
  const stored = store.read<TemplateSet>(key) ?? DEFAULT_TEMPLATES;
  const selection = acceptValue<Record<string, string>>(selectionKey, importedSelection) ?? {};
  const merged: TemplateSet = {};
  const selected: Record<string, string> = {};
  let added = 0;
  for (const format of EXPORT_FORMATS) {
    // Protected templates of the file are left out; the merge adds only the reader's own, and
    // skips those whose css is there already.
    const own = imported[format]?.filter(({ isProtected }) => !isProtected) ?? [];
    const { records, newIds } = addRecords(stored[format] ?? [], own, {
      prefix: 'template_imp_',
      isMerging: true,
      isSame: (a, b) => a.css === b.css,
    });
    merged[format] = records;
    added += newIds.size;
    // Finds an id only if the selected template was added just now; for a protected or duplicate
    // one the format gets no new selection.
    const selectedId = newIds.get(selection[format] ?? '');
    if (selectedId) selected[format] = selectedId;
  }
  store.write(key, merged);
  // Judged by the stored templates, not the merged ones, which may hold imported unprotected
  // entries. The new selections are laid over the stored ones, so formats without one keep theirs.
  const isUntouched = Object.values(stored)
    .flat()
    .every(({ isProtected }) => isProtected);
  // Who has only the built-in templates has not chosen among any.
  if (isUntouched) store.write(selectionKey, { ...store.read<object>(selectionKey), ...selected });
  if (added > 0) log.push(`新增 ${added} 个导出模板`);
}

export const importCacheSettings: ImportSection = ({ data, store, log }) => {
  const section = getMembers(data.cacheSettings);
  // The file names these settings by member name, not by storage key. Usable values win in both
  // modes.
  for (const [name, { key }] of Object.entries(cacheSettings)) store.restore(key, section[name]);
  log.push('缓存清理策略已导入');
};
