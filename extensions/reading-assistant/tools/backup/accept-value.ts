/**
 * What the assistant's stored values may hold. Files come from other people and other versions, and
 * one value of a wrong kind could end every start from then on.
 */
import { allSettings } from '../../all-settings.ts';
import { Logger } from '../../core/logger.ts';
import {
  flag,
  index,
  listOf,
  mapOf,
  record,
  text,
  textOrNumber,
  type Guard,
} from '../../core/value-guards.ts';
import { IMPORTED_GLOSSARY_KEY } from '../../translation/glossary/stores.ts';
import { panelState } from './panel-state.ts';

/** Made anew by each installation. */
const nothing: Guard = () => undefined;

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

const rows = [
  ...allSettings,
  ...Object.values(panelState),
  { key: IMPORTED_GLOSSARY_KEY, accept: mapOf(glossaryEntries) },
];
const guards = new Map(rows.map(({ key, accept }) => [key, accept]));

/** For keys that are no setting, or name a service; the first one that fits holds. */
const families: [keys: RegExp, guard: Guard][] = [
  [/^ao3_glossary_(raw_text_cache|rules_cache|state_version)$|^bing_access_token$/, nothing],
  [/^ao3_(github_status_cache|log_history|migration_version|slow_expressions)$/, nothing],
  [/^ao3_(cache_last|cache_schema|cache_cleanup|token_bucket|rate_limit)_|_key_lock$/, nothing],
  [/^service_collapsed_/, flag],
  [/_keys_array$/, listOf(text)],
  [/_key_index$/, index],
  [/_custom_model_mapping$/, mapOf(text)],
  [/^custom_ai_(?!\w*(prompt|margin|thresholds)$)/, textOrNumber],
  [/_(keys_string|api_key|model|prompt|margin|thresholds|string)$/, text],
  [/^(active_model_for_|custom_service_last_action_)/, text],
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
  const guard = guards.get(key) ?? families.find(([keys]) => keys.test(key))?.[1];
  // Nothing reads an unknown key.
  return guard ? guard(value) : value;
}
