// Pages can have hundreds of style elements in one parent. One observer for each parent tells those
// whose neighbourhood has changed; an observer for each element would make every new style cost more
// than the one before.
interface WatchedParent {
  observer: MutationObserver;
  children: number;
}

const parents = new WeakMap<Node, WatchedParent>();
const listeners = new WeakMap<Node, () => void>();

/**
 * Calls back when a node loses its place or what stands before it changes, until the function that it
 * gives is called.
 */
export function watchPreviousSibling(node: Node, onChange: () => void): () => void {
  const parent = node.parentNode;
  if (!parent) return () => {};
  const watched = parents.get(parent) ?? startObserver(parent);
  watched.children++;
  listeners.set(node, onChange);
  return () => {
    if (!listeners.delete(node)) return;
    watched.children--;
    if (watched.children > 0) return;
    watched.observer.disconnect();
    parents.delete(parent);
  };
}

function startObserver(parent: Node): WatchedParent {
  const observer = new MutationObserver((records) => {
    const affected = new Set<Node | null>();
    for (const { removedNodes, nextSibling } of records) {
      removedNodes.forEach((node) => affected.add(node));
      affected.add(nextSibling);
    }
    for (const node of affected) if (node) listeners.get(node)?.();
  });
  observer.observe(parent, { childList: true });
  const watched = { observer, children: 0 };
  parents.set(parent, watched);
  return watched;
}
