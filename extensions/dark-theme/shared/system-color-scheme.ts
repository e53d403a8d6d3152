/**
 * Relays changes of the browser's dark-scheme media query to a shared set of callbacks through one
 * handler, which the first callback attaches and stopping removes together with every callback.
 */
const DARK_SCHEME_QUERY = '(prefers-color-scheme: dark)';

let sharedQuery: MediaQueryList | null = null;
const listeners = new Set<(isDark: boolean) => void>();

function handleChange({ matches }: { matches: boolean }): void {
  listeners.forEach((listener) => listener(matches));
}

/** Reports every change of the system's colour scheme; adding a callback again is harmless. */
export function runColorSchemeChangeDetector(callback: (isDark: boolean) => void): void {
  listeners.add(callback);
  if (sharedQuery) return;
  sharedQuery = matchMedia(DARK_SCHEME_QUERY);
  sharedQuery.addEventListener('change', handleChange);
}

export function stopColorSchemeChangeDetector(): void {
  if (!sharedQuery) return;
  sharedQuery.removeEventListener('change', handleChange);
  listeners.clear();
  sharedQuery = null;
}

export function isSystemDarkModeEnabled(): boolean {
  // Works without a running detector too, through a query made for this call.
  return (sharedQuery ?? matchMedia(DARK_SCHEME_QUERY)).matches;
}
