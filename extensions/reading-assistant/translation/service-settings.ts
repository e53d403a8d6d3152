/*
 * Declares the stored values that belong to translation services, each with its key, its fallback
 * and a guard for its shape. The keys for API keys and chosen models must be spelled as
 * `services.ts` reads them, or a setting would describe a value that nothing uses.
 */
import { AI_PROFILES_KEY } from '../core/defaults.ts';
import { Setting } from '../core/setting.ts';
import { flag, listOf, mapOf, record, text, textOrNumber } from '../core/value-guards.ts';
import {
  ACTIVE_MODEL_PREFIX_KEY,
  CUSTOM_SERVICES_LIST_KEY,
  engineMenuConfig,
  getCustomServices,
} from './services.ts';

const parameters = record(
  {},
  {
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
  },
);

/**
 * This list is built once, when the module loads. Menu entries without a `modelGmKey`, such as
 * machine translation and the row for adding a service, contribute nothing to it.
 */
export const serviceSettings: Setting[] = [
  new Setting(
    CUSTOM_SERVICES_LIST_KEY,
    [],
    listOf(record({ id: text }, { name: text, url: text, modelsRaw: text, models: listOf(text) })),
  ),
  new Setting(
    AI_PROFILES_KEY,
    [],
    listOf(
      record(
        { id: text, params: parameters },
        { name: text, services: listOf(text), isProtected: flag, isTraditional: flag },
      ),
    ),
  ),
  ...Object.entries(engineMenuConfig).flatMap(([id, { modelGmKey }]): Setting[] =>
    modelGmKey
      ? [
          new Setting(`${id}_keys_string`, '', text),
          new Setting(`${id}_custom_model_mapping`, {}, mapOf(text)),
          new Setting(modelGmKey, '', text),
        ]
      : [],
  ),
];

/** Those of the reader's own services that there are now. */
export function listOwnServiceSettings(): Setting[] {
  // Built anew on each call, because services can be added or removed while the program runs.
  return getCustomServices().flatMap(({ id }) => [
    new Setting(`${id}_keys_string`, '', text),
    new Setting(ACTIVE_MODEL_PREFIX_KEY + id, '', text),
  ]);
}
