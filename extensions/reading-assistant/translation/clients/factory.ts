/*
 * Picks the client class for a provider by its providerType and builds a new instance on each
 * call, as a client keeps the key and key count of its one attempt. A type without an entry is
 * logged as a warning and gets the OpenAI-compatible client.
 */
import { Logger } from '../../core/logger.ts';
import type { LanguageModelServiceId } from '../model-lists.ts';
import type { ProviderRecord } from '../types.ts';
import { AnthropicClient } from './anthropic.ts';
import type { BaseApiClient } from './base.ts';
import { GoogleAIClient } from './google-ai.ts';
import {
  CerebrasClient,
  DeepseekClient,
  GroqClient,
  OpenAICompatibleClient,
  SiliconFlowClient,
  TogetherClient,
  ZhipuClient,
} from './openai-compatible.ts';

type ClientClass = new (provider: ProviderRecord) => BaseApiClient;

/**
 * The Record type demands an entry for each service id, so adding an id without a client fails
 * type checking.
 */
const clientClasses: Record<LanguageModelServiceId | 'openai-compatible', ClientClass> = {
  'anthropic': AnthropicClient,
  'cerebras_ai': CerebrasClient,
  'deepseek_ai': DeepseekClient,
  'google_ai': GoogleAIClient,
  'groq_ai': GroqClient,
  'modelscope_ai': TogetherClient,
  'openai': OpenAICompatibleClient,
  'openai-compatible': OpenAICompatibleClient,
  'siliconflow': SiliconFlowClient,
  'together_ai': TogetherClient,
  'zhipu_ai': ZhipuClient,
};

/**
 * A map finds only its own entries, whereas indexing the object with an arbitrary string could hit
 * inherited names such as "constructor".
 */
const CLIENTS = new Map<string, ClientClass>(Object.entries(clientClasses));

export const ApiClientFactory = {
  create(provider: ProviderRecord): BaseApiClient {
    const { providerType } = provider;
    const Client = CLIENTS.get(providerType);
    if (Client) return new Client(provider);
    const message = `未找到服务类型 "${providerType}" 的特定客户端，回退到 OpenAI 兼容客户端`;
    Logger.warn('System', message);
    return new OpenAICompatibleClient(provider);
  },
};
