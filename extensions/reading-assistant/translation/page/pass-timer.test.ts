/*
 * Checks on a fake clock when passes begin: merged within a burst, one after the other, and not at
 * all after a stop.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { PassTimer } from './pass-timer.ts';

beforeEach(() => {
  vi.useFakeTimers();
  // Vitest runs the returned function after each test.
  return () => vi.useRealTimers();
});

/** Gives the times at which passes begin; each takes 100 milliseconds. */
function recordPasses() {
  const start = Date.now();
  const times: number[] = [];
  const passes = new PassTimer(async () => {
    times.push(Date.now() - start);
    await new Promise((resolve) => setTimeout(resolve, 100));
  });
  return { passes, times };
}

test('a burst leads to one pass, when the first wants it', async () => {
  const { passes, times } = recordPasses();
  // The 200 replaces the 1000; 300 is later and the last 200 no sooner, so both are dropped.
  for (const delay of [1000, 200, 300, 200]) passes.schedule(delay);
  await vi.runAllTimersAsync();
  expect(times).toEqual([200]);
});

test('a pass that is wanted during another one follows it', async () => {
  const { passes, times } = recordPasses();
  passes.schedule(0);
  await vi.advanceTimersByTimeAsync(10);
  passes.schedule(0);
  await vi.runAllTimersAsync();
  // The request at 10 meets a running pass and is put off by 50, to 60 and then to 110, when the
  // first has ended.
  expect(times).toEqual([0, 110]);
});

test('none begins after the end', async () => {
  const { passes, times } = recordPasses();
  passes.schedule(10);
  passes.stop();
  await vi.runAllTimersAsync();
  expect(times).toEqual([]);
});
