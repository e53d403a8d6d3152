/**
 * Runs `fn` once its calls have paused for `delay` milliseconds, or the first of them is `longestWait`
 * ago, with the arguments of the last. `fn` deals with its own failures.
 */
export function debounce<Arguments extends unknown[]>(
  delay: number,
  fn: (...args: Arguments) => void,
  longestWait = Infinity,
): (...args: Arguments) => void {
  let timer: ReturnType<typeof setTimeout> | undefined;
  let firstCall: number | null = null;
  return (...args) => {
    clearTimeout(timer);
    firstCall ??= Date.now();
    const timeLeft = firstCall + longestWait - Date.now();
    timer = setTimeout(
      () => {
        firstCall = null;
        fn(...args);
      },
      Math.min(delay, timeLeft),
    );
  };
}
