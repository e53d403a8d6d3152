// Most pages of a site have the same linked sheets. What the theme has made of them on one page shows on
// the next, until they have been read there.
import type { KeptSheet } from '../../../shared/messages.ts';
import type { Scope } from '../images/matching-elements.ts';
import { paintImagesOf } from '../images/painted-images.ts';
import type { StyleElement, StyleSheetModifier } from '../types.ts';
import { readRules } from './css-loader.ts';
import { createOwnAdoptedSheet, writeOwnAdoptedSheet } from './own-sheets.ts';
import type { SyncStyle } from './sync-style.ts';

let keptSheets: ReadonlyMap<string, KeptSheet> = new Map();

export function setKeptSheets(sheets: ReadonlyMap<string, KeptSheet>): void {
  keptSheets = sheets;
}

/** Gives nothing for a style that is no link. */
export function getSheetKey(element: StyleElement): string | null {
  return element instanceof HTMLLinkElement ? `${element.media} ${element.href}` : null;
}

/** Unknown for a sheet of another site. */
export function countRules(sheet: CSSStyleSheet): number | undefined {
  return readRules(sheet)?.length;
}

/** Shows kept rules in the place of those that are worked out meanwhile. */
export class Cover {
  /** Whether nobody has asked for the sheet's own rules yet. */
  isUnread: boolean;
  readonly #syncStyle: SyncStyle;
  #css: string | null = null;
  /** Where the kept rules apply. */
  readonly #place: { ownerNode: StyleElement | null };

  /** Calls back when the sheet loads and is another one by now. That it has as many rules proves nothing. */
  constructor(element: StyleElement, syncStyle: SyncStyle, onNewSheet: () => void) {
    const kept = keptSheets.get(getSheetKey(element) ?? '');
    const isOutdated = ({ sheet }: StyleElement): boolean =>
      sheet !== null && countRules(sheet) !== kept?.ruleCount;
    this.#syncStyle = syncStyle;
    this.#place = { ownerNode: element };
    this.isUnread = kept !== undefined && !isOutdated(element);
    if (!kept || !this.isUnread) return;
    this.#css = kept.css;
    syncStyle.prepareSheet(kept.css);
    paintImagesOf(kept.css, element.getRootNode() as Scope, this.#place);
    element.addEventListener('load', () => {
      if (this.isUnread && isOutdated(element)) onNewSheet();
    });
  }

  /** Until the new rules are complete with their images, nobody sees them. */
  readonly prepareSheet = (css: string): CSSStyleSheet | null => {
    if (this.#css === null) return this.#syncStyle.prepareSheet(css);
    const sheet = createOwnAdoptedSheet();
    writeOwnAdoptedSheet(sheet, css);
    return sheet;
  };

  /** Whether some kept rules have no match among the new ones yet, as those with images at first. */
  isMissedIn(css: string): boolean {
    const rules = new Set(css.split('\n'));
    return this.#css !== null && !this.#css.split('\n').every((rule) => rules.has(rule));
  }

  /** Mostly the new rules are the same. */
  remove(modifier: StyleSheetModifier): void {
    const keptCSS = this.#css;
    this.isUnread = false;
    this.#css = null;
    this.#place.ownerNode = null;
    if (keptCSS === null) return;
    modifier.moveTo((css) =>
      css === keptCSS ? this.#syncStyle.keepSheet() : this.prepareSheet(css),
    );
  }
}
