/** The script that covers the page until its theme arrives reads this key at the next page. */
const WAS_ENABLED_KEY = '__noctilumen__wasEnabledForHost';

/** Notes in the tab's session whether pages of this origin are themed. Frames are never covered. */
export function writeEnabledForHost(value: boolean): void {
  if (window !== window.top) return;
  try {
    sessionStorage.setItem(WAS_ENABLED_KEY, String(value));
  } catch {
    // Sandboxed frames have no storage, and a page may have filled it: the next page just lacks a hint.
  }
}

/** Gives null when nothing is known of this origin. */
export function wasEnabledForHost(): boolean | null {
  try {
    const value = sessionStorage.getItem(WAS_ENABLED_KEY);
    return value === 'true' || value === 'false' ? value === 'true' : null;
  } catch {
    return null;
  }
}
