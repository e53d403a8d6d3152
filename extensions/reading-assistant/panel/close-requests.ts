/** What is open, the topmost last. Only where the browser has no watchers of its own. */
const openLayers: (() => void)[] = [];

/**
 * Runs `close` when the reader presses Escape, or goes back where the browser tells of it, and
 * nothing was opened after this. Ends with `signal`: when it has closed in another way.
 */
export function onCloseRequest(close: () => void, signal: AbortSignal): void {
  if (typeof CloseWatcher === 'function') {
    new CloseWatcher({ signal }).addEventListener('close', close);
    return;
  }
  if (openLayers.length === 0) window.addEventListener('keydown', closeTopmost, true);
  openLayers.push(close);
  signal.addEventListener('abort', () => {
    openLayers.splice(openLayers.indexOf(close), 1);
    if (openLayers.length === 0) window.removeEventListener('keydown', closeTopmost, true);
  });
}

function closeTopmost(event: KeyboardEvent): void {
  // An input method uses the key for itself.
  if (event.key !== 'Escape' || event.isComposing) return;
  event.preventDefault();
  event.stopImmediatePropagation();
  openLayers.at(-1)?.();
}
