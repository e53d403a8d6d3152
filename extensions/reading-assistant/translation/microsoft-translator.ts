/** Microsoft Translator, called with the short-lived token that it hands to browsers. */
import { Logger } from '../core/logger.ts';
import { getNestedProperty } from '../core/nested-property.ts';
import { PageNotes } from '../core/page-notes.ts';
import { MICROSOFT_TOKEN_ADDRESS } from './service-endpoints.ts';
import {
  getFailureType,
  sendLoggedRequest,
  sendRequest,
  TRADITIONAL_REQUEST_TIMEOUT,
} from './service-request.ts';
import { TranslationError } from './translation-error.ts';
import type { EngineEndpoint, TranslatedSnippets } from './types.ts';

const TOKEN_KEY = 'bing_access_token';
/** A token must hold for as long as a request may take. */
const SHORTEST_TOKEN_LIFE_MS = 60_000;

const USER_AGENT =
  'Mozilla/5.0 (Windows NT 10.0; Win64; x64) AppleWebKit/537.36 (KHTML, like Gecko) Chrome/120.0.0.0 Safari/537.36';

/** Language codes that Microsoft spells differently. */
const BING_LANG_CODE_MAP: Record<string, string> = {
  'zh-CN': 'zh-Hans',
  'zh-TW': 'zh-Hant',
  'yue': 'yue',
  'auto': 'auto-detect',
};

/**
 * The keys are the two strings that a request gives in place of a reply when the transport fails.
 */
const TRANSPORT_MESSAGES = { network: 'Network Error', timeout: 'Timeout' };

export const BingTranslateHelper = {
  authPromise: undefined as Promise<string> | undefined,

  /** Gives the stored token while it holds, else a new one. */
  getToken(): Promise<string> {
    // Calls made while a token is being fetched share that request.
    if (this.authPromise) return this.authPromise;
    const stored = PageNotes.read(TOKEN_KEY, '');
    // A token with 30 seconds left is replaced, one with 10 minutes left is used again. With
    // nothing stored the expiry reads as 0, which leads to a fetch as well.
    if (getJwtExpiration(stored) > Date.now() + SHORTEST_TOKEN_LIFE_MS) {
      return Promise.resolve(stored);
    }
    // The promise is cleared after a failure too; otherwise every later call would get the same
    // rejection.
    this.authPromise = this.fetchToken().finally(() => {
      this.authPromise = undefined;
    });
    return this.authPromise;
  },

  async fetchToken(): Promise<string> {
    const headers = { 'User-Agent': USER_AGENT };
    const reply = await sendRequest({ url: MICROSOFT_TOKEN_ADDRESS, headers });
    if (typeof reply === 'string') {
      throw new TranslationError(TRANSPORT_MESSAGES[reply], { type: reply });
    }
    // An empty body counts as a failure, so that no empty token is stored.
    if (reply.status !== 200 || !reply.responseText) {
      throw new TranslationError('Failed to fetch Bing token', { type: 'network' });
    }
    PageNotes.write(TOKEN_KEY, reply.responseText);
    return reply.responseText;
  },

  clearToken(): void {
    PageNotes.remove(TOKEN_KEY);
  },
};

/** Milliseconds when a JSON Web Token expires; 0 when it cannot be read. */
export function getJwtExpiration(token: string): number {
  try {
    // The payload is the second of the parts between dots. It is in the URL-safe Base64 alphabet,
    // which atob does not accept, so two characters are mapped back first.
    const payload = token.split('.')[1]!.replaceAll('-', '+').replaceAll('_', '/');
    const { exp }: { exp?: unknown } = JSON.parse(atob(payload));
    // The token counts in seconds, Date.now() in milliseconds.
    return typeof exp === 'number' ? exp * 1000 : 0;
  } catch {
    // What cannot be read is replaced like a token that has expired.
    return 0;
  }
}

/** Each snippet is the translated inner markup of a unit. */
export async function _handleBingRequest(
  { url_api, method, headers }: EngineEndpoint,
  units: Element[],
  fromLang: string,
  toLang: string,
  traceId: string,
): Promise<TranslatedSnippets> {
  // The token comes before the clock is started, so durationMs leaves out the time spent fetching
  // it.
  const token = await BingTranslateHelper.getToken();
  const from = toMicrosoftCode(fromLang);
  const to = toMicrosoftCode(toLang);
  // Without a "from" parameter the service detects the source language itself.
  const source = from === 'auto-detect' ? '' : `&from=${from}`;
  const url = `${url_api}&to=${to}${source}&textType=html`;
  Logger.info('Network', '发起请求: 微软翻译', { url, from, to, count: units.length }, traceId);

  const start = performance.now();
  const reply = await sendLoggedRequest(
    {
      method,
      url,
      headers: { ...headers, 'Authorization': `Bearer ${token}`, 'User-Agent': USER_AGENT },
      data: JSON.stringify(units.map((unit) => ({ text: unit.innerHTML }))),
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
  // This comes before the general status check because the stored token must go: its expiry may
  // still look good, and getToken would hand it out again on the next try.
  if (status === 401) {
    Logger.warn('Network', '微软翻译 Token 过期，清理 Token 并触发重试', null, traceId);
    BingTranslateHelper.clearToken();
    throw new TranslationError('Bing Token Expired', { type: 'auth_error' });
  }
  if (status !== 200) {
    throw new TranslationError(`Microsoft API Error: ${status} ${statusText}`, {
      type: getFailureType(status),
    });
  }
  return { snippets: readSnippets(response), durationMs };
}

/**
 * Codes that are not in the map, such as "fr", are passed on unchanged.
 */
function toMicrosoftCode(language: string): string {
  return BING_LANG_CODE_MAP[language] ?? language;
}

/**
 * Takes the first translation of each item, in the order of the reply. One item without a text
 * fails the whole batch, so that snippets cannot shift against their units. A reply that is no
 * array becomes a single undefined and fails the same check.
 */
function readSnippets(reply: unknown): string[] {
  const texts = Array.isArray(reply)
    ? reply.map((item) => getNestedProperty(item, 'translations[0].text'))
    : [undefined];
  if (texts.every((text) => typeof text === 'string')) return texts;
  throw new TranslationError('Invalid response format', { type: 'invalid_json' });
}
