/**
 * Puts a node into a parent that may not exist yet, leaving the finding and making of both to the
 * caller's callbacks. If the parent is there, the node is updated or created at once. Otherwise a
 * mutation observer and the ready state wait together, and the first to succeed ends both.
 */
export interface NodeAsapSpec<Target extends Node, Child extends Node> {
  selectNode(): Child | null;
  createNode(target: Target): void;
  updateNode(existing: Child): void;
  /** Finds the parent-to-be. */
  selectTarget(): Target | null;
  createTarget(): Target;
}

/**
 * Updates a node, or creates it as soon as its parent exists. Content scripts start before the page
 * has a head.
 */
export function createNodeAsap<Target extends Node, Child extends Node>(
  spec: NodeAsapSpec<Target, Child>,
  signal?: AbortSignal,
): void {
  if (signal?.aborted) return;
  const target = spec.selectTarget();
  if (target) {
    const existing = spec.selectNode();
    if (existing) spec.updateNode(existing);
    else spec.createNode(target);
    return;
  }

  const wait = new AbortController();
  const waitSignal = signal ? AbortSignal.any([signal, wait.signal]) : wait.signal;

  function finish(found: Target): void {
    wait.abort();
    // A node that appeared during the wait is kept as it is, without an update.
    if (!spec.selectNode()) spec.createNode(found);
  }

  const observer = new MutationObserver(() => {
    const found = spec.selectTarget();
    if (found) finish(found);
  });

  function onReadyStateChange(): void {
    // Only a completely loaded page that still lacks the parent gets one made.
    if (document.readyState === 'complete') finish(spec.selectTarget() ?? spec.createTarget());
  }

  if (document.readyState === 'complete') {
    onReadyStateChange();
    return;
  }
  document.addEventListener('readystatechange', onReadyStateChange, { signal: waitSignal });
  observer.observe(document, { childList: true, subtree: true });
  waitSignal.addEventListener('abort', () => observer.disconnect(), { once: true });
}
