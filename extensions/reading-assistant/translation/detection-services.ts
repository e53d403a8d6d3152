/** Asks a service for the language of a text. Every failure is logged and gives an empty answer. */
import { Logger } from '../core/logger.ts';
import { getNestedProperty } from '../core/nested-property.ts';
import type { GmRequestOptions } from '../core/userscript-interface.ts';
import { BatchQueue } from './batch-queue.ts';
import {
  DETECTION_ADDRESSES,
  MICROSOFT_TOKEN_ADDRESS,
  TENCENT_CLIENT_ID,
} from './service-endpoints.ts';
import { sendRequest } from './service-request.ts';

/** No service needs more of a text. */
export const LANG_DETECT_MAX_LENGTH = 400;

/**
 * The text is shortened before it is encoded, so the limit counts characters of the text itself,
 * and no percent escape is cut in half.
 */
export function apiGoogleLangdetect(text: string): Promise<string> {
  const url = DETECTION_ADDRESSES.google + encodeURIComponent(shorten(text));
  return detect('Google GTX', { url }, (reply) => getNestedProperty(reply, '2'));
}

export function apiBaiduLangdetect(text: string): Promise<string> {
  const request = {
    method: 'POST',
    url: DETECTION_ADDRESSES.baidu,
    headers: { 'Content-Type': 'application/x-www-form-urlencoded' },
    data: `query=${encodeURIComponent(shorten(text))}`,
  };
  return detect('Baidu', request, (reply) => {
    // Only the number 0 in `error` lets the language through; a reply without that field, or with
    // another value there, gives an empty answer.
    return getNestedProperty(reply, 'error') === 0 ? getNestedProperty(reply, 'lan') : '';
  });
}

export function apiTencentLangdetect(text: string): Promise<string> {
  const client_key = `browser-chrome-110.0.0-Mac OS-${TENCENT_CLIENT_ID}`;
  const request = {
    method: 'POST',
    url: DETECTION_ADDRESSES.tencent,
    headers: { 'Content-Type': 'application/json' },
    data: JSON.stringify({ header: { fn: 'text_analysis', client_key }, text: shorten(text) }),
  };
  return detect('Tencent', request, (reply) => getNestedProperty(reply, 'language'));
}

/**
 * One queue serves every call in this module, so that texts can share a request. The handler's
 * codes are matched to texts by position.
 */
const msBatchQueue = new BatchQueue(handleMicrosoftBatchDetect);

export async function apiMicrosoftLangdetect(text: string): Promise<string> {
  // A batch that failed as a whole comes back as an empty list, so a text may have no code; it
  // then gets the same empty answer as with the other services.
  return (await msBatchQueue.add(text)) ?? '';
}

/** Gives one code for each text, in order, or nothing at all. */
async function handleMicrosoftBatchDetect(texts: string[]): Promise<string[]> {
  Logger.info('Network', `语言检测 (Microsoft): 批量处理 ${texts.length} 段`);
  const token = await apiMsAuth();
  // Without a token the detection request is not sent at all, and the whole batch stays without
  // codes.
  if (!token) return [];
  const reply = await sendRequest({
    method: 'POST',
    url: DETECTION_ADDRESSES.microsoft,
    headers: { 'Content-Type': 'application/json', 'Authorization': `Bearer ${token}` },
    data: JSON.stringify(texts.map((text) => ({ Text: shorten(text) }))),
  });
  // A string stands for a request that got no reply, such as 'network' or 'timeout'; only past
  // this check is there a `responseText` to read.
  if (typeof reply === 'string') {
    Logger.error('Network', '语言检测 (Microsoft) 网络错误');
    return [];
  }
  try {
    // The status is not checked before parsing: an error reply whose JSON is an object fails the
    // array test below and is logged with its status. An item without a language becomes an empty
    // string instead of being dropped, since a shorter list would shift the codes of the texts
    // after it.
    const results: unknown = JSON.parse(reply.responseText);
    if (Array.isArray(results))
      return results.map((item) => toCode(getNestedProperty(item, 'language')));
    Logger.error('Network', '语言检测 (Microsoft) 解析失败', { status: reply.status });
  } catch (error) {
    Logger.error('Network', '语言检测 (Microsoft) JSON 错误', error);
  }
  return [];
}

/**
 * Asks for a new token on each call, thus once per batch. Any status but 200 counts as no token,
 * so the body of an error reply is never sent on as one.
 */
async function apiMsAuth(): Promise<string> {
  const reply = await sendRequest({ url: MICROSOFT_TOKEN_ADDRESS });
  return typeof reply !== 'string' && reply.status === 200 ? reply.responseText : '';
}

/**
 * Shared path of the services that are asked for one text at a time: sends the request, parses the
 * reply as JSON and lets `readCode` pick the language from it. `readCode` may return anything, as
 * `toCode` turns what is not a string into an empty answer.
 */
async function detect(
  service: string,
  request: GmRequestOptions,
  readCode: (reply: unknown) => unknown,
): Promise<string> {
  Logger.info('Network', `语言检测 (${service})`);
  const reply = await sendRequest(request);
  if (typeof reply === 'string') {
    Logger.error('Network', `语言检测 (${service}) 网络错误`);
    return '';
  }
  try {
    // Parsing and picking stand in the same `try`, so an exception from either ends in the log and
    // an empty answer.
    return toCode(readCode(JSON.parse(reply.responseText)));
  } catch (error) {
    Logger.error('Network', `语言检测 (${service}) 解析失败`, error);
    return '';
  }
}

function shorten(text: string): string {
  return text.slice(0, LANG_DETECT_MAX_LENGTH);
}

function toCode(value: unknown): string {
  return typeof value === 'string' ? value : '';
}
