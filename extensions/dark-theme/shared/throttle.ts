export interface Throttled<Args extends unknown[]> {
  (...args: Args): void;
  /** Drops the call that is due. */
  cancel(): void;
}

/**
 * Runs the first call at once and folds the later calls of the same animation frame into one, which
 * runs at the frame with the latest arguments.
 */
export function throttle<Args extends unknown[]>(
  callback: (...args: Args) => void,
): Throttled<Args> {
  let frameId: number | null = null;
  let latestArgs: Args | null = null;

  function onFrame(): void {
    frameId = null;
    const args = latestArgs;
    latestArgs = null;
    if (args) callback(...args);
  }

  const throttled = (...args: Args): void => {
    if (frameId !== null) {
      latestArgs = args;
      return;
    }
    frameId = requestAnimationFrame(onFrame);
    callback(...args);
  };

  return Object.assign(throttled, {
    cancel() {
      if (frameId !== null) cancelAnimationFrame(frameId);
      frameId = null;
      latestArgs = null;
    },
  });
}
