const listenerOptions = { capture: true, passive: true };

let visibilityListener: (() => void) | null = null;

/** Never turns false again: a page that was seen once stays themed while its tab is hidden. */
let wasVisible = !globalThis.document?.hidden;

export function documentIsVisible(): boolean {
  return wasVisible;
}

/**
 * Calls back once the document is visible, at once if it is. A later callback replaces a waiting one.
 */
export function setDocumentVisibilityListener(callback: () => void): void {
  visibilityListener = callback;
  document.addEventListener('visibilitychange', onVisibilitySign, listenerOptions);
  // Browsers miss the visibility event in some tab switches, so it is not the only sign.
  window.addEventListener('pageshow', onVisibilitySign, listenerOptions);
  window.addEventListener('focus', onVisibilitySign, listenerOptions);
  onVisibilitySign();
}

export function removeDocumentVisibilityListener(): void {
  visibilityListener = null;
  document.removeEventListener('visibilitychange', onVisibilitySign, listenerOptions);
  window.removeEventListener('pageshow', onVisibilitySign, listenerOptions);
  window.removeEventListener('focus', onVisibilitySign, listenerOptions);
}

function onVisibilitySign(): void {
  if (document.hidden) return;
  const callback = visibilityListener;
  removeDocumentVisibilityListener();
  callback?.();
  wasVisible = true;
}
