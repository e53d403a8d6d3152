import { expect, test, vi } from 'vitest';
import { runWakeDetector } from './wake-detector.ts';

test.each([
  { sleep: 10_000, wakes: 0 },
  { sleep: 10_001, wakes: 1 },
])('$sleep ms late: $wakes calls', ({ sleep, wakes }) => {
  vi.useFakeTimers();
  const onWake = vi.fn();
  runWakeDetector(onWake);
  vi.advanceTimersByTime(60_000);
  vi.setSystemTime(Date.now() + sleep);
  vi.advanceTimersByTime(120_000);
  expect(onWake).toHaveBeenCalledTimes(wakes);
  vi.useRealTimers();
});
