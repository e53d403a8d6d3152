/** The settings in one file, which moves them to another phone. Caches and derived values stay. */
import {
  AI_PROFILES_KEY,
  DATA_CATEGORIES,
  DEFAULT_CONFIG,
  FORMATTING_PROFILES_KEY,
  FORMATTING_SELECTED_ID_KEY,
  GENERAL_KEYS,
} from '../../core/defaults.ts';
import { getShanghaiTimeString } from '../../core/shanghai-time.ts';
import { LAST_SECTION_PREFIX_KEY } from '../../panel/settings/custom-services.ts';
import {
  CUSTOM_GLOSSARIES_KEY,
  GLOSSARY_METADATA_KEY,
  LAST_SELECTED_GLOSSARY_KEY,
  ONLINE_GLOSSARY_ORDER_KEY,
  POST_REPLACE_EDIT_MODE_KEY,
  POST_REPLACE_RULES_KEY,
  POST_REPLACE_SELECTED_ID_KEY,
} from '../../translation/glossary/stores.ts';
import {
  ACTIVE_MODEL_PREFIX_KEY,
  CUSTOM_SERVICES_LIST_KEY,
  engineMenuConfig,
} from '../../translation/services.ts';
import type { CustomService } from '../../translation/types.ts';
import { BLOCKER_KEYS } from '../blocker/stored-settings.ts';
import { readUsable } from './value-guards.ts';

export const FORMAT_VERSION = '1.3';

export type BackupCategory = (typeof DATA_CATEGORIES)[number]['id'];

export interface BackupFile {
  metadata: {
    exportFormatVersion: string;
    scriptVersion: string;
    exportDate: string;
    selectedCategories: string[];
  };
  /** By category. */
  data: Record<string, unknown>;
}

/** Members of a section and the stored keys that they stand for. */
type SectionKeys = Record<string, string>;

const STATIC_KEYS = [
  'enable_RegExp',
  'enable_transDesc',
  'show_fab',
  'transEngine',
  'translation_display_mode',
  'ao3_glossary_last_action',
  'from_lang',
  'to_lang',
  'lang_detector',
  'enable_ui_trans',
  'ao3_log_level',
  'ao3_log_auto_clear',
  'custom_url_first_save_done',
  'ao3_translation_mode',
  'ao3_auto_translate',
  'show_status_light',
  'hide_whitelist_prompt',
  'enable_img_proxy',
  'img_proxy_mode',
  'img_proxy_prefix',
];

export const UI_STATE_KEYS = {
  fabPosition: 'ao3_fab_position',
  panelPosition: 'ao3_panel_position',
  panelHasOpened: 'panel_has_been_opened_once',
  exportSelection: 'ao3_export_selection_memory',
  localGlossarySelectedId: 'ao3_local_glossary_selected_id',
  localGlossaryEditMode: 'ao3_local_glossary_edit_mode',
  postReplaceSelectedId: POST_REPLACE_SELECTED_ID_KEY,
  postReplaceEditMode: POST_REPLACE_EDIT_MODE_KEY,
  fabManageMode: 'ao3_fab_manage_mode',
  fabManageGesture: 'ao3_fab_manage_gesture',
  formattingLastProp: 'formatting_last_prop',
  logModalFilter: 'ao3_log_modal_filter',
  exportLastFormat: 'ao3_export_last_format',
  exportLastAction: 'ao3_export_last_action',
  hasSwitchedToFullPageOnce: 'has_switched_to_full_page_once',
  cacheManageMode: 'ao3_cache_manage_mode',
} satisfies SectionKeys;

export const GLOSSARY_KEYS = {
  customGlossaries: CUSTOM_GLOSSARIES_KEY,
  metadata: GLOSSARY_METADATA_KEY,
  onlineOrder: ONLINE_GLOSSARY_ORDER_KEY,
  lastSelected: LAST_SELECTED_GLOSSARY_KEY,
} satisfies SectionKeys;

export const TEMPLATE_KEYS = {
  templates: 'ao3_export_templates',
  selected: 'ao3_export_selected_templates',
} satisfies SectionKeys;

export const CACHE_KEYS = {
  autoCleanupEnabled: 'ao3_cache_auto_cleanup_enabled',
  maxItems: 'ao3_cache_max_items',
  maxDays: 'ao3_cache_max_days',
} satisfies SectionKeys;

export const COLLAPSED_PREFIX_KEY = 'service_collapsed_';

/** Undefined members never reach the file. */
const sections: Record<BackupCategory, (categories: string[]) => unknown> = {
  staticKeys: () => readKeys(STATIC_KEYS),
  apiKeys: (categories) => readApiKeys(categories.includes('customServices')),
  modelSelections: readModelSelections,
  customServices: readCustomServices,
  glossaries: () => ({ onlineOrder: [], ...readMembers(GLOSSARY_KEYS) }),
  postReplace: () => ({ postReplaceRules: GM_getValue<unknown>(POST_REPLACE_RULES_KEY, []) }),
  aiParameters: readAiParameters,
  uiState: () => ({
    ...readMembers(UI_STATE_KEYS),
    serviceCollapsedStates: readCollapsedStates(),
  }),
  blockerSettings: () => readKeys(BLOCKER_KEYS),
  formatting: () => readKeys([FORMATTING_PROFILES_KEY, FORMATTING_SELECTED_ID_KEY]),
  fabActions: () =>
    GM_getValue<unknown>(GENERAL_KEYS.fab_actions, DEFAULT_CONFIG.GENERAL.fab_actions),
  exportTemplates: () => readMembers(TEMPLATE_KEYS),
  cacheSettings: () => ({ autoCleanupEnabled: true, ...readMembers(CACHE_KEYS) }),
};

/** Without a choice, everything. */
export async function exportAllData(
  selectedCategories: string[] = DATA_CATEGORIES.map(({ id }) => id),
): Promise<BackupFile> {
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

function readKeys(keys: string[]): Record<string, unknown> {
  return readMembers(Object.fromEntries(keys.map((key) => [key, key])));
}

function readMembers(members: SectionKeys): Record<string, unknown> {
  const values = Object.entries(members).map(([name, key]) => [name, GM_getValue(key)] as const);
  return Object.fromEntries(values.filter(([, value]) => value !== undefined));
}

function getCustomServices(): CustomService[] {
  return readUsable<CustomService[]>(CUSTOM_SERVICES_LIST_KEY) ?? [];
}

function readApiKeys(withCustomServices: boolean): Record<string, unknown> {
  const builtIn = Object.keys(engineMenuConfig).filter(
    (id) => engineMenuConfig[id]?.requiresApiKey,
  );
  const custom = withCustomServices ? getCustomServices().map(({ id }) => id) : [];
  const withKeys = custom.filter((id) => GM_getValue(`${id}_keys_string`) !== undefined);
  const ids = [...builtIn, ...withKeys];
  return readKeys(ids.flatMap((id) => [`${id}_keys_string`, `${id}_key_index`]));
}

function readModelSelections(): Record<string, unknown> {
  const keys = Object.entries(engineMenuConfig).flatMap(([id, { modelGmKey }]) =>
    modelGmKey ? [modelGmKey, `${id}_custom_model_mapping`] : [],
  );
  return readKeys(keys);
}

function readCustomServices(): unknown[] {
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
  const hasProfiles = Array.isArray(profiles) && profiles.length > 0;
  return hasProfiles ? { ...lastAction, [AI_PROFILES_KEY]: profiles } : lastAction;
}

function readCollapsedStates(): Record<string, unknown> {
  const ids = [...Object.keys(engineMenuConfig), ...getCustomServices().map(({ id }) => id)];
  return readMembers(Object.fromEntries(ids.map((id) => [id, COLLAPSED_PREFIX_KEY + id])));
}
