/**
 * What the assistant's stored values may hold. Files come from other people and other versions, and
 * one value of a wrong kind could end every start from then on.
 */
import { AI_PROFILES_KEY, FORMATTING_PROFILES_KEY } from '../../core/defaults.ts';
import { Logger } from '../../core/logger.ts';
import { CUSTOM_SERVICES_LIST_KEY } from '../../translation/services.ts';

/** Gives what is usable of a value; undefined when nothing is. */
type Guard = (value: unknown) => unknown;

type Fields = Record<string, Guard>;

export function isRecord(value: unknown): value is Record<string, unknown> {
  return typeof value === 'object' && value !== null && !Array.isArray(value);
}

/** None when the value is no record. */
export function getMembers(value: unknown): Record<string, unknown> {
  return isRecord(value) ? value : {};
}

const only =
  (fits: (value: unknown) => boolean): Guard =>
  (value) =>
    fits(value) ? value : undefined;
const text = only((value) => typeof value === 'string');
const flag = only((value) => typeof value === 'boolean');
const index = only((value) => Number.isSafeInteger(value) && Number(value) >= 0);
const coordinate = only((value) => Number.isFinite(value));
const isTextOrNumber = (value: unknown): value is string | number =>
  typeof value === 'string' || Number.isFinite(value);
const textOrNumber = only(isTextOrNumber);
/** Some were stored as texts. */
const amount = only((value) => isTextOrNumber(value) && /^\d+(\.\d+)?$/.test(`${value}`));
const oneOf = (...values: unknown[]) => only((value) => values.includes(value));
/** Made anew by each installation. */
const nothing: Guard = () => undefined;

const listOf =
  (guard: Guard): Guard =>
  (value) =>
    Array.isArray(value) ? value.map(guard).filter((entry) => entry !== undefined) : undefined;

const mapOf =
  (guard: Guard): Guard =>
  (value) =>
    isRecord(value) ? pickUsable(value, () => guard) : undefined;

/** A record with all required fields. Optional ones of a wrong kind go, unknown ones stay. */
const record =
  (required: Fields, optional: Fields = {}): Guard =>
  (value) => {
    if (!isRecord(value)) return undefined;
    const guards = new Map(Object.entries({ ...required, ...optional }));
    const usable = pickUsable(value, (name) => guards.get(name));
    return Object.keys(required).every((name) => Object.hasOwn(usable, name)) ? usable : undefined;
  };

function pickUsable(
  value: Record<string, unknown>,
  getGuard: (name: string) => Guard | undefined,
): Record<string, unknown> {
  const fields = Object.entries(value).map(([name, field]) => {
    const guard = getGuard(name);
    return [name, guard ? guard(field) : field] as const;
  });
  return Object.fromEntries(fields.filter(([, field]) => field !== undefined));
}

const position = record(
  { x: coordinate, y: coordinate },
  { width: coordinate, height: coordinate },
);
const gestures = mapOf(text);
const templates = listOf(record({ id: text, css: text }, { name: text, isProtected: flag }));
const terms = mapOf(text);

const glossaryEntries = record(
  {},
  {
    terms,
    generalTerms: terms,
    multiPartTerms: terms,
    multiPartGeneralTerms: terms,
    forbiddenTerms: listOf(text),
    regexTerms: listOf(record({ pattern: text, replacement: text })),
  },
);

const glossaryMetadata = record(
  {},
  {
    maintainer: text,
    version: text,
    last_updated: text,
    last_imported: text,
    visibility: flag,
    feedback: text,
    enabled: flag,
  },
);

const formatParameters: Fields = {
  indentElements: listOf(text),
  fontSize: textOrNumber,
  letterSpacing: textOrNumber,
  lineHeight: textOrNumber,
  margins: textOrNumber,
};

const aiParameters: Fields = {
  system_prompt: text,
  user_prompt: text,
  temperature: textOrNumber,
  chunk_size: textOrNumber,
  para_limit: textOrNumber,
  request_rate: textOrNumber,
  request_capacity: textOrNumber,
  lazy_load_margin: text,
  validation_thresholds: text,
  reasoning_effort: text,
};

const guards: Record<string, Guard> = {
  translation_display_mode: oneOf('bilingual', 'translation_only'),
  ao3_translation_mode: oneOf('unit', 'full_page'),
  ao3_log_level: oneOf('ALL', 'INFO', 'WARN', 'ERROR', 'OFF'),
  ao3_log_auto_clear: amount,
  ao3_cache_max_items: amount,
  ao3_cache_max_days: amount,
  ao3_fab_position: position,
  ao3_panel_position: position,
  // Else no gesture would open the panel.
  ao3_fab_actions: record({ unit: gestures }, { full_page: gestures }),
  ao3_export_selection_memory: listOf(text),
  ao3_export_selected_formats: listOf(text),
  ao3_export_templates: record({}, { html: templates, epub: templates, pdf: templates }),
  ao3_export_selected_templates: mapOf(text),
  [CUSTOM_SERVICES_LIST_KEY]: listOf(
    record({ id: text }, { name: text, url: text, modelsRaw: text, models: listOf(text) }),
  ),
  [AI_PROFILES_KEY]: listOf(
    record(
      { id: text, params: record({}, aiParameters) },
      { name: text, services: listOf(text), isProtected: flag, isTraditional: flag },
    ),
  ),
  [FORMATTING_PROFILES_KEY]: listOf(
    record({ id: text, params: record({}, formatParameters) }, { name: text }),
  ),
  ao3_post_replace_rules: listOf(
    record({ id: text, content: text }, { name: text, enabled: flag }),
  ),
  ao3_custom_glossaries: listOf(
    record(
      { id: text },
      { name: text, sensitive: text, insensitive: text, forbidden: text, enabled: flag },
    ),
  ),
  ao3_imported_glossary: mapOf(glossaryEntries),
  ao3_glossary_metadata: mapOf(glossaryMetadata),
  ao3_online_glossary_order: listOf(text),
  ao3_glossary_raw_text_cache: nothing,
  ao3_glossary_rules_cache: nothing,
  ao3_glossary_state_version: nothing,
  ao3_github_status_cache: nothing,
  ao3_log_history: nothing,
  ao3_migration_version: nothing,
  bing_access_token: nothing,
};

/** For keys without a row above; the first one that fits holds. Unknown keys are harmless. */
const families: [keys: RegExp, guard: Guard][] = [
  [/^(enable|show|hide)_|^ao3_auto_translate$|^custom_url_first_save_done$/, flag],
  [/^(panel_has_been_opened|has_switched_to_full_page)_once$|^service_collapsed_/, flag],
  [/^ao3_(blocker_(enabled|show_reasons)|cache_auto_cleanup_enabled)$/, flag],
  [/^ao3_(cache_last|cache_schema|cache_cleanup|token_bucket|rate_limit)_|_key_lock$/, nothing],
  [/_keys_array$/, listOf(text)],
  [/_key_index$/, index],
  [/_custom_model_mapping$/, mapOf(text)],
  [/^ao3_blocker_|^custom_ai_(?!\w*(prompt|margin|thresholds)$)/, textOrNumber],
  // Keys, models, languages, and what was last chosen in the panel.
  [/_(keys_string|api_key|model|lang|detector|prompt|margin|thresholds|string)$/, text],
  [/^(transEngine$|active_model_for_|custom_service_last_action_|img_proxy_)/, text],
  [/_(selected_id|last_\w+|edit_mode|manage_\w+|modal_filter)$|_selected_glossary_url$/, text],
];

/** Gives what may be stored under a key. What is left out is logged. */
export function acceptValue<Value>(key: string, value: unknown): Value | undefined {
  const usable = getUsable(key, value);
  if (JSON.stringify(usable) !== JSON.stringify(value)) {
    Logger.warn('Data', `备份文件中 ${key} 的无效内容已忽略`);
  }
  return usable as Value | undefined;
}

/** Gives what is usable of a stored value, which may be damaged itself. */
export function readUsable<Value>(key: string): Value | undefined {
  return getUsable(key, GM_getValue(key)) as Value | undefined;
}

function getUsable(key: string, value: unknown): unknown {
  // JSON has no other way to say that there is nothing.
  if (value === undefined || value === null) return undefined;
  const guard = Object.hasOwn(guards, key)
    ? guards[key]
    : families.find(([keys]) => keys.test(key))?.[1];
  return guard ? guard(value) : value;
}
