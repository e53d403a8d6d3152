import { buttonSettings } from './button-settings.ts';
import { cacheSettings } from './cache-settings.ts';
import { AI_PROFILES_KEY } from './defaults.ts';
import { generalSettings } from './general-settings.ts';
import { Logger } from './logger.ts';
import { joinGoogleKeys, normalizeBasicStructures } from './migrations/basic-structures.ts';
import { limitIndentRegions } from './migrations/indent-regions.ts';
import { LOOSE_PREFIX_KEY, upgradeParameters } from './migrations/parameters.ts';
import { MASTER_PROFILE_ID, updateProfiles } from './migrations/profiles.ts';
import { upgradePromptsAndLogs } from './migrations/prompts-and-logs.ts';
import { upgradeToStructuredOutput } from './migrations/structured-output.ts';
import type { Setting } from './setting.ts';

/** The number of the last task that completed. */
const VERSION_KEY = 'ao3_migration_version';

interface MigrationTask {
  name: string;
  run: (baseParams: object) => void;
}

/**
 * The n-th task leads to version n. A restored backup runs them all again, so each one changes only
 * values that still have an old form.
 */
const tasks: MigrationTask[] = [
  { name: 'V1 基础数据结构规范化', run: normalizeBasicStructures },
  { name: 'V2 AI 参数与占位符规则升级', run: upgradeParameters },
  { name: 'V3 提示词格式、日志系统与新参数适配', run: upgradePromptsAndLogs },
  { name: 'V4 提示词结构化输出与传统引擎专属配置', run: upgradeToStructuredOutput },
  { name: 'V5 文章格式首行缩进精细化升级', run: limitIndentRegions },
];

/**
 * Brings stored values of earlier versions to the current layout. `baseParams` are the parameters
 * of a new profile of the translation services.
 */
export function runDataMigration(baseParams: object): void {
  const reached = GM_getValue(VERSION_KEY, 0);
  for (const [index, { name, run }] of tasks.entries()) {
    const version = index + 1;
    if (version <= reached) continue;
    try {
      run(baseParams);
    } catch (error) {
      const message = `数据迁移失败: [v${version}] ${name}，已中断后续迁移`;
      Logger.error('System', message, error);
      break;
    }
    GM_setValue(VERSION_KEY, version);
    Logger.info('System', `数据迁移成功: [v${version}] ${name}`);
  }
  routineCleanup();
}

/**
 * Migrates what a backup file has restored. Some values of the current layout look like old ones:
 * they are kept unless a file of an older layout has brought them.
 */
export function migrateRestoredValues(
  baseParams: object,
  isCurrentLayout: boolean,
  restoredKeys: string[],
): void {
  const ambiguousKeys = ['from_lang', 'google_ai_model'].filter(
    (key) => isCurrentLayout || !restoredKeys.includes(key),
  );
  const kept = ambiguousKeys.map((key) => [key, GM_getValue(key)] as const);
  const profiles = GM_getValue(AI_PROFILES_KEY);
  GM_setValue(VERSION_KEY, 0);
  runDataMigration(baseParams);
  if (isCurrentLayout || !restoredKeys.includes(AI_PROFILES_KEY)) {
    restoreParameters(profiles, restoredKeys);
  }
  for (const [key, value] of kept) {
    if (value !== undefined && value !== GM_getValue(key)) GM_setValue(key, value);
  }
  routineCleanup();
}

/**
 * Gives profiles their own parameters back. What they lacked stays, and so do the loose parameters
 * of a file, which the default profile has taken up.
 */
function restoreParameters(earlierProfiles: unknown, restoredKeys: string[]): void {
  if (!Array.isArray(earlierProfiles)) return;
  const earlier = new Map(earlierProfiles.map((profile) => [profile?.id, profile?.params]));
  updateProfiles((profiles) => {
    for (const profile of profiles) {
      const own = Object.entries(earlier.get(profile?.id) ?? {}).filter(
        ([name]) =>
          profile.id !== MASTER_PROFILE_ID || !restoredKeys.includes(LOOSE_PREFIX_KEY + name),
      );
      if (own.length > 0) profile.params = { ...profile.params, ...Object.fromEntries(own) };
    }
  });
}

/**
 * The normalisation of key texts, which runs before the migration, would empty a key list that has
 * no text yet.
 */
export function rescueGoogleKeys(): void {
  if (GM_getValue(VERSION_KEY, 0) === 0) joinGoogleKeys();
}

/** Deletes the settings that equal their defaults, so that only the user's changes are stored. */
function routineCleanup(): void {
  const settings: Setting[] = [
    ...Object.values(generalSettings),
    buttonSettings.actions,
    cacheSettings.autoCleanupEnabled,
  ];
  const unchanged = settings.filter(
    ({ key, fallback }) => JSON.stringify(GM_getValue(key)) === JSON.stringify(fallback),
  );
  for (const { key } of unchanged) GM_deleteValue(key);
  if (unchanged.length === 0) return;
  Logger.info('System', `日常配置清理完成，移除了 ${unchanged.length} 个未修改的默认设置`);
}
