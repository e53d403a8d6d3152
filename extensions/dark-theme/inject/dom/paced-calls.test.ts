/*
 * Checks, on fake timers, when paced calls run at once and when they wait.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { paceCalls } from './paced-calls.ts';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test('lets a page wait that calls too often, and forgets none of its calls', () => {
  const action = vi.fn();
  const call = paceCalls(action, 3);
  for (let i = 0; i < 5; i++) call();
  expect(action).toHaveBeenCalledTimes(2);
  vi.advanceTimersByTime(2000);
  expect(action).toHaveBeenCalledTimes(3);
  for (let i = 0; i < 5; i++) {
    call();
    vi.advanceTimersByTime(6000);
  }
  // Calls six seconds apart never fill a window: the third comes after twelve, so counting
  // restarts and all five run, 3 + 5.
  expect(action).toHaveBeenCalledTimes(8);
});
