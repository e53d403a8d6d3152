/*
 * Checks how language codes are normalized, how each detector's reply becomes a code, and when a
 * region is skipped. Each test stubs the stored settings that pick the detector and languages, and
 * stubs requests so that replies are fixed and can be counted. The detector's cache outlives a
 * single test, so tests that count requests or stub replies use texts of their own. Fake timers
 * hold back Microsoft's batches until a test moves the clock.
 */
import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { Logger } from '../core/logger.ts';
import { stubValueStore } from '../core/stub-value-store.ts';
import type { GmRequestDetails } from '../core/userscript-interface.ts';
import { normalizeLanguageCode } from './language-codes.ts';
import { LanguageDetectionManager, LanguageDetector } from './language-detection.ts';
import { stubRequests } from './stub-request.ts';

/** Microsoft's services: a token, then one answer for each text. */
const answerAsMicrosoft = ({ url, data }: GmRequestDetails) => {
  if (url.endsWith('/auth')) return { body: 'token' };
  const texts: { Text: string }[] = JSON.parse(data ?? '');
  // Texts that don't start with "fr" come back as zh-Hant, which normalization turns into zh-CN.
  return {
    body: texts.map(({ Text }) => ({ language: Text.startsWith('fr') ? 'fr' : 'zh-Hant' })),
  };
};

beforeAll(() => {
  Logger.config.level = 'OFF';
});

beforeEach(() => {
  vi.useFakeTimers();
});

afterEach(() => {
  vi.useRealTimers();
});

// Space and case are evened out, a code without a mapping such as "iw" passes through, and a
// missing code becomes an empty string, which the detector then reports as "auto".
test.each([
  { code: 'jp', normalized: 'ja' },
  { code: ' ZH-TW ', normalized: 'zh-TW' },
  { code: 'zh-Hant', normalized: 'zh-CN' },
  { code: 'iw', normalized: 'iw' },
  { code: undefined, normalized: '' },
])('reads the code $code as "$normalized"', ({ code, normalized }) => {
  expect(normalizeLanguageCode(code)).toBe(normalized);
});

// A reply that cannot be parsed, one with an error number and a failed connection all end as
// "auto" instead of throwing.
test.each([
  { detector: 'google', reply: '[[], null, "jp"]', code: 'ja' },
  { detector: 'google', reply: '<html>', code: 'auto' },
  { detector: 'baidu', reply: '{"error": 0, "lan": "spa"}', code: 'es' },
  { detector: 'baidu', reply: '{"error": 1, "lan": "spa"}', code: 'auto' },
  { detector: 'tencent', reply: '{"language": "ko"}', code: 'ko' },
  { detector: 'tencent', reply: 'network', code: 'auto' },
])('takes $reply from $detector as $code', async ({ detector, reply, code }) => {
  stubValueStore({ lang_detector: detector });
  stubRequests(() => (reply === 'network' ? reply : { body: reply }));
  // The text holds both detector and reply, so no case is answered from the cache of another.
  expect(await LanguageDetector.detect(`${detector} ${reply}`)).toBe(code);
});

test('asks Microsoft for many texts at once, and for each only once', async () => {
  stubValueStore({ lang_detector: 'microsoft' });
  const requests = stubRequests(answerAsMicrosoft);
  const texts = Array.from({ length: 25 }, (_, index) => (index % 2 ? 'fr' : 'zh') + index);
  // The calls are not awaited one by one, so that they gather into batches.
  const detected = Promise.all(texts.map((text) => LanguageDetector.detect(text)));
  await vi.advanceTimersByTimeAsync(200);
  expect(await detected).toEqual(texts.map((text) => (text.startsWith('fr') ? 'fr' : 'zh-CN')));
  // A token request has no data and counts as 0, so 25 texts make a token, 20 texts, a token and 5
  // texts.
  expect(requests.map(({ data }) => (JSON.parse(data ?? '[]') as unknown[]).length)).toEqual([
    0, 20, 0, 5,
  ]);
  // This text was cached above, so the count stays at 4.
  await LanguageDetector.detect('fr1');
  expect(requests).toHaveLength(4);
});

test('asks Microsoft when the page itself cannot tell', async () => {
  stubValueStore();
  const requests = stubRequests(answerAsMicrosoft);
  expect(await LanguageDetector.detect('She did not know what to say.')).toBe('en');
  expect(requests).toHaveLength(0);
  // Two letters are below the identifier's minimum of three, so it falls back to Microsoft. The
  // promise is awaited only after the clock has moved, or it would never settle.
  const detected = LanguageDetector.detect('fr');
  await vi.advanceTimersByTimeAsync(200);
  expect(await detected).toBe('fr');
});

// A chosen language is taken as it is, whatever the text says; only "script_auto" looks at the
// Chinese sample. Unit mode does not skip even when both languages match.
test.each([
  { from: 'en', to: 'en', mode: 'full_page', detectedLang: 'en', shouldSkip: true },
  { from: 'en', to: 'en', mode: 'unit', detectedLang: 'en', shouldSkip: false },
  { from: 'auto', to: 'en', mode: 'full_page', detectedLang: 'auto', shouldSkip: false },
  { from: 'script_auto', to: 'zh-CN', mode: 'full_page', detectedLang: 'zh-CN', shouldSkip: true },
  { from: 'script_auto', to: 'zh-TW', mode: 'full_page', detectedLang: 'zh-CN', shouldSkip: false },
] as const)(
  'decides on a Chinese region from $from to $to in $mode mode',
  async ({ from, to, mode, ...decision }) => {
    stubValueStore({ from_lang: from, to_lang: to });
    vi.spyOn(LanguageDetectionManager, 'extractText').mockReturnValue('她不知道该说什么。');
    const region = {} as Element;
    expect(await LanguageDetectionManager.processContainer(region, {}, mode)).toEqual(decision);
  },
);
