// The browser says only once, by an event, that it lacks a sheet or anything that this one imports.
import type { StyleElement } from '../types.ts';

const brokenSheets = new WeakSet<StyleSheet>();

export function isBroken(sheet: StyleSheet): boolean {
  return brokenSheets.has(sheet);
}

/**
 * Whether the browser got an address that the page asked for. It tells extensions those of other origins,
 * too, but nobody what foreign sheets import.
 */
export function hasArrived(url: string | null): boolean | undefined {
  const entries = performance.getEntriesByName(url ?? '', 'resource');
  if (entries.length === 0) return undefined;
  return (entries as PerformanceResourceTiming[]).some(
    ({ responseStatus }) => responseStatus >= 200 && responseStatus < 300,
  );
}

/** Such events don't leave a shadow tree. */
export function watchForBrokenSheets(root: Node): void {
  root.addEventListener('error', onError, { capture: true, passive: true });
}

function onError({ target }: Event): void {
  const { sheet } = target as Partial<StyleElement>;
  if (sheet) brokenSheets.add(sheet);
}

// What a content blocker stops has often failed before there is a theme.
watchForBrokenSheets(document);
