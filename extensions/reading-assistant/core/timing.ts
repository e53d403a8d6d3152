export function sleep(milliseconds: number): Promise<void> {
  return new Promise((resolve) => setTimeout(resolve, milliseconds));
}

/** Runs `run` once its calls have paused for `milliseconds`, with the arguments of the last one. */
export function debounce<Args extends unknown[]>(
  run: (...args: Args) => void,
  milliseconds: number,
): (...args: Args) => void {
  let timer: ReturnType<typeof setTimeout> | undefined;
  return (...args) => {
    clearTimeout(timer);
    timer = setTimeout(() => run(...args), milliseconds);
  };
}

/**
 * Gives the page a turn during long passes, so that it can render and take input. All passes share
 * the one clock: interleaved passes together yield about once a frame.
 */
export const TimeSlicer = {
  lastYieldTime: performance.now(),

  reset(): void {
    this.lastYieldTime = performance.now();
  },

  async yieldIfNeeded(longestRun = 15): Promise<void> {
    if (performance.now() - this.lastYieldTime <= longestRun) return;
    await sleep(0);
    this.lastYieldTime = performance.now();
  },
};
