/** Runs all of them in their order. One that throws is reported, and stops no other. */
export function runEach(actions: (() => void)[]): void {
  for (const action of actions) {
    try {
      action();
    } catch (error) {
      reportError(error);
    }
  }
}
