// Finds the page's styles in the document and in all shadow trees, and reports which ones come,
// change, move and go.
import {
  addDOMReadyListener,
  isDOMReady,
  removeDOMReadyListener,
} from '../../dom/document-readiness.ts';
import { limitRounds } from '../../dom/limited-rounds.ts';
import { getSearchRoots } from '../../dom/search-roots.ts';
import { iterateShadowHosts } from '../../dom/shadow-hosts.ts';
import {
  createOptimizedTreeObserver,
  type ElementsTreeOperations,
} from '../../dom/tree-observer.ts';
import { checkImageSelectors } from '../images/awaited-elements.ts';
import {
  collectUndefinedElements,
  isCustomElement,
  recordUndefinedElement,
  unsubscribeFromDefineCustomElements,
  watchWhenCustomElementsDefined,
} from './custom-elements.ts';
import { getManageableStyles, getStylesInTree, shouldManageStyle } from './manageable-styles.ts';
import { PageEvent } from '../marks.ts';
import type { StyleChanges, StyleElement } from '../types.ts';

type Root = Document | ShadowRoot;

export interface StyleWatcher {
  styleChanges(changes: StyleChanges): void;
  /** Comes before the styles in the shadow tree are reported. */
  shadowRootDiscovered(root: ShadowRoot): void;
  /** Comes some time after a shadow tree has left the page. If it returns, it is discovered again. */
  shadowRootLost(root: ShadowRoot): void;
}

/** Pages also take out what they put back at once. */
const LOSS_DELAY_MS = 1000;

let watch: StyleWatch | null = null;

/** Follows all styles but reports none of the current ones. Ends an earlier watch. */
export function watchForStyleChanges(
  currentStyles: Iterable<StyleElement>,
  watcher: StyleWatcher,
): void {
  stopWatchingForStyleChanges();
  watch = new StyleWatch(currentStyles, watcher);
  watch.start();
}

export function stopWatchingForStyleChanges(): void {
  watch?.stop();
  watch = null;
}

class StyleWatch {
  readonly #watcher: StyleWatcher;
  readonly #knownStyles: Set<StyleElement>;
  /** Each with what ends its watch. */
  readonly #observedRoots = new Map<Root, AbortController>();
  #isLossDue = false;
  readonly #attachingHosts = new Set<Element>();

  constructor(currentStyles: Iterable<StyleElement>, watcher: StyleWatcher) {
    this.#knownStyles = new Set(currentStyles);
    this.#watcher = watcher;
  }

  start(): void {
    this.#observe(document);
    watchWhenCustomElementsDefined((elements) =>
      this.#report({ created: this.#explore(elements) }),
    );
    this.#exploreDocument();
    // The parser adds shadow trees without a sign.
    if (!isDOMReady()) addDOMReadyListener(this.#exploreDocument);
  }

  stop(): void {
    this.#observedRoots.forEach((watching) => watching.abort());
    this.#observedRoots.clear();
    removeDOMReadyListener(this.#exploreDocument);
    unsubscribeFromDefineCustomElements();
  }

  readonly #exploreDocument = (): void => {
    this.#report({ created: this.#explore([document]) });
  };

  /** Gives the styles in and below the nodes, and follows all shadow trees on the way. */
  #explore(nodes: Iterable<Node & ParentNode>): StyleElement[] {
    const styles: StyleElement[] = [];
    for (const node of nodes) {
      styles.push(...getStylesInTree(node));
      collectUndefinedElements(node);
      iterateShadowHosts(node, ({ shadowRoot }) => {
        if (!this.#observe(shadowRoot)) return;
        this.#watcher.shadowRootDiscovered(shadowRoot);
        styles.push(...getStylesInTree(shadowRoot));
        collectUndefinedElements(shadowRoot);
      });
    }
    return styles;
  }

  /** Says whether the root is a new one. */
  #observe(root: Root): boolean {
    if (this.#observedRoots.has(root)) return false;
    const watching = new AbortController();
    this.#observedRoots.set(root, watching);
    const { signal } = watching;
    const treeObserver = createOptimizedTreeObserver(root, {
      onMinorMutations: (_root, operations) => this.#onMinorMutations(operations),
      onHugeMutations: () => this.#onHugeMutations(root),
    });
    let changes: MutationRecord[] = [];
    const reportChanges = limitRounds(() => {
      const batch = changes;
      changes = [];
      this.#onAttributeChanges(batch);
    });
    const attributeObserver = new MutationObserver((records) => {
      changes.push(...records.filter(({ target }) => this.#isStyle(target)));
      if (changes.length > 0) reportChanges();
    });
    attributeObserver.observe(root, {
      attributeFilter: ['rel', 'disabled', 'media', 'href'],
      subtree: true,
    });
    signal.addEventListener('abort', () => {
      treeObserver.disconnect();
      attributeObserver.disconnect();
      reportChanges.cancel();
    });
    root.addEventListener(PageEvent.shadowDomAttaching, this.#onShadowAttaching, { signal });
    root.addEventListener(PageEvent.updateSheet, this.#onSheetChange, { signal, capture: true });
    return true;
  }

  #onMinorMutations({ additions, moves, deletions }: ElementsTreeOperations): void {
    const roots = getSearchRoots(additions);
    const toExplore = new Set(roots);
    for (const root of roots) {
      checkImageSelectors(root);
      if (!(root instanceof Element)) continue;
      if (isCustomElement(root)) recordUndefinedElement(root);
      // What gets a shadow tree late is often filled at the same time.
      for (const host of [root.parentElement, root.previousElementSibling]) {
        if (host?.shadowRoot && !this.#observedRoots.has(host.shadowRoot)) toExplore.add(host);
      }
    }
    this.#report({
      created: this.#explore(toExplore),
      moved: [...moves].flatMap(getManageableStyles),
      // What went can be a large tree.
      removed: deletions.size > 0 ? this.#getLostStyles() : [],
    });
    if (deletions.size > 0) this.#expectLostRoots();
  }

  #onHugeMutations(root: Root): void {
    checkImageSelectors(root);
    this.#report({
      created: this.#explore([root]),
      // Whether one has moved is cheaper to see for whoever keeps something at its side.
      moved: [...this.#knownStyles].filter((style) => style.isConnected),
      removed: this.#getLostStyles(),
    });
    this.#expectLostRoots();
  }

  /** A shadow tree that is still watched would stay in memory, and the old page around it too. */
  #expectLostRoots(): void {
    if (this.#isLossDue) return;
    this.#isLossDue = true;
    setTimeout(() => {
      this.#isLossDue = false;
      for (const [root, watching] of this.#observedRoots) {
        if (root.isConnected || root instanceof Document) continue;
        watching.abort();
        this.#observedRoots.delete(root);
        this.#watcher.shadowRootLost(root);
      }
    }, LOSS_DELAY_MS);
  }

  #getLostStyles(): StyleElement[] {
    return [...this.#knownStyles].filter((style) => !style.isConnected);
  }

  #isStyle(node: Node): boolean {
    return this.#knownStyles.has(node as StyleElement) || shouldManageStyle(node);
  }

  #onAttributeChanges(records: MutationRecord[]): void {
    const updated = new Set<StyleElement>();
    const removed = new Set<StyleElement>();
    for (const { target, attributeName } of records) {
      const isKnown = this.#knownStyles.has(target as StyleElement);
      if (target.isConnected && shouldManageStyle(target)) {
        // A known style's medium is followed by what is known of it.
        if (!isKnown || attributeName !== 'media') updated.add(target);
      } else if (isKnown) {
        removed.add(target as StyleElement);
      }
    }
    this.#report({ updated, removed });
  }

  /** A sheet that no screen showed may have got another medium. */
  readonly #onSheetChange = ({ target }: Event): void => {
    const style = target as StyleElement;
    if (this.#knownStyles.has(style)) return;
    // One that has just been added is reported by then.
    queueMicrotask(() => {
      const isWatching = this.#observedRoots.size > 0;
      if (isWatching && shouldManageStyle(style)) this.#report({ created: [style] });
    });
  };

  readonly #onShadowAttaching = ({ target }: Event): void => {
    if (!(target instanceof Element)) return;
    this.#attachingHosts.add(target);
    if (this.#attachingHosts.size > 1) return;
    // The event comes just before there is a shadow root.
    queueMicrotask(() => {
      const hosts = [...this.#attachingHosts];
      this.#attachingHosts.clear();
      const isWatching = this.#observedRoots.size > 0;
      if (isWatching) this.#report({ created: this.#explore(hosts) });
    });
  };

  #report(changes: Partial<Record<keyof StyleChanges, Iterable<StyleElement>>>): void {
    const isKnown = (style: StyleElement): boolean => this.#knownStyles.has(style);
    const created = new Set(Array.from(changes.created ?? []).filter((style) => !isKnown(style)));
    const updated = new Set(changes.updated);
    const removed = new Set(changes.removed);
    const moved = new Set(Array.from(changes.moved ?? []).filter(isKnown));
    if (created.size + updated.size + removed.size + moved.size === 0) return;
    for (const style of removed) this.#knownStyles.delete(style);
    for (const style of [...created, ...updated]) this.#knownStyles.add(style);
    this.#watcher.styleChanges({ created, updated, removed, moved });
  }
}
