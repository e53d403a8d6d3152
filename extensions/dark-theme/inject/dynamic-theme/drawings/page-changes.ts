// Tells that the page may show something else. Any change can matter: a class on the button around a sign, a photo
// that fades in below a name, or a box that is checked far away. Some pages change all the time, so there is a
// single report, until the next one is asked for.

/** What changes without a trace in the markup, and not by what a user does, which is answered at once. */
const eventTypes = ['load', 'scrollend', 'transitionend', 'animationend'];

let waiting = new AbortController();
let observer: MutationObserver | null = null;

/** Takes roots of shadow trees, too: the document hears little of what happens there. */
export function awaitPageChange(roots: Iterable<Node>, report: () => void): void {
  ignorePageChanges();
  waiting = new AbortController();
  const { signal } = waiting;
  const end = (): void => {
    ignorePageChanges();
    report();
  };
  observer = new MutationObserver(end);
  for (const root of [document, ...roots]) {
    observer.observe(root, { attributes: true, childList: true, subtree: true });
    for (const type of eventTypes) root.addEventListener(type, end, { capture: true, signal });
  }
}

export function ignorePageChanges(): void {
  waiting.abort();
  observer?.disconnect();
}

/** Takes an action of ours, which is no change of the page's. */
export function writeUnnoticed(write: () => void): void {
  write();
  observer?.takeRecords();
}
