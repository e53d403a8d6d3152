import { scriptId } from '../background-channel.ts';
import { removeEditorGrounds } from '../dynamic-theme/drawings/editor-grounds.ts';
import { INSTANCE_META, LOCK_META } from '../dynamic-theme/marks.ts';
import { removeAllMarks } from './own-marks.ts';

/** Two living copies would chase each other out of the page without end. */
let takeoversLeft = 1;

/** Pages with a dark theme of their own can keep ours off with this mark. */
export function isPageLocked(page: ParentNode = document): boolean {
  return page.querySelector(`meta[name="${LOCK_META}"]`) !== null;
}

/**
 * Makes this copy of the script the only one that themes the page, then calls `onClaimed`. Another
 * copy gives way when it sees a lock, which stands in the page for that moment only. `giveWay` is
 * called when it is this copy's turn to go.
 */
export function claimPage(onClaimed: () => void, giveWay: () => void, signal: AbortSignal): void {
  const marker = findMarker();
  if (!marker) {
    leaveMarker(giveWay, signal);
    onClaimed();
  } else if (marker.content === scriptId) {
    onClaimed();
  } else if (takeoversLeft > 0) {
    takeoversLeft--;
    takeOver(onClaimed, giveWay, signal);
  } else {
    giveWay();
  }
}

function takeOver(onClaimed: () => void, giveWay: () => void, signal: AbortSignal): void {
  const lock = createMeta(LOCK_META);
  document.head.append(lock);
  // The other copy's observer has been told of the lock before this microtask runs.
  queueMicrotask(() => {
    lock.remove();
    if (signal.aborted) return;
    // A copy whose extension was reloaded hears nothing any more, and its marks stay.
    if (findMarker()) {
      removeAllMarks();
      removeEditorGrounds();
    }
    leaveMarker(giveWay, signal);
    onClaimed();
  });
}

function leaveMarker(giveWay: () => void, signal: AbortSignal): void {
  const { head } = document;
  head.append(createMeta(INSTANCE_META, scriptId));
  const observer = new MutationObserver(() => {
    if (isPageLocked(head)) giveWay();
  });
  observer.observe(head, { childList: true, subtree: true });
  signal.addEventListener('abort', () => observer.disconnect(), { once: true });
}

function findMarker(): HTMLMetaElement | null {
  return document.querySelector(`meta[name="${INSTANCE_META}"]`);
}

function createMeta(name: string, content?: string): HTMLMetaElement {
  const meta = document.createElement('meta');
  meta.name = name;
  if (content) meta.content = content;
  return meta;
}
