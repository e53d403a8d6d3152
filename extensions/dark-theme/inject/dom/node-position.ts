import { throttle } from '../../shared/throttle.ts';
import { observeHeadReplacement } from './head-replacement.ts';
import { paceCalls } from './paced-calls.ts';

const MAX_RETURNS = 10;

export interface NodePositionWatcher {
  stop(): void;
}

/**
 * Puts a node back into the head when the page moves or removes it: where it is now, or before all
 * styles of the head. It pauses when the page insists, so that the two never loop.
 */
export function watchForNodePosition(
  node: Node,
  mode: 'head' | 'head-start',
  onRestore: () => void = () => {},
): NodePositionWatcher {
  if (!node.parentNode) {
    throw new Error('Unable to watch for node position: parent element not found');
  }
  let parent: Node = node.parentNode;
  let prevSibling = mode === 'head' ? node.previousSibling : null;

  const observer = new MutationObserver(() => {
    if (isMisplaced()) restore();
  });

  function isMisplaced(): boolean {
    if (node.parentNode !== parent || !parent.isConnected) return true;
    return mode === 'head-start' && hasStyleBefore(node);
  }

  const putBack = paceCalls(() => {
    if (!findParent()) return;
    if (prevSibling && prevSibling.parentNode !== parent) prevSibling = parent.lastChild;
    parent.insertBefore(node, prevSibling ? prevSibling.nextSibling : parent.firstChild);
    observer.takeRecords();
    onRestore();
  }, MAX_RETURNS);
  const restore = throttle(putBack);

  /** Says whether there is a head to put the node into. */
  function findParent(): boolean {
    if (parent.isConnected) return true;
    const { head } = document;
    // The page is being written anew; the new head is seen when it comes.
    if (head) parent = head;
    observe();
    return head !== null;
  }

  function observe(): void {
    observer.observe(parent, { childList: true });
    observeHeadReplacement(observer);
  }

  observe();
  return {
    stop() {
      observer.disconnect();
      restore.cancel();
      putBack.stop();
    },
  };
}

function hasStyleBefore(node: Node): boolean {
  let sibling = node instanceof Element ? node.previousElementSibling : null;
  while (sibling && !sibling.matches('style, link[rel~="stylesheet" i]')) {
    sibling = sibling.previousElementSibling;
  }
  return sibling !== null;
}
