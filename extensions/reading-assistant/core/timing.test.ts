/*
 * Checks the debounce and the time slicer on a fake clock that moves only when a test advances it.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { debounce, TimeSlicer } from './timing.ts';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test('a debounced function runs once its calls have paused, with the last arguments', () => {
  const run = vi.fn();
  const debounced = debounce(run, 100);
  for (const call of [1, 2, 3]) {
    debounced(call);
    vi.advanceTimersByTime(60);
  }
  expect(run).not.toHaveBeenCalled();
  // The last call was 60 ms ago; 40 more complete its pause.
  vi.advanceTimersByTime(40);
  expect(run.mock.calls).toEqual([[3]]);
});

test.each([
  { elapsed: 15, yields: false },
  { elapsed: 16, yields: true },
])('after $elapsed ms a pass gives way: $yields', async ({ elapsed, yields }) => {
  TimeSlicer.reset();
  vi.advanceTimersByTime(elapsed);
  const turn = TimeSlicer.yieldIfNeeded();
  // Only a yield leaves a timer pending, and 15 ms is still within the limit.
  expect(vi.getTimerCount()).toBe(yields ? 1 : 0);
  vi.runAllTimers();
  await turn;
});
