// Finds elements that come with colours of their own, and those whose colours change.
import { iterateShadowHosts } from '../dom/shadow-hosts.ts';
import { createOptimizedTreeObserver } from '../dom/tree-observer.ts';
import { createChangeCollector } from './change-collector.ts';
import { variablesStore } from './custom-properties.ts';
import { INLINE_STYLE_ATTRS } from './inline-colors.ts';
import { getInlineStyleElements, stopInlineOverrides } from './inline-styles.ts';

export interface InlineStyleWatcher {
  /** The colours of an element may have changed. */
  elementStyleDidChange: (element: Element) => void;
  /** Reports roots that appear after the start. */
  shadowRootDiscovered: (root: ShadowRoot) => void;
}

let currentWatcher: InlineStyleWatcher | null = null;
let watching = new AbortController();
/**
 * Keeps a root from getting a second pair of observers. It holds roots weakly, so a shadow tree
 * that the page drops can still be collected.
 */
let watchedRoots = new WeakSet<Document | ShadowRoot>();

export function watchForInlineStyles(watcher: InlineStyleWatcher): void {
  // Has to come first: it clears the current watcher and the set of watched roots. With the old
  // set, the document would count as watched and get no observers for the new watcher.
  stopWatching();
  currentWatcher = watcher;
  deepWatchForInlineStyles(document, watcher);
  // Roots found here are watched without a call of shadowRootDiscovered, which is kept for later
  // ones.
  iterateShadowHosts(document, ({ shadowRoot }) => deepWatchForInlineStyles(shadowRoot, watcher));
}

/** For a shadow tree that an element got after it was added to the page: no mutation tells of it. */
export function watchShadowRootForInlineStyles(root: ShadowRoot): void {
  if (currentWatcher) discoverShadowRoot(root, currentWatcher);
}

export function stopWatchingForInlineStyles(): void {
  stopWatching();
  stopInlineOverrides();
}

function stopWatching(): void {
  currentWatcher = null;
  watching.abort();
  // An aborted signal stays aborted, so the next start needs a new controller.
  watching = new AbortController();
  watchedRoots = new WeakSet();
}

function discoverShadowRoot(root: ShadowRoot, watcher: InlineStyleWatcher): void {
  // A host that is moved within the page arrives as an addition again; its root must not be
  // reported twice.
  if (watchedRoots.has(root)) return;
  watcher.shadowRootDiscovered(root);
  deepWatchForInlineStyles(root, watcher);
}

function deepWatchForInlineStyles(root: Document | ShadowRoot, watcher: InlineStyleWatcher): void {
  if (watchedRoots.has(root)) return;
  watchedRoots.add(root);
  const { signal } = watching;

  function discover(node: Element | Document | ShadowRoot): void {
    // After huge mutations this runs for the whole root, so the watcher can get elements that it
    // already knows.
    getInlineStyleElements(node).forEach(watcher.elementStyleDidChange);
    iterateShadowHosts(node, ({ shadowRoot }) => discoverShadowRoot(shadowRoot, watcher));
  }

  const treeObserver = createOptimizedTreeObserver(root, {
    onMinorMutations(_root, { additions }) {
      additions.forEach(discover);
      // Once for the whole batch, after its last element.
      variablesStore.matchVariablesAndDependents();
    },
    onHugeMutations() {
      discover(root);
      variablesStore.matchVariablesAndDependents();
    },
  });

  const collector = createChangeCollector((elements) => {
    elements.forEach(watcher.elementStyleDidChange);
    variablesStore.matchVariablesAndDependents();
  });
  const attributeObserver = new MutationObserver((records) => {
    collector.add(records.map(({ target }) => target as Element));
  });
  // Observing a subtree stops at shadow boundaries, which is why each root has observers of its
  // own.
  attributeObserver.observe(root, {
    attributes: true,
    attributeFilter: INLINE_STYLE_ATTRS,
    subtree: true,
  });

  signal.addEventListener('abort', () => {
    treeObserver.disconnect();
    attributeObserver.disconnect();
    collector.stop();
  });
}
