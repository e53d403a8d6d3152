/**
 * Runs `fn` once its calls have paused for `delay` milliseconds, with the arguments of the last. `fn`
 * deals with its own failures.
 */
export function debounce<Arguments extends unknown[]>(
  delay: number,
  fn: (...args: Arguments) => void,
): (...args: Arguments) => void {
  let timer: ReturnType<typeof setTimeout> | undefined;
  return (...args) => {
    clearTimeout(timer);
    timer = setTimeout(() => fn(...args), delay);
  };
}
