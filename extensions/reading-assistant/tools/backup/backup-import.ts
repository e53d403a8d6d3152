/*
 * Takes a parsed backup file through the checks of its shape and version, then lets the section
 * importers fill one draft, which is committed at the end. The importers share a run object, which
 * carries the file's data, the draft, the maps from old ids to new ones and the log for the
 * message. What the page's mode and the translation rules come from is noted before the commit and
 * compared after the migration, so that listeners are told and cached translations dropped just
 * when something differs. The online glossaries are then fetched without holding up the result.
 */
import { CrossTabSyncManager } from '../../core/cross-tab-sync.ts';
import { CUSTOM_EVENTS, raiseEvent } from '../../core/custom-events.ts';
import { generalSettings } from '../../core/general-settings.ts';
import { Logger } from '../../core/logger.ts';
import { migrateRestoredValues } from '../../core/storage-migrations.ts';
import { getMembers, isRecord } from '../../core/value-guards.ts';
import { invalidateGlossaryCache } from '../../translation/glossary/rule-cache.ts';
import {
  glossarySettings,
  IMPORTED_GLOSSARY_KEY,
  isGlossaryEnabled,
  readMetadata,
  replacementSetting,
} from '../../translation/glossary/stores.ts';
import { BASE_AI_PARAMS } from '../../translation/parameter-profiles.ts';
import { normalizeAllApiKeys } from '../normalize-api-keys.ts';
import { FORMAT_VERSION, type BackupCategory } from './backup-file.ts';
import { DraftStore } from './draft-store.ts';
import { refreshOnlineGlossaries } from './glossary-refresh.ts';
import type { ImportRun, ImportSection } from './import-run.ts';
import * as sections from './import-sections.ts';
import * as services from './import-services.ts';

const NEWER_VERSION_QUESTION = [
  '该备份文件的格式版本高于当前插件支持的版本。',
  '',
  '强制导入可能会导致部分设置丢失或功能异常。',
  '是否仍要继续导入？',
].join('\n');

export type ImportMode = 'merge' | 'overwrite';

export interface ImportResult {
  /**
   * False when the file has no usable data or the reader declines; nothing has been committed
   * then.
   */
  success: boolean;
  /** For the user. */
  message: string;
}

/** In this order: later ones need the new ids that earlier ones gave. */
const importSections: [category: BackupCategory, run: ImportSection][] = [
  ['customServices', services.importCustomServices],
  ['staticKeys', services.importStaticKeys],
  ['apiKeys', services.importApiKeys],
  ['modelSelections', services.importModelSelections],
  ['glossaries', sections.importGlossaries],
  ['postReplace', sections.importPostReplace],
  ['aiParameters', sections.importAiParameters],
  ['uiState', sections.importUiState],
  ['blockerSettings', sections.importBlockerSettings],
  ['formatting', sections.importFormatting],
  ['fabActions', sections.importFabActions],
  ['exportTemplates', sections.importExportTemplates],
  ['cacheSettings', sections.importCacheSettings],
];

/** Restores the chosen categories of a parsed backup file, and has the page follow. */
export async function importAllData(
  jsonData: unknown,
  selectedCategories: string[],
  importMode: ImportMode,
  askToConfirm: (question: string) => Promise<boolean>,
): Promise<ImportResult> {
  const { data, metadata } = getMembers(jsonData);
  // A list is refused as well, as in { data: [] }.
  if (!isRecord(data)) {
    return { success: false, message: "文件格式无效或文件已损坏：缺少核心 'data' 模块。" };
  }
  const version = readVersion(getMembers(metadata).exportFormatVersion);
  // Comparing with not-a-number gives false, so an unreadable version raises no question. '1.3.9'
  // reads as 1.3 and raises none either.
  if (version > Number(FORMAT_VERSION) && !(await askToConfirm(NEWER_VERSION_QUESTION))) {
    return { success: false, message: '用户取消导入：版本不兼容。' };
  }

  const isOverwrite = importMode === 'overwrite';
  // Fills the draft. The stored values still have to be the old ones when the two watches below
  // take their notes.
  const { store, log } = restoreSections(data, selectedCategories, isOverwrite);
  const { translationMode, translateButtons, translatesAtOnce } = generalSettings;
  const isModeChanged = watch(() =>
    [translationMode, translateButtons, translatesAtOnce].map((setting) => setting.read()),
  );
  const areRulesChanged = watch(readRuleSources);
  // Has to stand between the watches and the steps below, which work on the stored values.
  store.commit();
  // The file brings the keys as one text; the lists of keys are made from it here.
  normalizeAllApiKeys();
  // A file without a readable version counts as an older one here, since this comparison is false
  // for it too.
  migrateRestoredValues(BASE_AI_PARAMS, version >= Number(FORMAT_VERSION), store.changedKeys);

  // Importing what is there already must not cost the cached translations.
  if (areRulesChanged()) invalidateGlossaryCache();
  // Comes before the log is cleaned, so that a retention from the file holds for this cleaning
  // already.
  CrossTabSyncManager.refreshMemoryAndUI('all');
  Logger.cleanOldLogs();
  if (isModeChanged()) {
    raiseEvent(CUSTOM_EVENTS.MODE_CHANGED, { mode: translationMode.read() });
  }
  const summary =
    log.length > 0
      ? `${isOverwrite ? '覆盖' : '合并'}导入完成：${log.join('，')}。`
      : '数据导入完成。';
  const hasGlossaries = selectedCategories.includes('glossaries');
  return { success: true, message: summary + (hasGlossaries ? startRefresh(data.glossaries) : '') };
}

/** Not-a-number when it says none. */
function readVersion(version: unknown = '1.0'): number {
  // The default stands in for a missing version. A null is not missing: it becomes the text 'null'
  // and then not-a-number.
  return Number.parseFloat(String(version));
}

function restoreSections(
  data: ImportRun['data'],
  categories: string[],
  isOverwrite: boolean,
): ImportRun {
  // The maps start empty and are filled as the importers run, which is why a single run serves
  // them all.
  const run: ImportRun = {
    data,
    store: new DraftStore(),
    categories,
    isOverwrite,
    serviceIds: new Map(),
    glossaryIds: new Map(),
    ruleSetIds: new Map(),
    log: [],
  };
  // These two have something to do without a section of their own.
  const independent = ['customServices', 'postReplace'];
  for (const [category, restore] of importSections) {
    // An empty text, 0, false or null in place of a section counts as no section.
    const isThere = Boolean(data[category]) || independent.includes(category);
    if (isThere && categories.includes(category)) restore(run);
  }
  return run;
}

/** Gives what tells whether the values have changed since. */
function watch(read: () => unknown[]): () => boolean {
  // Compares by JSON text, so an equal value in a new object is no change, while another order of
  // its keys is one.
  const before = JSON.stringify(read());
  return () => JSON.stringify(read()) !== before;
}

/** All that terms and replacements come from: when it changes, cached translations are lost. */
function readRuleSources(): unknown[] {
  const metadata = readMetadata();
  // Of the metadata just the addresses of the glossaries that are switched off take part, so a new
  // version number alone is no change.
  return [
    glossarySettings.customGlossaries.read(),
    GM_getValue(IMPORTED_GLOSSARY_KEY, {}),
    Object.keys(metadata).filter((address) => !isGlossaryEnabled(metadata[address])),
    glossarySettings.onlineOrder.read(),
    replacementSetting.read(),
  ];
}

/** Gives what to add to the message. */
function startRefresh(section: unknown): string {
  const { importedGlossaries, metadata, onlineMetadata } = getMembers(section);
  // The first member that is there decides, even an empty one; the others are then not looked at.
  const addresses = Object.keys(getMembers(importedGlossaries ?? metadata ?? onlineMetadata));
  if (addresses.length === 0) return '';
  // Not awaited: the message says that the loading has begun, not how it ended.
  void refreshOnlineGlossaries(addresses);
  return `\n已触发 ${addresses.length} 个在线术语表的后台同步。`;
}
