/** Records that the translation services, the request pipeline and their callers share. */

/** One row of the endpoint table. */
export interface EngineEndpoint {
  name: string;
  /** Full address; Google AI's still holds "{model}". */
  url_api: string;
  method: 'POST';
  headers?: Record<string, string>;
}

/** One row of the service menu. */
export interface EngineMenuEntry {
  displayName: string;
  /** Stored value that holds the chosen model. */
  modelGmKey?: string;
  /** Model id → label; the first one is the default model. */
  modelMapping?: Record<string, string>;
  requiresApiKey: boolean;
}

/** How many placeholders a reply may lose before it is refused. */
export interface ValidationThresholds {
  absolute_loss: number;
  proportional_loss: number;
  proportional_trigger_count: number;
  catastrophic_loss: number;
}

export interface ServiceLimits {
  /** Characters of source text in one batch. */
  CHUNK_SIZE: number;
  /** Units in one batch. */
  PARAGRAPH_LIMIT: number;
  LAZY_LOAD_ROOT_MARGIN: string;
  /** Requests per second. */
  REQUEST_RATE: number;
  /** Requests that may go out in one burst. */
  REQUEST_CAPACITY: number;
  VALIDATION: ValidationThresholds;
}

/** A service that the user added; it speaks OpenAI's chat-completion protocol. */
export interface CustomService {
  /** Begins with "custom_". */
  id: string;
  name: string;
  url: string;
  models: string[];
  /** The model list as typed. */
  modelsRaw?: string;
}

/** A service as its client sees it. */
export interface ProviderRecord {
  id: string;
  name: string;
  /** The service's id, or "openai-compatible" for one that the user added. */
  providerType: string;
  apiHost: string;
  /** The key text as typed; clients take their key through rotation instead. */
  apiKey: string;
  models: string[];
  selectedModel: string | null;
  isCustom: boolean;
}

export type ReasoningEffort = 'default' | 'low' | 'medium' | 'high';

export interface TranslationParams {
  system_prompt: string;
  user_prompt: string;
  temperature: number;
  /** Characters of source text in one batch. */
  chunk_size: number;
  /** Units in one batch. */
  para_limit: number;
  /** Requests per second. */
  request_rate: number;
  /** Requests that may go out in one burst. */
  request_capacity: number;
  lazy_load_margin: string;
  /** Four numbers in the order of `ValidationThresholds`, separated by commas. */
  validation_thresholds: string;
  reasoning_effort: ReasoningEffort;
}

/** A named set of parameters and the services that use it. */
export interface TranslationProfile {
  id: string;
  name: string;
  isProtected: boolean;
  /** Only machine-translation services use it, so it has no prompts to edit. */
  isTraditional?: boolean;
  services: string[];
  /** Stored values may lack a field; `ProfileManager.getParamsByEngine` completes them. */
  params: Partial<TranslationParams>;
}

export interface PromptPayload {
  systemPrompt: string;
  userPrompt: string;
  temperature: number;
  reasoningEffort: ReasoningEffort;
}

/** Answers true once the run that owns a request has been cancelled. */
export type CancellationCheck = () => boolean;

export interface TranslateOptions {
  isCancelled?: CancellationCheck;
  /** Source language; "auto" leaves it to the service. */
  knownFromLang?: string;
  /** Trace id of every log entry of the call. */
  reqId?: string;
  /** The caller has already taken a rate-limit token for the first attempt. */
  skipRateLimit?: boolean;
}

/** What a machine-translation request answers. */
export interface TranslatedSnippets {
  /** One translated markup text per paragraph, in request order. */
  snippets: string[];
  durationMs: number;
}

export interface MachineTranslationReply {
  /** One translated markup text per paragraph, in request order. */
  contentArray: string[];
  reasoning: '';
  meta: { durationMs: number };
}

export interface LanguageModelReply {
  /** The whole reply text. */
  content: string;
  /** The model's reasoning text, or empty. */
  reasoning: string;
  meta: {
    durationMs: number;
    model: string | null;
    promptTokens?: number;
    completionTokens?: number;
  };
}

/** Tell the two apart by `'contentArray' in reply`. */
export type ServiceReply = MachineTranslationReply | LanguageModelReply;

/** `content` is translated markup, or the message of a failure. */
export interface UnitResult {
  status: 'success' | 'error';
  content: string;
}
