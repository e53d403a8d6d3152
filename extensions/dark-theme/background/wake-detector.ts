import { getDuration } from '../shared/time-windows.ts';

const CHECK_INTERVAL = getDuration({ minutes: 1 });
const TOLERANCE = getDuration({ seconds: 10 });

/** Calls back after the device has slept: timers stand still meanwhile, and alarms can be late. */
export function runWakeDetector(onWake: () => void): void {
  let lastRun = Date.now();
  setInterval(() => {
    const now = Date.now();
    const hasSlept = now - lastRun > CHECK_INTERVAL + TOLERANCE;
    lastRun = now;
    if (hasSlept) onWake();
  }, CHECK_INTERVAL);
}
