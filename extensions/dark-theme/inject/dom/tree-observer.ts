import { callSafely } from './call-safely.ts';
import { addDOMReadyListener, isDOMReady, removeDOMReadyListener } from './document-readiness.ts';
import { limitRounds } from './limited-rounds.ts';

/** A batch with more records or more added nodes is not looked at element by element. */
const HUGE_MUTATIONS_COUNT = 1000;

export interface ElementsTreeOperations {
  additions: Set<Element>;
  moves: Set<Element>;
  deletions: Set<Element>;
}

type ObservedRoot = Document | ShadowRoot;

export interface TreeObserverCallbacks {
  onMinorMutations(root: ObservedRoot, operations: ElementsTreeOperations): void;
  onHugeMutations(root: ObservedRoot): void;
}

interface SharedObserver {
  subscribers: Set<TreeObserverCallbacks>;
  stop(): void;
}

const sharedObservers = new Map<ObservedRoot, SharedObserver>();

/** Reports element changes anywhere below `root`. All subscribers of a root share one observer. */
export function createOptimizedTreeObserver(
  root: ObservedRoot,
  callbacks: TreeObserverCallbacks,
): { disconnect(): void } {
  const shared = sharedObservers.get(root) ?? startSharedObserver(root);
  shared.subscribers.add(callbacks);
  return {
    disconnect() {
      const wasLast = shared.subscribers.delete(callbacks) && shared.subscribers.size === 0;
      if (!wasLast) return;
      shared.stop();
      sharedObservers.delete(root);
    },
  };
}

function startSharedObserver(root: ObservedRoot): SharedObserver {
  const subscribers = new Set<TreeObserverCallbacks>();
  let hadHugeMutations = false;

  const reportHugeMutations = (): void => {
    subscribers.forEach((subscriber) => callSafely(() => subscriber.onHugeMutations(root)));
  };

  let records: MutationRecord[] = [];
  const reportMutations = limitRounds(() => {
    const batch = records;
    records = [];
    if (!isHugeMutation(batch)) {
      const operations = getElementsTreeOperations(batch);
      subscribers.forEach((subscriber) => {
        callSafely(() => subscriber.onMinorMutations(root, operations));
      });
      return;
    }
    // A long page arrives in many huge batches: the first shows what there is, the rest can wait.
    if (!hadHugeMutations || isDOMReady()) reportHugeMutations();
    else addDOMReadyListener(reportHugeMutations);
    hadHugeMutations = true;
  });
  const observer = new MutationObserver((newRecords) => {
    // In a hidden page, which has no frames, they could come to wait by the million.
    if (records.length <= HUGE_MUTATIONS_COUNT) records = records.concat(newRecords);
    reportMutations();
  });
  observer.observe(root, { childList: true, subtree: true });

  const shared: SharedObserver = {
    subscribers,
    stop() {
      observer.disconnect();
      reportMutations.cancel();
      removeDOMReadyListener(reportHugeMutations);
    },
  };
  sharedObservers.set(root, shared);
  return shared;
}

function isHugeMutation(records: readonly MutationRecord[]): boolean {
  if (records.length > HUGE_MUTATIONS_COUNT) return true;
  let addedNodesCount = 0;
  return records.some((record) => {
    addedNodesCount += record.addedNodes.length;
    return addedNodesCount > HUGE_MUTATIONS_COUNT;
  });
}

/**
 * Gives the outermost elements that a batch added and deleted, and all that it moved. Those are among
 * the added ones too: a move is a removal and an insertion.
 */
function getElementsTreeOperations(records: readonly MutationRecord[]): ElementsTreeOperations {
  const additions = new Set<Element>();
  const moves = new Set<Element>();
  const deletions = new Set<Element>();
  for (const record of records) {
    for (const node of record.addedNodes) {
      if (node instanceof Element && node.isConnected) additions.add(node);
    }
    for (const node of record.removedNodes) {
      if (!(node instanceof Element)) continue;
      if (node.isConnected) {
        moves.add(node);
        additions.delete(node);
      } else {
        deletions.add(node);
      }
    }
  }
  return { additions: keepOutermost(additions), moves, deletions: keepOutermost(deletions) };
}

function keepOutermost(elements: Set<Element>): Set<Element> {
  const isInner = (element: Element): boolean =>
    element.parentElement !== null && elements.has(element.parentElement);
  return new Set([...elements].filter((element) => !isInner(element)));
}
