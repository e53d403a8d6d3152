/** A page can work without end. */
const LONGEST_WORK_MS = 500;

/** Settles once the browser has nothing better to do. */
export function pageRest(): Promise<unknown> {
  return new Promise((resolve) => requestIdleCallback(resolve, { timeout: LONGEST_WORK_MS }));
}
