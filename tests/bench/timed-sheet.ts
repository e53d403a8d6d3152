// Runs in the page.
import type { ThemeRecord } from '../../extensions/dark-theme/shared/settings.ts';
import { createPasses } from '../dark-theme/dynamic/sheet-passes.ts';

const style = document.createElement('style');
/**
 * Set by `prepare`, which therefore has to run before `runPass`.
 */
let passes: ReturnType<typeof createPasses>;

export function prepare(css: string, theme: ThemeRecord): void {
  style.textContent = css;
  passes = createPasses(style, theme);
}

/** The browser works out its styles only when somebody asks. */
function time(action: () => void): number {
  const start = performance.now();
  action();
  // Reading a value forces the pending style work, so that it falls within the measured time.
  getComputedStyle(document.documentElement).getPropertyValue('color');
  return performance.now() - start;
}

/**
 * The element has a `sheet` only once it is in the document, so `insertRule` needs this first.
 */
export const load = (): number => time(() => document.head.append(style));
export const runPass = (): number => time(() => passes.runPass());
export const insertRule = (): number =>
  time(() => style.sheet!.insertRule('.new { color: red }', style.sheet!.cssRules.length));
