/*
 * Drives the detector with a fake clock to see which gaps between two checks count as a wake.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { runWakeDetector } from './wake-detector.ts';

beforeEach(() => vi.useFakeTimers());

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllEnvs();
});

// A jump of 10,000 ms makes 70,000 ms pass between two checks, which is just the limit; one more
// exceeds it.
test.each([
  { jump: 10_000, wakes: 0 },
  { jump: 10_001, wakes: 1 },
  { jump: -3_600_000, wakes: 1 },
])('the clock jumps by $jump ms: $wakes calls', ({ jump, wakes }) => {
  const onWake = vi.fn();
  runWakeDetector(onWake);
  vi.advanceTimersByTime(60_000);
  vi.setSystemTime(Date.now() + jump);
  // Two checks follow, and only the first may see the jump.
  vi.advanceTimersByTime(120_000);
  expect(onWake).toHaveBeenCalledTimes(wakes);
});

test.each(['America/New_York', 'Asia/Tokyo'])('a journey to %s counts as well', (timeZone) => {
  vi.stubEnv('TZ', 'Europe/Berlin');
  const onWake = vi.fn();
  runWakeDetector(onWake);
  vi.stubEnv('TZ', timeZone);
  vi.advanceTimersByTime(120_000);
  expect(onWake).toHaveBeenCalledOnce();
});
