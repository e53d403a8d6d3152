const WINDOW_MS = 10_000;
const PAUSE_MS = 2000;

export interface PacedCalls {
  (): void;
  /** Drops the call that is due. */
  stop(): void;
}

/**
 * Answers a page's changes at once, but not for ever: the last of `maxCalls` calls within ten seconds
 * waits for two, together with all that follow it.
 */
export function paceCalls(action: () => void, maxCalls: number): PacedCalls {
  let calls = 0;
  let windowStart = 0;
  let pauseTimer: ReturnType<typeof setTimeout> | null = null;

  function isTooMuch(): boolean {
    calls++;
    const isInWindow = Date.now() - windowStart < WINDOW_MS;
    if (calls >= maxCalls && isInWindow) return true;
    if (calls === 1 || calls >= maxCalls) {
      windowStart = Date.now();
      calls = 1;
    }
    return false;
  }

  function endPause(): void {
    pauseTimer = null;
    calls = 0;
    action();
  }

  const pacedCalls = (): void => {
    if (pauseTimer !== null) return;
    if (isTooMuch()) pauseTimer = setTimeout(endPause, PAUSE_MS);
    else action();
  };

  return Object.assign(pacedCalls, {
    stop() {
      if (pauseTimer !== null) clearTimeout(pauseTimer);
      pauseTimer = null;
    },
  });
}
