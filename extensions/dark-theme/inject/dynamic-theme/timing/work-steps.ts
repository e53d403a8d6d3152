const STEP_MS = 8;

let stepEnd = 0;

/** For long work on a page, which goes on meanwhile: gives nothing to wait for while a step has time left. */
export function awaitStep(): Promise<void> | undefined {
  if (performance.now() < stepEnd) return undefined;
  return new Promise((resolve) => {
    setTimeout(() => {
      stepEnd = performance.now() + STEP_MS;
      resolve();
    });
  });
}
