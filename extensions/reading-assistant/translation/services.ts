import { generalSettings } from '../core/general-settings.ts';
import { MODEL_LISTS } from './model-lists.ts';
import { type BuiltInServiceId, TRANSLATION_ADDRESSES } from './service-endpoints.ts';
import type {
  CustomService,
  EngineEndpoint,
  EngineMenuEntry,
  ProviderRecord,
  ServiceLimits,
} from './types.ts';

/** The menu row that starts a new service of the user's own; it translates nothing itself. */
export const ADD_NEW_CUSTOM_SERVICE_ID = 'add_new_custom';
export const CUSTOM_SERVICES_LIST_KEY = 'custom_services_list';
/** Followed by the id of a user's own service: the model chosen for it. */
export const ACTIVE_MODEL_PREFIX_KEY = 'active_model_for_';
/** Followed by the id too: the section of the service's settings that was last edited. */
export const LAST_SECTION_PREFIX_KEY = 'custom_service_last_action_';

const CUSTOM_ID_PREFIX = 'custom_';

const VALIDATION = {
  absolute_loss: 6,
  proportional_loss: 0.5,
  proportional_trigger_count: 6,
  catastrophic_loss: 3,
};

/**
 * The default row seeds the parameter profiles, from which every limit in force comes; of the other
 * rows only `VALIDATION` is read, when a profile's own thresholds are unreadable.
 */
const SERVICE_CONFIG: Record<string, ServiceLimits> & { default: ServiceLimits } = {
  default: {
    CHUNK_SIZE: 1600,
    PARAGRAPH_LIMIT: 8,
    LAZY_LOAD_ROOT_MARGIN: '400px 0px 1200px 0px',
    REQUEST_RATE: 0.5,
    REQUEST_CAPACITY: 1,
    VALIDATION,
  },
  google_translate: {
    CHUNK_SIZE: 4000,
    PARAGRAPH_LIMIT: 20,
    LAZY_LOAD_ROOT_MARGIN: '1200px 0px 10000px 0px',
    REQUEST_RATE: 5,
    REQUEST_CAPACITY: 20,
    VALIDATION,
  },
  bing_translator: {
    CHUNK_SIZE: 3000,
    PARAGRAPH_LIMIT: 15,
    LAZY_LOAD_ROOT_MARGIN: '1200px 0px 10000px 0px',
    REQUEST_RATE: 5,
    REQUEST_CAPACITY: 20,
    VALIDATION,
  },
};

const JSON_HEADERS = { 'Content-Type': 'application/json' };

const TRANS_ENGINES: Record<string, EngineEndpoint> & Record<BuiltInServiceId, EngineEndpoint> = {
  google_translate: {
    name: 'Google Translate',
    url_api: TRANSLATION_ADDRESSES.google_translate,
    method: 'POST',
    headers: { 'Content-Type': 'application/json+protobuf' },
  },
  bing_translator: {
    name: 'Microsoft Translator',
    url_api: TRANSLATION_ADDRESSES.bing_translator,
    method: 'POST',
    headers: JSON_HEADERS,
  },
  openai: createStandardApiConfig('OpenAI', TRANSLATION_ADDRESSES.openai),
  siliconflow: createStandardApiConfig('SiliconFlow', TRANSLATION_ADDRESSES.siliconflow),
  anthropic: { name: 'Anthropic', url_api: TRANSLATION_ADDRESSES.anthropic, method: 'POST' },
  zhipu_ai: createStandardApiConfig('Zhipu AI', TRANSLATION_ADDRESSES.zhipu_ai),
  deepseek_ai: createStandardApiConfig('DeepSeek', TRANSLATION_ADDRESSES.deepseek_ai),
  google_ai: {
    name: 'Google AI',
    url_api: TRANSLATION_ADDRESSES.google_ai,
    method: 'POST',
    headers: JSON_HEADERS,
  },
  groq_ai: createStandardApiConfig('Groq AI', TRANSLATION_ADDRESSES.groq_ai),
  together_ai: createStandardApiConfig('Together AI', TRANSLATION_ADDRESSES.together_ai),
  cerebras_ai: createStandardApiConfig('Cerebras', TRANSLATION_ADDRESSES.cerebras_ai),
  modelscope_ai: createStandardApiConfig('ModelScope', TRANSLATION_ADDRESSES.modelscope_ai),
};

/** The endpoint row of a service that speaks OpenAI's chat-completion protocol. */
function createStandardApiConfig(name: string, url_api: string): EngineEndpoint {
  return { name, url_api, method: 'POST', headers: JSON_HEADERS };
}

export const CONFIG = { SERVICE_CONFIG, TRANS_ENGINES };

/** Every service in the order in which the settings panel lists it. */
export const engineMenuConfig: Record<string, EngineMenuEntry> &
  Record<BuiltInServiceId, EngineMenuEntry> = {
  google_translate: { displayName: '谷歌翻译', requiresApiKey: false },
  bing_translator: { displayName: '微软翻译', requiresApiKey: false },
  anthropic: languageModels('Anthropic', 'anthropic_model', MODEL_LISTS.anthropic),
  cerebras_ai: languageModels('Cerebras', 'cerebras_model', MODEL_LISTS.cerebras_ai),
  deepseek_ai: languageModels('DeepSeek', 'deepseek_model', MODEL_LISTS.deepseek_ai),
  google_ai: languageModels('Google AI', 'google_ai_model', MODEL_LISTS.google_ai),
  groq_ai: languageModels('Groq AI', 'groq_model', MODEL_LISTS.groq_ai),
  modelscope_ai: languageModels('ModelScope', 'modelscope_model', MODEL_LISTS.modelscope_ai),
  openai: languageModels('OpenAI', 'openai_model', MODEL_LISTS.openai),
  siliconflow: languageModels('SiliconFlow', 'siliconflow_model', MODEL_LISTS.siliconflow),
  together_ai: languageModels('Together AI', 'together_model', MODEL_LISTS.together_ai),
  zhipu_ai: languageModels('Zhipu AI', 'zhipu_ai_model', MODEL_LISTS.zhipu_ai),
  [ADD_NEW_CUSTOM_SERVICE_ID]: { displayName: '自定义', requiresApiKey: false },
};

function languageModels(
  displayName: string,
  modelGmKey: string,
  modelMapping: Record<string, string>,
): EngineMenuEntry {
  return { displayName, modelGmKey, modelMapping, requiresApiKey: true };
}

/** The service in force for every translation. A user's own service need not exist any more. */
export function getValidEngineName(): string {
  const { service } = generalSettings;
  const id = service.read();
  const isValid = Object.hasOwn(engineMenuConfig, id) || id.startsWith(CUSTOM_ID_PREFIX);
  return isValid ? id : service.fallback;
}

/** Describes a service as it is set up now, or gives null when `id` names none that translates. */
export function getProviderById(id: string): ProviderRecord | null {
  return id.startsWith(CUSTOM_ID_PREFIX) ? getCustomProvider(id) : getBuiltInProvider(id);
}

function getBuiltInProvider(id: string): ProviderRecord | null {
  if (!Object.hasOwn(engineMenuConfig, id) || !Object.hasOwn(TRANS_ENGINES, id)) return null;
  const { displayName, modelGmKey, modelMapping = {} } = engineMenuConfig[id]!;
  const models = Object.keys(modelMapping);
  return {
    id,
    name: displayName,
    providerType: id,
    apiHost: TRANS_ENGINES[id]!.url_api,
    apiKey: getKeyText(id),
    models,
    selectedModel: modelGmKey ? getSelectedModel(modelGmKey, models) : null,
    isCustom: false,
  };
}

/** The translation services that the reader has added. A damaged store must not hide the rest. */
export function getCustomServices(): CustomService[] {
  const services = GM_getValue<(CustomService | null)[] | null>(CUSTOM_SERVICES_LIST_KEY, []);
  return Array.isArray(services) ? services.filter((service) => service !== null) : [];
}

function getCustomProvider(id: string): ProviderRecord | null {
  const service = getCustomServices().find((candidate) => candidate.id === id);
  if (!service) return null;
  const models = Array.isArray(service.models) ? service.models : [];
  return {
    id,
    name: service.name,
    providerType: 'openai-compatible',
    apiHost: service.url ?? '',
    apiKey: getKeyText(id),
    models,
    selectedModel: getSelectedModel(ACTIVE_MODEL_PREFIX_KEY + id, models),
    isCustom: true,
  };
}

function getKeyText(id: string): string {
  return GM_getValue(`${id}_keys_string`, '');
}

/** The chosen model need not be in `models`: it may come from a list that the service sent. */
function getSelectedModel(key: string, models: string[]): string | null {
  return GM_getValue<string | null>(key, models[0] ?? null);
}
