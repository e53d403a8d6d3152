import type { Throttled } from '../../../shared/throttle.ts';

const LONG_PASS_MS = 4;

/**
 * Updates at once as long as that is quick. After a long pass the next one waits for the frame, so
 * that a page that changes one thing after another doesn't pay for each.
 */
export function createPacedUpdate(update: () => void): Throttled<[]> {
  let wasLong = false;
  let frameId: number | null = null;

  function run(): void {
    frameId = null;
    const start = performance.now();
    update();
    wasLong = performance.now() - start > LONG_PASS_MS;
  }

  function request(): void {
    if (frameId !== null) return;
    if (wasLong) frameId = requestAnimationFrame(run);
    else run();
  }

  return Object.assign(request, {
    cancel() {
      if (frameId !== null) cancelAnimationFrame(frameId);
      frameId = null;
    },
  });
}
