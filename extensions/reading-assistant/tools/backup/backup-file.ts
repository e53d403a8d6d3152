/** The settings in one file, which moves them to another phone. Caches and derived values stay. */
import { buttonSettings } from '../../core/button-settings.ts';
import { cacheSettings } from '../../core/cache-settings.ts';
import { AI_PROFILES_KEY, DATA_CATEGORIES } from '../../core/defaults.ts';
import { generalSettings } from '../../core/general-settings.ts';
import type { Setting } from '../../core/setting.ts';
import { getShanghaiTimeString } from '../../core/shanghai-time.ts';
import { glossarySettings, replacementSetting } from '../../translation/glossary/stores.ts';
import {
  ACTIVE_MODEL_PREFIX_KEY,
  CUSTOM_SERVICES_LIST_KEY,
  engineMenuConfig,
  LAST_SECTION_PREFIX_KEY,
} from '../../translation/services.ts';
import type { CustomService } from '../../translation/types.ts';
import { blockerRows } from '../blocker/stored-settings.ts';
import { templateSettings } from '../export/template-settings.ts';
import { formatSettings } from '../reading-format/apply.ts';
import { readUsable } from './accept-value.ts';
import { panelState } from './panel-state.ts';

/**
 * The import compares this as a decimal number, so a later version must also be the greater
 * number: '1.10' would read as 1.1, which is below 1.3.
 */
export const FORMAT_VERSION = '1.3';

export type BackupCategory = (typeof DATA_CATEGORIES)[number]['id'];

export interface BackupFile {
  metadata: {
    exportFormatVersion: string;
    scriptVersion: string;
    exportDate: string;
    /**
     * The choice as it was made, also where nothing was stored for a category.
     */
    selectedCategories: string[];
  };
  /** By category. */
  data: Record<string, unknown>;
}

/**
 * The id of a service follows. The pattern in accept-value.ts spells the same prefix out, so the
 * two have to change together.
 */
export const COLLAPSED_PREFIX_KEY = 'service_collapsed_';

/** Undefined members never reach the file. */
const sections: Record<BackupCategory, (categories: string[]) => unknown> = {
  staticKeys: () => readValues(Object.values(generalSettings)),
  // The choice of another category matters here, which is why each reader is given the whole list.
  apiKeys: (categories) => readApiKeys(categories.includes('customServices')),
  modelSelections: readModelSelections,
  customServices: readCustomServices,
  // The default comes before the spread, so that a stored order replaces it.
  glossaries: () => ({ onlineOrder: [], ...readMembers(glossarySettings) }),
  postReplace: () => ({ postReplaceRules: replacementSetting.read() }),
  aiParameters: readAiParameters,
  uiState: () => ({
    ...readMembers(panelState),
    serviceCollapsedStates: readCollapsedStates(),
  }),
  blockerSettings: () => readValues(blockerRows),
  formatting: () => readValues(formatSettings),
  fabActions: () => buttonSettings.actions.read(),
  exportTemplates: () => readMembers(templateSettings),
  // With this default the section is not empty even when nothing is stored; findCategories allows
  // for that.
  cacheSettings: () => ({ autoCleanupEnabled: true, ...readMembers(cacheSettings) }),
};

/** Without a choice, everything. */
export async function exportAllData(
  selectedCategories: string[] = DATA_CATEGORIES.map(({ id }) => id),
): Promise<BackupFile> {
  // An id without a reader is passed over, and the sections follow the order of the table, not
  // that of the choice.
  const chosen = Object.entries(sections).filter(([id]) => selectedCategories.includes(id));
  return {
    metadata: {
      exportFormatVersion: FORMAT_VERSION,
      scriptVersion: GM_info?.script.version ?? 'Unknown',
      exportDate: getShanghaiTimeString(),
      selectedCategories,
    },
    data: Object.fromEntries(chosen.map(([id, read]) => [id, read(selectedCategories)])),
  };
}

/**
 * Names the values by their storage keys, where readMembers uses the names of the members.
 */
function readValues(settings: Setting[]): Record<string, unknown> {
  return readKeys(settings.map(({ key }) => key));
}

/**
 * Gives each key itself as its name, so that readMembers can do the work.
 */
function readKeys(keys: string[]): Record<string, unknown> {
  return readMembers(Object.fromEntries(keys.map((key) => [key, { key }])));
}

/**
 * The names are those in the file, the keys those in the storage: fabPosition holds what is stored
 * under ao3_fab_position. What is not stored is left out, so an import can tell it from an empty
 * value.
 */
function readMembers(members: Record<string, { key: string }>): Record<string, unknown> {
  const values = Object.entries(members).map(
    ([name, { key }]) => [name, GM_getValue(key)] as const,
  );
  return Object.fromEntries(values.filter(([, value]) => value !== undefined));
}

/**
 * The stored list may be damaged, so it passes through its guard first. Without a usable one there
 * are no services.
 */
function getCustomServices(): CustomService[] {
  return readUsable<CustomService[]>(CUSTOM_SERVICES_LIST_KEY) ?? [];
}

/**
 * Keys of custom services go along just when the services do: their names contain the service's
 * id, which an import has to match with the id that the service gets there.
 */
function readApiKeys(withCustomServices: boolean): Record<string, unknown> {
  const builtIn = Object.keys(engineMenuConfig).filter(
    (id) => engineMenuConfig[id]?.requiresApiKey,
  );
  const custom = withCustomServices ? getCustomServices().map(({ id }) => id) : [];
  // Without a stored text of keys, a custom service leaves out its index as well.
  const withKeys = custom.filter((id) => GM_getValue(`${id}_keys_string`) !== undefined);
  const ids = [...builtIn, ...withKeys];
  // For custom_1 these are custom_1_keys_string and custom_1_key_index. The list under
  // custom_1_keys_array is not exported; the import has it made from the text.
  return readKeys(ids.flatMap((id) => [`${id}_keys_string`, `${id}_key_index`]));
}

function readModelSelections(): Record<string, unknown> {
  // A service without a modelGmKey adds nothing, not even its mapping.
  const keys = Object.entries(engineMenuConfig).flatMap(([id, { modelGmKey }]) =>
    modelGmKey ? [modelGmKey, `${id}_custom_model_mapping`] : [],
  );
  return readKeys(keys);
}

function readCustomServices(): unknown[] {
  // The models go out as one text: without modelsRaw, ['a', 'b'] becomes 'a, b'. The chosen model
  // and the last action have keys of their own in the storage and are put into the service's entry
  // here.
  return getCustomServices().map(({ id, name, url, models, modelsRaw }) => ({
    id,
    name,
    url,
    modelsRaw: modelsRaw ?? models?.join(', '),
    selectedModel: GM_getValue(ACTIVE_MODEL_PREFIX_KEY + id),
    lastAction: GM_getValue(LAST_SECTION_PREFIX_KEY + id),
  }));
}

function readAiParameters(): Record<string, unknown> {
  const { [AI_PROFILES_KEY]: profiles, ...lastAction } = readKeys([
    'ao3_ai_param_last_action',
    AI_PROFILES_KEY,
  ]);
  // An empty list, or a value that is no list, is left out of the file, while the last action
  // stays.
  const hasProfiles = Array.isArray(profiles) && profiles.length > 0;
  return hasProfiles ? { ...lastAction, [AI_PROFILES_KEY]: profiles } : lastAction;
}

function readCollapsedStates(): Record<string, unknown> {
  // The file has the bare ids as names; the prefix is needed just for reading.
  const ids = [...Object.keys(engineMenuConfig), ...getCustomServices().map(({ id }) => id)];
  return readMembers(Object.fromEntries(ids.map((id) => [id, { key: COLLAPSED_PREFIX_KEY + id }])));
}
