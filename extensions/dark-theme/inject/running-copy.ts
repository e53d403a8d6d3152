/** Private to the extension: pages don't see the globals of content scripts. */
interface ContentScriptGlobal {
  wakeNoctilumenCopy?: () => void;
}

/**
 * The background injects the script into pages where it knows of no copy, but one may run there. A
 * second injection gets the same global as the first; it wakes that copy instead of starting another.
 */
export function startOrWakeCopy(start: () => void, wake: () => void, lifetime: AbortSignal): void {
  const global: ContentScriptGlobal & typeof globalThis = globalThis;
  if (global.wakeNoctilumenCopy) {
    global.wakeNoctilumenCopy();
    return;
  }
  global.wakeNoctilumenCopy = wake;
  lifetime.addEventListener('abort', () => delete global.wakeNoctilumenCopy, { once: true });
  start();
}
