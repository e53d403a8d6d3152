/** Runs one of several callbacks: its failure is reported, and the others still run. */
export function callSafely(callback: () => void): void {
  try {
    callback();
  } catch (error) {
    reportError(error);
  }
}
