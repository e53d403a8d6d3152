// Finds elements that come with colours of their own, and those whose colours change.
import { getSearchRoots, type SearchRoot } from '../../dom/search-roots.ts';
import { iterateShadowHosts } from '../../dom/shadow-hosts.ts';
import { createOptimizedTreeObserver } from '../../dom/tree-observer.ts';
import { createChangeCollector } from './change-collector.ts';
import { variablesStore } from '../variables/custom-properties.ts';
import { INLINE_STYLE_ATTRS } from './inline-colors.ts';
import { getInlineStyleElements, stopInlineOverrides } from './inline-styles.ts';

export interface InlineStyleWatcher {
  /** The colours of these elements may have changed. */
  elementStylesDidChange: (elements: readonly Element[]) => void;
  /** Reports roots that appear after the start. */
  shadowRootDiscovered: (root: ShadowRoot) => void;
}

let currentWatcher: InlineStyleWatcher | null = null;
/** Each with what ends its watch. */
const watchedRoots = new Map<Document | ShadowRoot, AbortController>();

export function watchForInlineStyles(watcher: InlineStyleWatcher): void {
  stopWatching();
  currentWatcher = watcher;
  deepWatchForInlineStyles(document, watcher);
  iterateShadowHosts(document, ({ shadowRoot }) => deepWatchForInlineStyles(shadowRoot, watcher));
}

/** For a shadow tree that an element got after it was added to the page: no mutation tells of it. */
export function watchShadowRootForInlineStyles(root: ShadowRoot): void {
  if (currentWatcher) discoverShadowRoot(root, currentWatcher);
}

/** For a shadow tree that has left the page. */
export function unwatchShadowRootForInlineStyles(root: ShadowRoot): void {
  watchedRoots.get(root)?.abort();
  watchedRoots.delete(root);
}

export function stopWatchingForInlineStyles(): void {
  stopWatching();
  stopInlineOverrides();
}

function stopWatching(): void {
  currentWatcher = null;
  watchedRoots.forEach((watching) => watching.abort());
  watchedRoots.clear();
}

function discoverShadowRoot(root: ShadowRoot, watcher: InlineStyleWatcher): void {
  if (watchedRoots.has(root)) return;
  watcher.shadowRootDiscovered(root);
  deepWatchForInlineStyles(root, watcher);
}

function deepWatchForInlineStyles(root: Document | ShadowRoot, watcher: InlineStyleWatcher): void {
  if (watchedRoots.has(root)) return;
  const watching = new AbortController();
  watchedRoots.set(root, watching);

  /** What is written meanwhile is no change of the page's. */
  function theme(elements: readonly Element[]): void {
    collectChanges(attributeObserver.takeRecords());
    watcher.elementStylesDidChange(elements);
    attributeObserver.takeRecords();
  }

  function discover(node: SearchRoot): void {
    theme(getInlineStyleElements(node));
    iterateShadowHosts(node, ({ shadowRoot }) => discoverShadowRoot(shadowRoot, watcher));
  }

  const treeObserver = createOptimizedTreeObserver(root, {
    onMinorMutations(_root, { additions }) {
      getSearchRoots(additions).forEach(discover);
      variablesStore.matchVariablesAndDependents();
    },
    onHugeMutations() {
      discover(root);
      variablesStore.matchVariablesAndDependents();
    },
  });

  const collector = createChangeCollector((elements) => {
    theme(elements);
    variablesStore.matchVariablesAndDependents();
  });
  const collectChanges = (records: readonly MutationRecord[]): void => {
    if (records.length > 0) collector.add(records.map(({ target }) => target as Element));
  };
  const attributeObserver = new MutationObserver(collectChanges);
  attributeObserver.observe(root, {
    attributes: true,
    attributeFilter: INLINE_STYLE_ATTRS,
    subtree: true,
  });

  watching.signal.addEventListener('abort', () => {
    treeObserver.disconnect();
    attributeObserver.disconnect();
    collector.stop();
  });
}
