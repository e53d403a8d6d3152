import { debounce } from './timing.ts';

/** How long nothing more may come behind the site's footer before the page counts as there. */
const STANDSTILL_MS = 2000;
const LOOK_INTERVAL_MS = 100;

let arrival: Promise<void> | undefined;

/**
 * Settles when the whole page is there. That is when it is parsed, or when it stands still behind its
 * footer: only the site's scripts follow, and where their host is blocked, the browser waits for it a
 * minute or more.
 */
export function waitForPage(): Promise<void> {
  return (arrival ??= new Promise((resolve) => {
    if (document.readyState !== 'loading') return resolve();
    let knownEnd: Node | undefined;
    // Pages in the background have no frames.
    const timer = setInterval(() => {
      const end = findEnd();
      if (end !== knownEnd && isBehindFooter(end)) settleAtStandstill();
      knownEnd = end;
    }, LOOK_INTERVAL_MS);
    const settle = (): void => {
      clearInterval(timer);
      resolve();
    };
    const settleAtStandstill = debounce(settle, STANDSTILL_MS);
    document.addEventListener('DOMContentLoaded', settle, { once: true });
  }));
}

/**
 * Calls `follow` now and, until the page is there, before each frame that shows more of it. A mutation
 * observer would be told of thousands of single nodes.
 */
export function followArrivingPage(follow: () => void): void {
  let knownEnd: Node | undefined;
  let frame = 0;
  const look = (): void => {
    frame = requestAnimationFrame(look);
    const end = findEnd();
    if (end === knownEnd) return;
    knownEnd = end;
    follow();
  };
  void waitForPage().then(() => cancelAnimationFrame(frame));
  look();
}

/** Gives the node that has arrived last. */
function findEnd(): Node {
  let node: Node = document;
  while (node.lastChild) node = node.lastChild;
  return node;
}

function isBehindFooter(end: Node): boolean {
  return document.getElementById('footer')?.contains(end) === false;
}
