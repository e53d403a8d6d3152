/** The content script's way to the stored values, which it keeps in step with the page's copy. */
import { isLock, isSharedKey, type FreshValues, type LateWriteMessage } from './bridge-messages.ts';
import { fromStoredForm } from './stored-form.ts';
import { writeValue } from './write-value.ts';

let lastWrite = 0;
let isPageLeft = false;

// Before any listener of the page script, which may write its last values then.
window.addEventListener('pagehide', () => (isPageLeft = true), { capture: true });
window.addEventListener('pageshow', () => (isPageLeft = false), { capture: true });

/** `onFailure` runs when the storage has not taken the value, as on a full disk. */
export function storeValue(key: string, text: string | undefined, onFailure: () => void): number {
  // The process of a closed page can end before it has written; the background goes on.
  if (isPageLeft) {
    const message: LateWriteMessage = { type: 'late_write', key, text };
    browser.runtime.sendMessage(message).catch(reportFailure);
  }
  writeValue(key, text).catch((error: unknown) => {
    reportFailure(error);
    onFailure();
  });
  return ++lastWrite;
}

function reportFailure(error: unknown): void {
  console.error('[Yarrowen] Failed to store a value:', error);
}

/** Gives the JSON texts of the values that a page starts with. */
export async function readStoredValues(): Promise<Record<string, string>> {
  // A lock is another page's, and nobody would tell this one when it is free again.
  return toTexts(await browser.storage.local.get(), (key) => !isLock(key));
}

/**
 * Reports what other pages change while this one is shown, and everything when it is shown again:
 * a page in the back-forward cache hears of nothing, and one in the background asks when it has to
 * know. Gives the function by which it asks.
 */
export function followStoredValues(report: (values: FreshValues) => void): () => void {
  async function refresh(keys: string[] | null): Promise<void> {
    const before = lastWrite;
    const stored = await browser.storage.local.get(keys);
    report({ keys, values: toTexts(stored, isSharedKey), lastWrite: before });
  }

  // Changes are read again: a reported one may be older than this page's own last write.
  function refreshChanged(changes: Record<string, browser.storage.StorageChange>): void {
    const keys = Object.keys(changes).filter(isSharedKey);
    if (keys.length > 0) void refresh(keys);
  }

  function listenWhileShown(): void {
    const { onChanged } = browser.storage.local;
    if (document.hidden) onChanged.removeListener(refreshChanged);
    else onChanged.addListener(refreshChanged);
  }

  listenWhileShown();
  document.addEventListener('visibilitychange', () => {
    listenWhileShown();
    if (!document.hidden) void refresh(null);
  });
  return () => void refresh(null);
}

function toTexts(
  stored: Record<string, unknown>,
  isWanted: (key: string) => boolean,
): Record<string, string> {
  const entries = Object.entries(stored).filter(([key]) => isWanted(key));
  return Object.fromEntries(entries.map(([key, value]) => [key, fromStoredForm(value)]));
}
