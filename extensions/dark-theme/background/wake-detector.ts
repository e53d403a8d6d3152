import { getDuration } from '../shared/time-windows.ts';

const CHECK_INTERVAL = getDuration({ minutes: 1 });
const TOLERANCE = getDuration({ seconds: 10 });

/**
 * Calls back after the device has slept: timers stand still meanwhile, and alarms can be late. The
 * same goes for a clock that was set anew and for a journey to another time zone.
 */
export function runWakeDetector(onWake: () => void): void {
  let lastRun = getLocalTime();
  setInterval(() => {
    const now = getLocalTime();
    const passed = now - lastRun;
    lastRun = now;
    if (passed < 0 || passed > CHECK_INTERVAL + TOLERANCE) onWake();
  }, CHECK_INTERVAL);
}

/** What a clock on the wall shows, in milliseconds. */
function getLocalTime(): number {
  const now = new Date();
  return now.getTime() - getDuration({ minutes: now.getTimezoneOffset() });
}
