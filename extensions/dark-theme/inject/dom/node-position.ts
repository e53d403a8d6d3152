import { observeHeadReplacement } from './head-replacement.ts';
import { throttle } from '../../shared/throttle.ts';

const ATTEMPTS_IN_WINDOW = 10;
const ATTEMPTS_WINDOW_MS = 10_000;
const PAUSE_MS = 2000;

export interface NodePositionWatcher {
  run(): void;
  stop(): void;
  /** Forgets the changes seen so far; for a caller that has just moved the node itself. */
  skip(): void;
}

/**
 * Puts a node back where it is now when the page moves or removes it: in the head, before all styles of
 * the head, or right after its previous sibling. It pauses when the page insists, so that the two never
 * loop.
 */
export function watchForNodePosition(
  node: Node,
  mode: 'head' | 'head-start' | 'prev-sibling',
  onRestore: () => void = () => {},
): NodePositionWatcher {
  if (!node.parentNode) {
    throw new Error('Unable to watch for node position: parent element not found');
  }
  if (mode === 'prev-sibling' && !node.previousSibling) {
    throw new Error('Unable to watch for node position: there is no previous sibling');
  }

  let parent: Node = node.parentNode;
  let prevSibling = node.previousSibling;
  let attempts = 0;
  let windowStart: number | null = null;
  let pauseTimer: ReturnType<typeof setTimeout> | null = null;

  const observer = new MutationObserver(() => {
    if (isMisplaced()) restore();
  });

  function isMisplaced(): boolean {
    if (mode === 'prev-sibling') return node.previousSibling !== prevSibling;
    if (node.parentNode !== parent || !parent.isConnected) return true;
    return mode === 'head-start' && hasStyleBefore(node);
  }

  const restore = throttle(() => {
    if (pauseTimer !== null || !countAttempt()) return;
    if (mode !== 'prev-sibling') {
      if (!findPlaceInHead()) return;
    } else if (!findSibling()) {
      stop();
      return;
    }
    parent.insertBefore(
      node,
      prevSibling?.isConnected ? prevSibling.nextSibling : parent.firstChild,
    );
    observer.takeRecords();
    onRestore();
  });

  /** Says whether this attempt may go on. */
  function countAttempt(): boolean {
    const now = Date.now();
    attempts++;
    if (windowStart === null) {
      windowStart = now;
    } else if (attempts >= ATTEMPTS_IN_WINDOW) {
      if (now - windowStart < ATTEMPTS_WINDOW_MS) {
        pauseTimer = setTimeout(endPause, PAUSE_MS);
        return false;
      }
      windowStart = now;
      attempts = 1;
    }
    return true;
  }

  function endPause(): void {
    pauseTimer = null;
    windowStart = null;
    attempts = 0;
    restore();
  }

  /** Says whether there is a head to put the node into. */
  function findPlaceInHead(): boolean {
    if (!parent.isConnected) {
      const { head } = document;
      // The page is being written anew; the new head is seen when it comes.
      observe();
      if (!head) return false;
      parent = head;
      observe();
    }
    if (mode === 'head-start') prevSibling = null;
    else if (prevSibling && prevSibling.parentNode !== parent) prevSibling = parent.lastChild;
    return true;
  }

  /** Says whether the sibling is still somewhere in the page. */
  function findSibling(): boolean {
    const siblingParent = prevSibling?.parentNode;
    if (!siblingParent) return false;
    if (siblingParent !== parent) {
      parent = siblingParent;
      observer.disconnect();
      observe();
    }
    return true;
  }

  function observe(): void {
    observer.observe(parent, { childList: true });
    if (mode !== 'prev-sibling') observeHeadReplacement(observer);
  }

  function stop(): void {
    if (pauseTimer !== null) clearTimeout(pauseTimer);
    pauseTimer = null;
    observer.disconnect();
    restore.cancel();
  }

  observe();
  return { run: observe, stop, skip: () => void observer.takeRecords() };
}

function hasStyleBefore(node: Node): boolean {
  let sibling = node instanceof Element ? node.previousElementSibling : null;
  while (sibling && !sibling.matches('style, link[rel~="stylesheet" i]')) {
    sibling = sibling.previousElementSibling;
  }
  return sibling !== null;
}
