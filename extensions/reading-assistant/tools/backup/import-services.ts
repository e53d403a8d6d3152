/*
 * Brings services, API keys, general settings and model choices from a backup into the run's
 * store. importCustomServices must run before importStaticKeys, because it fills serviceIds, by
 * which the chosen service is translated to its present id. Values of a service are stored under
 * keys built from that id, so the id is settled before its model and API keys are written.
 */
import { generalSettings } from '../../core/general-settings.ts';
import { splitApiKeys } from '../../core/split-api-keys.ts';
import { getMembers } from '../../core/value-guards.ts';
import {
  ACTIVE_MODEL_PREFIX_KEY,
  ADD_NEW_CUSTOM_SERVICE_ID,
  CUSTOM_SERVICES_LIST_KEY,
  engineMenuConfig,
  LAST_SECTION_PREFIX_KEY,
} from '../../translation/services.ts';
import type { CustomService } from '../../translation/types.ts';
import { acceptValue } from './accept-value.ts';
import type { DraftStore } from './draft-store.ts';
import type { ImportRun, ImportSection } from './import-run.ts';
import { createId, generateUniqueName, mergeApiKeys } from './merge-rules.ts';

type ServiceEntry = Partial<CustomService> & {
  id: string;
  selectedModel?: unknown;
  lastAction?: unknown;
  /** Of earlier versions. */
  apiKey?: unknown;
};

export const importCustomServices: ImportSection = (run) => {
  const { data, store, isOverwrite, serviceIds, log } = run;
  const stored = store.readList<CustomService>(CUSTOM_SERVICES_LIST_KEY);
  const services = isOverwrite ? [] : [...stored];
  const entries = acceptValue<ServiceEntry[]>(CUSTOM_SERVICES_LIST_KEY, data.customServices) ?? [];
  let merged = 0;
  for (const entry of entries) {
    // When merging, the address identifies a service. The search includes services just added, so
    // two entries of the file with one address become one. When overwriting, -1 makes known
    // undefined and every entry is created.
    const index = isOverwrite ? -1 : services.findIndex(({ url }) => url === (entry.url ?? ''));
    const known = services[index];
    if (known) {
      // Stored models come first: [a, b] and [b, c] give [a, b, c]. Name, address and id stay as
      // stored.
      const models = [...new Set([...getModels(known), ...getModels(entry)])];
      services[index] = { ...known, models, modelsRaw: models.join(', ') };
      merged++;
    } else {
      services.push(createService(entry, services, isOverwrite ? stored : undefined));
    }
    const { id } = known ?? services.at(-1)!;
    serviceIds.set(entry.id, id);
    if (!known) {
      const modelKey = ACTIVE_MODEL_PREFIX_KEY + id;
      // An overwriting import can reuse a stored id, whose old model choice would otherwise
      // remain.
      if (!store.restore(modelKey, entry.selectedModel)) store.delete(modelKey);
      store.restore(LAST_SECTION_PREFIX_KEY + id, entry.lastAction);
    }
    importKeysOf(run, entry, id, known !== undefined);
  }
  store.write(CUSTOM_SERVICES_LIST_KEY, services);
  const added = entries.length - merged;
  if (added > 0) log.push(`新增 ${added} 个自定义服务`);
  if (merged > 0) log.push(`合并 ${merged} 个自定义服务`);
};

function createService(
  entry: ServiceEntry,
  services: CustomService[],
  /** Those that it and the others of the file replace. */
  replaced?: CustomService[],
): CustomService {
  const { name = '', url = '' } = entry;
  // The reader's choice, keys and cached translations go by the id.
  const sameAddress = replaced?.find(
    (service) => service.url === url && !services.some(({ id }) => id === service.id),
  );
  const names = services.map((service) => service.name);
  const models = getModels(entry);
  // A stored id is reused only once: of two entries with the same address, the second gets a new
  // id. A name that is taken gets a number when merging, as in 'X (1)', but stays as it is when
  // replacing.
  return {
    id: sameAddress?.id ?? createId('custom_imp_', services),
    name: replaced ? name : generateUniqueName(name, names),
    url,
    modelsRaw: models.join(', '),
    models,
  };
}

function getModels({ models = [], modelsRaw = '' }: Partial<CustomService>): string[] {
  return models.length > 0 ? models : splitApiKeys(modelsRaw);
}

function importKeysOf(
  { data, store, categories, isOverwrite }: ImportRun,
  entry: ServiceEntry,
  id: string,
  isKnown: boolean,
): void {
  if (!categories.includes('apiKeys') || !data.apiKeys) return;
  const keys = getMembers(data.apiKeys);
  const key = `${id}_keys_string`;
  // With ||, an empty key text falls back to the entry's own apiKey too.
  const imported = acceptValue<string>(key, keys[`${entry.id}_keys_string`] || entry.apiKey);
  if (imported !== undefined) {
    writeKeys(store, id, isOverwrite ? imported : mergeApiKeys(store.read(key), imported));
  }
  // A service that was there already keeps its stored index.
  if (!isKnown) store.restore(`${id}_key_index`, keys[`${entry.id}_key_index`]);
}

/**
 * The text and the array must hold the same keys, so both are written here together.
 */
function writeKeys(store: DraftStore, id: string, text: string): void {
  store.write(`${id}_keys_string`, text);
  store.write(`${id}_keys_array`, splitApiKeys(text));
}

export const importStaticKeys: ImportSection = ({ data, store, isOverwrite, serviceIds, log }) => {
  const defaults = new Map<string, unknown>(
    Object.values(generalSettings).map(({ key, fallback }) => [key, fallback]),
  );
  let isChanged = false;
  for (const [key, value] of Object.entries(getMembers(data.staticKeys))) {
    const stored = store.read(key);
    // When merging, a stored value gives way only if it equals its default. A key without a known
    // default keeps whatever is stored.
    if (!isOverwrite && stored !== undefined && stored !== defaults.get(key)) continue;
    const localId = key === generalSettings.service.key ? serviceIds.get(value) : undefined;
    if (store.restore(key, localId ?? value)) isChanged = true;
  }
  if (isChanged) log.push('基础设置已更新');
};

/** Those of the built-in services. */
export const importApiKeys: ImportSection = ({ data, store, isOverwrite, log }) => {
  const keys = getMembers(data.apiKeys);
  let isChanged = false;
  for (const id of Object.keys(engineMenuConfig)) {
    if (id === ADD_NEW_CUSTOM_SERVICE_ID) continue;
    // Clearing first makes the read below return undefined, so the file's keys stand alone, and a
    // service without keys in the file ends up with none.
    if (isOverwrite) {
      for (const name of ['keys_string', 'keys_array', 'key_index']) store.delete(`${id}_${name}`);
    }
    const key = `${id}_keys_string`;
    const stored = store.read<string>(key);
    const imported = acceptValue<string>(key, keys[key]);
    if (imported === undefined) continue;
    const merged = mergeApiKeys(stored, imported);
    if (merged === stored) continue;
    writeKeys(store, id, merged);
    isChanged = true;
  }
  if (isChanged) log.push('内置服务 API Key 已更新');
};

export const importModelSelections: ImportSection = ({ data, store, isOverwrite, log }) => {
  // The filter also does the storing: restore runs last, only for keys that may be written, and
  // its result decides what counts as restored.
  const restored = Object.entries(getMembers(data.modelSelections)).filter(
    ([key, value]) => (isOverwrite || store.read(key) === undefined) && store.restore(key, value),
  );
  if (restored.some(([key]) => key.endsWith('_custom_model_mapping'))) {
    log.push('内置服务自定义模型已导入');
  }
};
