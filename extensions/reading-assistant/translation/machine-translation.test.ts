/*
 * Runs both translation handlers against stubbed requests, from getting the credential to reading
 * the snippets. Each handler must first have a key or token, so the tests either let it be fetched
 * or put one in place to reach the translation request itself. Google's credential lives on a
 * shared helper object, Microsoft's in the stubbed value store.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { Logger } from '../core/logger.ts';
import { stubValueStore } from '../core/stub-value-store.ts';
import { _handleGoogleRequest, GoogleTranslateHelper } from './google-translate.ts';
import { _handleBingRequest, getJwtExpiration } from './microsoft-translator.ts';
import { GOOGLE_KEY_SCRIPT_ADDRESS, MICROSOFT_TOKEN_ADDRESS } from './service-endpoints.ts';
import { CONFIG } from './services.ts';
import { type StubReply, stubRequests } from './stub-request.ts';

const { google_translate: google, bing_translator: microsoft } = CONFIG.TRANS_ENGINES;
/**
 * Plain objects suffice, as the handlers read only markup: the outer one for Google, the inner one
 * for Microsoft.
 */
const units = [
  { outerHTML: '<p>a <code>b</code></p>', innerHTML: 'a <code>b</code>' },
] as unknown as Element[];

beforeEach(() => {
  Logger.config.level = 'OFF';
});

describe('Google Translate', () => {
  // Padded to 39 characters, the length that the key pattern demands.
  const key = 'AIzaSy'.padEnd(39, '-x');

  beforeEach(() => {
    vi.useFakeTimers();
    vi.advanceTimersByTime(1);
    // The helper is shared by all tests, so a key or time left by one would change the next. Its
    // pending promise clears itself.
    Object.assign(GoogleTranslateHelper, {
      translateAuth: undefined,
      lastRequestAuthTime: undefined,
    });
    // Vitest runs a function returned from beforeEach as cleanup after the test.
    return () => vi.useRealTimers();
  });

  const translate = () => _handleGoogleRequest(google, units, 'auto', 'zh-CN', 'trace');

  test('two batches share one look for the key', async () => {
    const requests = stubRequests(({ url }) =>
      url === GOOGLE_KEY_SCRIPT_ADDRESS
        ? { body: `x={"X-Goog-Api-Key" : '${key}'}` }
        : { body: [['<p>甲 <y-tr-code>b</y-tr-code></p>'], ['en']] },
    );
    // Both calls start before any reply arrives, so the second finds the first one's pending
    // promise and waits for it.
    const replies = await Promise.all([translate(), translate()]);
    expect(replies.map(({ snippets }) => snippets)).toEqual([
      ['<p>甲 <code>b</code></p>'],
      ['<p>甲 <code>b</code></p>'],
    ]);
    expect(requests.map(({ url }) => url)).toEqual([
      GOOGLE_KEY_SCRIPT_ADDRESS,
      google.url_api,
      google.url_api,
    ]);
    // The code element travels under a masked name, and the snippets above have its own name back.
    expect(requests[1]).toMatchObject({
      headers: { 'Content-Type': 'application/json+protobuf', 'X-goog-api-key': key },
      data: '[[["<p>a <y-tr-code>b</y-tr-code></p>"],"auto","zh-CN"],"te"]',
    });
  });

  const message = '无法获取谷歌翻译的授权凭证';

  // The time of a look is noted before its result is known, so a fruitless look counts too. At
  // exactly 20 minutes it is still fresh; one millisecond later it is not.
  test('a look that finds no key is repeated after 20 minutes', async () => {
    const requests = stubRequests(() => ({ body: 'No key' }));
    await expect(translate()).rejects.toThrow(message);
    vi.advanceTimersByTime(20 * 60_000);
    await expect(translate()).rejects.toThrow(message);
    expect(requests).toHaveLength(1);
    vi.advanceTimersByTime(1);
    await expect(translate()).rejects.toThrow(message);
    expect(requests).toHaveLength(2);
  });

  // A transport failure clears the noted time, so the second call sends its own request.
  test('a look without a network is repeated at once', async () => {
    const requests = stubRequests(() => 'network');
    await expect(translate()).rejects.toThrow('网络请求错误');
    await expect(translate()).rejects.toThrow('网络请求错误');
    expect(requests).toHaveLength(2);
  });

  // The error for a malformed structure is thrown without a type, hence the undefined.
  test.each<[StubReply, string | undefined, string]>([
    [{ status: 400 }, 'content_error', '谷歌翻译 API 错误 (代码: 400): Status text'],
    [{ status: 503 }, 'api_error', '谷歌翻译 API 错误 (代码: 503): Status text'],
    [{ body: '<h1>Busy' }, undefined, '从谷歌翻译接口返回的响应结构无效'],
    ['network', 'network', '网络请求错误'],
    ['timeout', 'timeout', '请求超时'],
  ])('answering %j fails', async (reply, type, message) => {
    // With a known key and a fresh time no key request is sent, so the stubbed reply goes to the
    // translation.
    GoogleTranslateHelper.translateAuth = key;
    GoogleTranslateHelper.lastRequestAuthTime = performance.now();
    stubRequests(() => reply);
    await expect(translate()).rejects.toMatchObject({ message, type });
  });
});

describe('Microsoft Translator', () => {
  // The expiry is in seconds, and the padding is taken off, as in real JSON Web Tokens.
  const createToken = (secondsLeft: number) =>
    `head.${btoa(JSON.stringify({ exp: Date.now() / 1000 + secondsLeft, n: '??>>' })).replaceAll('=', '')}.sign`;
  const reply = { body: [{ translations: [{ text: '甲' }] }] };

  const translate = () => _handleBingRequest(microsoft, units, 'auto', 'zh-CN', 'trace');

  // Thirty seconds are less than the minute a token must still hold, and text without a dot has no
  // payload to read, so both are replaced. Ten minutes are enough.
  test.each([
    { stored: createToken(30), fetched: 1 },
    { stored: 'no token', fetched: 1 },
    { stored: createToken(600), fetched: 0 },
  ])('fetches $fetched new tokens when $stored is stored', async ({ stored, fetched }) => {
    const store = stubValueStore({ bing_access_token: stored });
    const token = createToken(600);
    const requests = stubRequests(({ url }) =>
      url === MICROSOFT_TOKEN_ADDRESS ? { body: token } : reply,
    );
    const replies = await Promise.all([translate(), translate()]);
    expect(replies.map(({ snippets }) => snippets)).toEqual([['甲'], ['甲']]);
    // Two translations run at once, yet at most one token request is added to their two.
    expect(requests).toHaveLength(2 + fetched);
    // With "auto" as source the address has no "from" parameter, and zh-CN is sent as zh-Hans.
    expect(requests.at(-1)).toMatchObject({
      url: `${microsoft.url_api}&to=zh-Hans&textType=html`,
      headers: { Authorization: `Bearer ${fetched ? token : stored}` },
      data: '[{"text":"a <code>b</code>"}]',
    });
    expect(store.bing_access_token).toBe(fetched ? token : stored);
  });

  test('reads when a token expires', () => {
    // A precision of -4 tolerates a difference of up to 5 seconds, as the clock runs on between
    // the two readings.
    expect(getJwtExpiration(createToken(60))).toBeCloseTo(Date.now() + 60_000, -4);
  });

  test.each<[StubReply, string, string]>([
    [{ status: 401 }, 'auth_error', 'Bing Token Expired'],
    [{ status: 429 }, 'rate_limit', 'Microsoft API Error: 429 Status text'],
    [{ status: 500 }, 'api_error', 'Microsoft API Error: 500 Status text'],
    [{ body: [{ translations: [] }] }, 'invalid_json', 'Invalid response format'],
    [{ body: {} }, 'invalid_json', 'Invalid response format'],
    ['network', 'network', 'Network Error'],
    ['timeout', 'timeout', 'Timeout'],
  ])('answering %j fails', async (failure, type, message) => {
    // The stored token still holds, so the failure meets the translation request and not a token
    // request.
    const store = stubValueStore({ bing_access_token: createToken(600) });
    stubRequests(() => failure);
    await expect(translate()).rejects.toMatchObject({ type, message });
    // Only a 401 removes the stored token; after the other failures it stays for the next call.
    expect('bing_access_token' in store).toBe(type !== 'auth_error');
  });

  test.each<[StubReply, string]>([
    ['network', 'Network Error'],
    [{ status: 500 }, 'Failed to fetch Bing token'],
    [{ body: '' }, 'Failed to fetch Bing token'],
  ])('fails when its token request gets %j', async (failure, message) => {
    // An empty store forces a token request. An empty body fails it even with a status of 200.
    stubValueStore();
    stubRequests(() => failure);
    await expect(translate()).rejects.toMatchObject({ type: 'network', message });
  });
});
