// The companion of a page's style element or link: it holds the themed rules, right behind its source
// so that they win and lose against the page's other styles as the source's own do.
import { isInEditor } from '../../dom/editors.ts';
import { paceCalls } from '../../dom/paced-calls.ts';
import { OWN_CLASS, StyleClass } from '../marks.ts';
import { limitToScreen } from './screen-media.ts';
import { watchPreviousSibling } from './sibling-watcher.ts';
import { applyStyle, getSheet, removeStyle, writeStyleText } from './style-text.ts';
import type { StyleElement } from '../types.ts';

/** A page that moves its styles without end is left to itself. */
const MAX_MOVES = 10;

const SVG_NAMESPACE = 'http://www.w3.org/2000/svg';

type SyncStyleElement = HTMLStyleElement | SVGStyleElement;

/** Those of this copy of the script; any other was left behind by an earlier one. */
const ownSyncStyles = new WeakSet<Element>();

export class SyncStyle {
  readonly #source: StyleElement;
  readonly #onRestore: () => void;
  #element: SyncStyleElement | null;
  /** The one that was filled. An element that is moved, be it with its parent, gets a new one. */
  #sheet: CSSStyleSheet | null = null;
  #stopWatching = (): void => {};
  #moveCount = 0;

  /** Calls back when the rules are gone because the element had to be put back into its place. */
  constructor(source: StyleElement, onRestore: () => void) {
    this.#source = source;
    this.#onRestore = onRestore;
    this.#element = findAbandonedSyncStyle(source);
  }

  /** Gives a sheet of these rules in its place; nothing while there is no place. */
  prepareSheet(css: string): CSSStyleSheet | null {
    const element = (this.#element ??= createElement(this.#source));
    ownSyncStyles.add(element);
    const media = getMedia(this.#source);
    if (element.media !== media) element.media = media;
    writeStyleText(element, css);
    this.#place(element);
    applyStyle(element);
    this.#sheet = getSheet(element);
    return this.#sheet;
  }

  /** Gives the sheet as it is, for rules that are all in its text: it can have been moved with them. */
  keepSheet(): CSSStyleSheet | null {
    this.#sheet = this.#element && getSheet(this.#element);
    return this.#sheet;
  }

  /** Applies where and while the source does, as far as that is on a screen. */
  followSource(): void {
    const media = this.#element && getSheet(this.#element)?.media;
    const wanted = getMedia(this.#source);
    // The attribute would do as well, but a change of it empties the sheet.
    if (media && media.mediaText !== wanted) media.mediaText = wanted;
  }

  /** Follows a source that may have been moved. */
  restore(): void {
    if (this.#isLost() && ++this.#moveCount <= MAX_MOVES) this.#putBack();
  }

  pause(): void {
    this.#stopWatching();
    this.#putBackPaced.stop();
  }

  remove(): void {
    this.pause();
    if (this.#element) removeStyle(this.#element);
  }

  readonly #putBack = (): void => {
    if (!this.#element || !this.#isLost()) return;
    this.#place(this.#element);
    this.#onRestore();
  };

  readonly #putBackPaced = paceCalls(this.#putBack, MAX_MOVES);

  /** Whether the rules no longer apply where they should. A source that is gone needs none. */
  #isLost(): boolean {
    if (!this.#element || !this.#source.isConnected) return false;
    return !this.#isInPlace(this.#element) || getSheet(this.#element) !== this.#sheet;
  }

  #isInPlace(element: SyncStyleElement): boolean {
    return isInEditor(this.#source) ? element.isConnected : this.#source.nextSibling === element;
  }

  #place(element: SyncStyleElement): void {
    if (!this.#isInPlace(element)) {
      if (isInEditor(this.#source)) getScopeEnd(this.#source).append(element);
      else this.#source.after(element);
    }
    this.#stopWatching();
    this.#stopWatching = watchPreviousSibling(element, () => {
      if (this.#isLost()) this.#putBackPaced();
    });
  }
}

/** Where a style still comes after its source, but in nobody's text: the body can be what is edited. */
function getScopeEnd(source: StyleElement): Node & ParentNode {
  const root = source.getRootNode();
  return root instanceof ShadowRoot ? root : document.documentElement;
}

function createElement(source: StyleElement): SyncStyleElement {
  const element =
    source instanceof SVGStyleElement
      ? document.createElementNS(SVG_NAMESPACE, 'style')
      : document.createElement('style');
  element.classList.add(OWN_CLASS, StyleClass.sync);
  return element;
}

function getMedia({ sheet, media }: StyleElement): string {
  if (!sheet) return limitToScreen(media ? media.toLowerCase().split(/,\s*/) : []);
  return sheet.disabled ? 'not all' : limitToScreen(sheet.media);
}

function findAbandonedSyncStyle(source: StyleElement): SyncStyleElement | null {
  let sibling = source.nextElementSibling;
  while (sibling?.classList.contains(OWN_CLASS)) {
    if (isSyncStyle(sibling) && !ownSyncStyles.has(sibling)) return sibling;
    sibling = sibling.nextElementSibling;
  }
  return null;
}

function isSyncStyle(element: Element): element is SyncStyleElement {
  return element.classList.contains(StyleClass.sync);
}
