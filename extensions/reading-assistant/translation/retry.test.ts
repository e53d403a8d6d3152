/*
 * Runs the retry loop against scripted failures on a fake clock, so that waits of many seconds
 * take no real time. `run` records the attempt number and the time of each try, and the tests
 * compare these with the expected back-off, key handling and final error. The key blacklist is
 * shared by all tests and must be emptied before each.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { Logger } from '../core/logger.ts';
import { KeyBlacklistManager } from './api-keys.ts';
import { RetryManager, type RetryOptions } from './retry.ts';
import { TranslationError, type TranslationErrorDetails } from './translation-error.ts';

beforeEach(() => {
  Logger.config.level = 'OFF';
  KeyBlacklistManager.bannedUntil.clear();
  KeyBlacklistManager.lastRefusal = '';
  vi.useFakeTimers();
  // Vitest runs a function returned from `beforeEach` as the clean-up after the test.
  return () => vi.useRealTimers();
});

/** Fails with one failure after the other, then succeeds. Gives the outcome and the tries' times. */
async function run(failures: (TranslationErrorDetails | Error)[], options?: RetryOptions) {
  const start = Date.now();
  const tries: { attempt: number; time: number }[] = [];
  const rest = [...failures];
  const result = RetryManager.execute(async (attempt) => {
    tries.push({ attempt, time: Date.now() - start });
    const failure = rest.shift();
    if (failure instanceof Error) throw failure;
    if (failure) throw new TranslationError('failed', failure);
    return 'done';
  }, options);
  // The handler has to be attached before the timers run. Otherwise a rejection during the next
  // line would count as unhandled and fail the run.
  const outcome = result.catch((error: TranslationError) => error);
  await vi.runAllTimersAsync();
  // `slice(1)` shifts the index by one, so `tries[index]` is the try before the current one.
  const gaps = tries.slice(1).map(({ time }, index) => time - tries[index]!.time);
  return { outcome: await outcome, attempts: tries.map(({ attempt }) => attempt), gaps };
}

// `attempt` is raised before the delay is worked out, so the first wait is already doubled: 2000 *
// 2 = 4000, then 2000 * 4 = 8000. An overloaded server starts from 10,000 instead.
test.each([
  { type: undefined, gaps: [4000, 8000] },
  { type: 'timeout' as const, gaps: [4000, 8000] },
  { type: 'server_overloaded' as const, gaps: [20_000, 40_000] },
])('tries a failure of kind $type three times', async ({ type, gaps }) => {
  const result = await run([{ type }, { type }, { type }]);
  expect(result.outcome).toMatchObject({ message: 'failed', type });
  expect(result.attempts).toEqual([0, 1, 2]);
  for (const [index, gap] of gaps.entries()) {
    expect(result.gaps[index]).toBeGreaterThanOrEqual(gap);
    // The back-off adds less than 1000 ms at random; the remaining 100 ms are slack.
    expect(result.gaps[index]).toBeLessThan(gap + 1100);
  }
});

test('a text that was refused is not sent again', async () => {
  const { outcome, attempts } = await run([{ type: 'content_error', usedKey: 'a' }]);
  expect(outcome).toMatchObject({ type: 'content_error' });
  expect(attempts).toEqual([0]);
  expect(KeyBlacklistManager.getStatus('a')).toBe('ACTIVE');
});

test('another key costs no try and hardly any time', async () => {
  const { outcome, attempts, gaps } = await run([
    { type: 'auth_error', usedKey: 'a' },
    { type: 'rate_limit', usedKey: 'b' },
  ]);
  expect({ outcome, attempts }).toEqual({ outcome: 'done', attempts: [0, 0, 0] });
  // A change of key waits 200 ms plus up to 300 ms at random.
  expect(Math.max(...gaps)).toBeLessThanOrEqual(500);
  expect(KeyBlacklistManager.getStatus('a')).toBe('DEAD');
  // A rate limit bans the key for a finite time, unlike a refused login, which makes it dead.
  expect(KeyBlacklistManager.bannedUntil.get('b')).toBeLessThan(Infinity);
});

test('the only key is marked dead and the request ends at once', async () => {
  // `originalType` still names the key as the cause, and the key is taken out of use before the
  // fatal type ends the loop.
  const failure = { type: 'fatal_error', originalType: 'auth_error', usedKey: 'a' } as const;
  const { outcome, attempts } = await run([failure]);
  expect(outcome).toMatchObject(failure);
  expect(attempts).toEqual([0]);
  expect(KeyBlacklistManager.getStatus('a')).toBe('DEAD');
});

// The limit is 20 dead keys and is checked after counting, so the 21st failure ends the request.
// Attempts stay at 0 throughout, so `maxRetries` cannot end it sooner.
test('gives up after 21 dead keys', async () => {
  const failures = Array.from({ length: 30 }, (_, i) => ({
    type: 'auth_error' as const,
    usedKey: `key ${i}`,
  }));
  const { outcome, attempts } = await run(failures);
  expect(outcome).toMatchObject({
    type: 'fatal_error',
    message: 'API Key 轮询次数过多，所有 Key 均已失效。',
  });
  expect(attempts).toHaveLength(21);
});

test('waits for the first key that cools down, twice', async () => {
  const onRetryFailure = vi.fn();
  const cooling = { type: 'all_keys_cooling', retryAfterMs: 7000 } as const;
  const { outcome, gaps } = await run([cooling, cooling, cooling], { onRetryFailure });
  // Each wait is the reported 7000 ms plus 500. The third failure brings `attempt` to 3 and is
  // thrown without a wait.
  expect(gaps).toEqual([7500, 7500]);
  expect(outcome).toMatchObject({
    type: 'rate_limit',
    message: '所有 API Key 均频繁触发限流，重试 3 次后放弃。',
  });
  // Cooling keys are not reported as a failure of the service.
  expect(onRetryFailure).not.toHaveBeenCalled();
});

test('a cancellation ends a long wait soon', async () => {
  const start = Date.now();
  const isCancelled = () => Date.now() - start >= 1000;
  const { outcome } = await run([{ type: 'server_overloaded' }], { isCancelled });
  expect(outcome).toMatchObject({ type: 'user_cancelled', message: '用户已取消翻译。' });
  // The back-off would last at least 20 seconds. It sleeps in steps of 200 ms and checks before
  // each, so it ends at most one step after the 1000 ms mark.
  expect(Date.now() - start).toBeLessThanOrEqual(1200);
});

test('an error of the program counts as an ordinary failure', async () => {
  const { outcome, attempts } = await run([new TypeError('no')]);
  expect({ outcome, attempts }).toEqual({ outcome: 'done', attempts: [0, 1] });
});
