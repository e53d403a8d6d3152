/*
 * Uses fake time to check that calls closer together than the delay keep putting the run off.
 */
import { expect, test, vi } from 'vitest';
import { debounce } from './debounce.ts';

test('runs once, after the last call and with its arguments', () => {
  vi.useFakeTimers();
  const run = vi.fn();
  const debounced = debounce(75, run);
  for (const call of [1, 2, 3]) {
    debounced(call);
    vi.advanceTimersByTime(60);
  }
  expect(run).not.toHaveBeenCalled();
  // The last call came at 120 ms and the clock stands at 180, so 15 more complete its 75.
  vi.advanceTimersByTime(15);
  expect(run.mock.calls).toEqual([[3]]);
  vi.useRealTimers();
});
