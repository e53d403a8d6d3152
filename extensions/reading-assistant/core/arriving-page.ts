/**
 * Calls `follow` now and, until the page has loaded, before each frame that shows more of it. A mutation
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
  document.addEventListener('DOMContentLoaded', () => cancelAnimationFrame(frame), { once: true });
  look();
}

/** Settles when the whole page is there. */
export async function waitForPage(): Promise<void> {
  if (document.readyState !== 'loading') return;
  await new Promise((resolve) => {
    document.addEventListener('DOMContentLoaded', resolve, { once: true });
  });
}

/** Gives the node that has arrived last. */
function findEnd(): Node {
  let node: Node = document;
  while (node.lastChild) node = node.lastChild;
  return node;
}
