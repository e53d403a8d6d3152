import { Logger } from '../../core/logger.ts';
import type { GmResponse } from '../../core/userscript-interface.ts';
import { _getApiKeyForService } from '../api-keys.ts';
import { AI_REQUEST_TIMEOUT, sendLoggedRequest } from '../service-request.ts';
import { TranslationError } from '../translation-error.ts';
import type { LanguageModelReply, PromptPayload, ProviderRecord } from '../types.ts';
import { addServiceMessage, describeServiceError, type ErrorTable } from './service-errors.ts';

/** What a successful answer holds, whatever the service. */
export interface ParsedReply {
  content: string;
  /** Why the service will not translate the text, in its own words. */
  refusal?: string;
  reasoning: string;
  promptTokens?: number;
  completionTokens?: number;
}

const TRANSPORT_FAILURES = {
  network: { message: '网络请求错误', logged: '网络请求发生底层错误' },
  timeout: { message: '请求超时', logged: '请求超时' },
};

/** Makes one attempt at translating a batch. Every attempt has a client of its own. */
export abstract class BaseApiClient {
  protected readonly provider: ProviderRecord;
  /** Empty when the service has none. */
  protected usedApiKey = '';
  #totalKeys = 0;

  protected abstract readonly errorTable: ErrorTable;

  constructor(provider: ProviderRecord) {
    this.provider = provider;
  }

  protected abstract _buildHeaders(): Record<string, string>;
  protected abstract _buildBody(payload: PromptPayload): object;
  protected abstract _parseResponse(reply: unknown): ParsedReply;

  protected _buildAddress(): string {
    const { name, apiHost } = this.provider;
    if (apiHost) return apiHost;
    throw new TranslationError(`服务 "${name}" 未配置接口地址 (API Host)。`, {
      type: 'fatal_error',
    });
  }

  async translate(payload: PromptPayload, traceId = 'Unknown'): Promise<LanguageModelReply> {
    const start = performance.now();
    const { key, totalKeys } = await _getApiKeyForService(this.provider);
    this.usedApiKey = key;
    this.#totalKeys = totalKeys;
    const request = {
      method: 'POST',
      url: this._buildAddress(),
      headers: this._buildHeaders(),
      data: JSON.stringify(this._buildBody(payload)),
      timeout: AI_REQUEST_TIMEOUT,
    };
    const { name, selectedModel: model } = this.provider;
    Logger.info('Network', `发起请求: ${name}`, { model }, traceId);

    const response = await sendLoggedRequest(request, traceId);
    const durationMs = Math.round(performance.now() - start);
    if (typeof response === 'string') {
      const { message, logged } = TRANSPORT_FAILURES[response];
      Logger.error('Network', logged, null, traceId);
      throw new TranslationError(message, { type: response, usedKey: key || undefined });
    }
    const reply = this.#parseReply(response, traceId);
    if (response.status !== 200) throw this._normalizeError(response, reply);
    const { content, refusal, reasoning, promptTokens, completionTokens } = this.#readReply(reply);
    if (refusal) {
      const details = { type: 'content_error' } as const;
      throw new TranslationError(addServiceMessage('API 未返回有效文本。', refusal), details);
    }
    if (content.trim() === '') throw new TranslationError('API 未返回有效文本。');
    return { content, reasoning, meta: { durationMs, model, promptTokens, completionTokens } };
  }

  /** Error replies are JSON too; what is not comes from something between here and the service. */
  #parseReply({ status, responseText: text }: GmResponse, traceId: string): unknown {
    try {
      return JSON.parse(text);
    } catch (error) {
      // A server that is down has its gateway answer with a page.
      if (status >= 500) return undefined;
      Logger.error('Network', 'JSON 解析失败', { responseTextSnippet: text }, traceId);
      throw new TranslationError(
        'API 响应不是有效的 JSON 格式。这可能由网络防火墙(WAF/CDN)拦截导致。',
        { type: 'invalid_json', cause: error },
      );
    }
  }

  #readReply(reply: unknown): ParsedReply {
    try {
      return this._parseResponse(reply);
    } catch (error) {
      const { type, message } = error as TranslationError;
      throw new TranslationError(`解析响应失败: ${message}`, { type, cause: error });
    }
  }

  protected _normalizeError(
    response: { status: number; statusText: string },
    reply: unknown,
  ): TranslationError {
    const { name } = this.provider;
    const { type, message } = describeServiceError(this.errorTable, name, response, reply);
    // Without another key to turn to there is no point in trying again.
    const isFatal = type === 'auth_error' && this.#totalKeys <= 1;
    return new TranslationError(this.#hideKey(message), {
      type: isFatal ? 'fatal_error' : type,
      originalType: isFatal ? type : undefined,
      usedKey: this.usedApiKey || undefined,
    });
  }

  /** Error texts are shown, and some repeat the key or the address that holds it. */
  #hideKey(text: string): string {
    if (!this.usedApiKey) return text;
    return text
      .replaceAll(this.usedApiKey, '***')
      .replaceAll(encodeURIComponent(this.usedApiKey), '***');
  }
}
