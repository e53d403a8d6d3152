/*
 * Runs the token bucket against a stubbed value store and a fake clock, so that refills, freezes
 * and lock waits pass without real time. `limit` puts the rate and capacity into a stored profile,
 * `consume` asks for a token while the timers run, and `getState` reads back what the bucket
 * wrote. Bucket objects keep no tokens themselves, so a new one per call still continues from the
 * stored state.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { Logger } from '../core/logger.ts';
import { stubValueStore } from '../core/stub-value-store.ts';
import { GlobalTokenBucket, ResourceManager, type TokenBucketState } from './token-bucket.ts';
import type { TranslationParams } from './types.ts';

let store: Record<string, unknown>;

beforeEach(() => {
  Logger.config.level = 'OFF';
  vi.useFakeTimers();
  // Removes the random extra of up to 2000 ms from a freeze, which would exceed the 500 ms that
  // `toBeCloseTo(…, -3)` tolerates.
  vi.spyOn(Math, 'random').mockReturnValue(0);
  limit({ request_rate: 5, request_capacity: 20 });
  return () => {
    vi.useRealTimers();
    vi.restoreAllMocks();
  };
});

function limit(params: Partial<TranslationParams>): void {
  const profile = { id: 'profile_default', services: [], params };
  store = stubValueStore({ ao3_translation_profiles: [profile] });
}

/**
 * The timers have to run before the promise is awaited: taking the lock sleeps on the faked clock,
 * which does not move by itself.
 */
async function finish<Result>(promise: Promise<Result>): Promise<Result> {
  await vi.runAllTimersAsync();
  return promise;
}

const consume = (bucket = new GlobalTokenBucket('openai')) => finish(bucket.consume());

const getState = () => store.ao3_token_bucket_openai as TokenBucketState;

test('grants a burst, then a steady rate', async () => {
  // The bucket hardly refills while the lock is confirmed.
  limit({ request_rate: 0.001, request_capacity: 3 });
  const results = [];
  for (let i = 0; i < 4; i++) results.push(await consume());
  expect(results.map(({ success }) => success)).toEqual([true, true, true, false]);
  // One missing token at 0.001 per second takes about 1,000,000 ms.
  expect(results[3]?.waitTime).toBeCloseTo(1_000_000, -3);
  // Just over the 2000 ms pause that fills the bucket: 3 tokens less 1 leaves 2, where the rate
  // alone would have brought back about 0.002.
  vi.advanceTimersByTime(2001);
  expect(await consume()).toEqual({ success: true, waitTime: 0 });
  expect(getState().tokens).toBe(2);
});

test('batches that ask at once share the tokens', async () => {
  limit({ request_rate: 0.001, request_capacity: 2 });
  const bucket = new GlobalTokenBucket('openai');
  // Holder names come from `Math.random`. With a fixed value all four calls would share one name
  // and each would take the lock for its own.
  vi.mocked(Math.random).mockRestore();
  const results = await finish(Promise.all([1, 2, 3, 4].map(() => bucket.consume())));
  expect(results.filter(({ success }) => success)).toHaveLength(2);
  expect(store).not.toHaveProperty('ao3_rate_limit_lock_openai');
});

// A rate that is not positive becomes 0.5. Capacity is cut to a whole number first, so 0.5 turns
// into 0 and then into 1.
test.each([
  { request_rate: 0, request_capacity: 0 },
  { request_rate: -1, request_capacity: 0.5 },
])('limits of $request_rate and $request_capacity are none', (params) => {
  limit(params);
  expect(new GlobalTokenBucket('openai').getConfig()).toEqual({ rate: 0.5, capacity: 1 });
});

test('an overload stops everybody, longer each time, and never cuts a stop short', async () => {
  const gate = new ResourceManager('openai');
  const freeze = async () => {
    gate.reportError({ type: undefined, message: '谷歌翻译 API 错误 (代码: 503): ' });
    // `reportError` does not hand out its promise; 100 ms are enough for the lock's 20 ms
    // confirmation and the write.
    await vi.advanceTimersByTimeAsync(100);
    return getState().blockedUntil - Date.now();
  };
  expect(await freeze()).toBeCloseTo(15_000, -3);
  // The second error in a row multiplies the first 15,000 ms by 1.5.
  expect(await freeze()).toBeCloseTo(22_500, -3);
  const { success, waitTime } = await consume();
  expect({ success, tokens: new GlobalTokenBucket('openai').getAvailableTokens() }).toEqual({
    success: false,
    tokens: 0,
  });
  expect(waitTime).toBeCloseTo(22_500, -3);

  // Would end before the running stop does, so the stored time stays.
  await finish(new GlobalTokenBucket('openai').triggerFreeze(1000));
  expect(getState().blockedUntil - Date.now()).toBeGreaterThan(20_000);

  vi.advanceTimersByTime(23_000);
  expect(await consume()).toMatchObject({ success: true });
});

test.each(['rate_limit', 'auth_error', 'network'] as const)(
  'a failure of kind %s stops nobody',
  async (type) => {
    // The first two kinds are let through although their message contains 503; the network failure
    // needs a text without it.
    new ResourceManager('openai').reportError({ type, message: type === 'network' ? '' : '503' });
    await vi.runAllTimersAsync();
    expect(getState()).toBeUndefined();
  },
);

test('a clock that was set back does not keep a service stopped', async () => {
  // An hour ahead: a `lastRefill` in the future makes the bucket discard the whole record and
  // start full.
  const later = Date.now() + 3_600_000;
  store.ao3_token_bucket_openai = { tokens: 0, lastRefill: later, blockedUntil: later };
  expect(await consume()).toMatchObject({ success: true });
});
