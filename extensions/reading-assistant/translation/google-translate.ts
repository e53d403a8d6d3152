/** The Google Translate web service. It is called with the web key of its own public page script. */
import { Logger } from '../core/logger.ts';
import { getNestedProperty } from '../core/nested-property.ts';
import { maskProtectedTags, unmaskProtectedTags } from './protected-tags.ts';
import { GOOGLE_KEY_SCRIPT_ADDRESS } from './service-endpoints.ts';
import {
  getFailureType,
  sendLoggedRequest,
  sendRequest,
  TRADITIONAL_REQUEST_TIMEOUT,
} from './service-request.ts';
import { TranslationError } from './translation-error.ts';
import type { EngineEndpoint, TranslatedSnippets } from './types.ts';

const KEY_LIFETIME_MS = 20 * 60 * 1000;
const KEY_IN_SCRIPT = /(["'])x-goog-api-key\1\s*:\s*(["'])([\w-]{39})\2/i;

const TRANSPORT_MESSAGES = { network: '网络请求错误', timeout: '请求超时' };

export const GoogleTranslateHelper = {
  /** The web key. */
  translateAuth: undefined as string | undefined,
  /** When the key script was last asked for, on the page's own clock. */
  lastRequestAuthTime: undefined as number | undefined,
  authPromise: undefined as Promise<void> | undefined,

  /** Looks for the key if none was looked for lately. A key that is known stays until another is found. */
  findAuth(): Promise<void> {
    if (this.authPromise) return this.authPromise;
    const now = performance.now();
    const isFresh = now - (this.lastRequestAuthTime ?? -Infinity) <= KEY_LIFETIME_MS;
    if (isFresh) return Promise.resolve();
    this.lastRequestAuthTime = now;
    this.authPromise = fetchKey()
      .then((key) => {
        this.translateAuth = key ?? this.translateAuth;
      })
      .finally(() => {
        this.authPromise = undefined;
      });
    return this.authPromise;
  },
};

async function fetchKey(): Promise<string | undefined> {
  const reply = await sendRequest({ url: GOOGLE_KEY_SCRIPT_ADDRESS });
  if (typeof reply === 'string') {
    // Once the network is back, the next translation looks again.
    GoogleTranslateHelper.lastRequestAuthTime = undefined;
    if (GoogleTranslateHelper.translateAuth) return undefined;
    throw new TranslationError(TRANSPORT_MESSAGES[reply], { type: reply });
  }
  if (reply.status !== 200) return undefined;
  return KEY_IN_SCRIPT.exec(reply.responseText)?.[3];
}

/** Each snippet is the translated outer markup of a unit. */
export async function _handleGoogleRequest(
  { url_api: url, method, headers }: EngineEndpoint,
  units: Element[],
  fromLang: string,
  toLang: string,
  traceId: string,
): Promise<TranslatedSnippets> {
  await GoogleTranslateHelper.findAuth();
  const key = GoogleTranslateHelper.translateAuth;
  if (!key) throw new TranslationError('无法获取谷歌翻译的授权凭证', { type: 'api_error' });
  const texts = units.map((unit) => maskProtectedTags(unit.outerHTML));
  Logger.info(
    'Network',
    '发起请求: 谷歌翻译',
    { url, fromLang, toLang, count: units.length },
    traceId,
  );

  const start = performance.now();
  const reply = await sendLoggedRequest(
    {
      method,
      url,
      headers: { ...headers, 'X-goog-api-key': key },
      data: JSON.stringify([[texts, fromLang, toLang], 'te']),
      responseType: 'json',
      timeout: TRADITIONAL_REQUEST_TIMEOUT,
    },
    traceId,
  );
  const durationMs = Math.round(performance.now() - start);
  if (typeof reply === 'string') {
    throw new TranslationError(TRANSPORT_MESSAGES[reply], { type: reply });
  }
  const { status, statusText, response } = reply;
  if (status !== 200) {
    throw new TranslationError(`谷歌翻译 API 错误 (代码: ${status}): ${statusText}`, {
      type: getFailureType(status),
    });
  }
  const translations = getNestedProperty(response, '0');
  if (!Array.isArray(translations)) {
    throw new TranslationError('从谷歌翻译接口返回的响应结构无效');
  }
  const snippets = translations.map((text) => unmaskProtectedTags(String(text ?? '')));
  return { snippets, durationMs };
}
