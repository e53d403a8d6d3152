// Where the rules of a page's style element or link come from: from its own sheet where the browser
// lets us read all of it, else from a copy that is built from the texts of the foreign sheets.
import { isImportRule } from '../../dom/css-rules.ts';
import { hasArrived, watchForBrokenSheets } from './broken-sheets.ts';
import { copyStyleSheet, readRules, type SheetCopy, sheetLoading } from './css-loader.ts';
import type { StyleElement } from '../types.ts';

/** Its sheets hold nothing but font faces, and very many pages import them. */
export const WEB_FONTS_ORIGIN = 'https://fonts.googleapis.com/';

export class StyleSource {
  readonly #element: StyleElement;
  /** Belongs to the sheet that the element had then; without rules when none could be had. */
  #copy: (SheetCopy & { source: CSSStyleSheet }) | null = null;
  readonly #missingAddresses = new Set<string>();
  #changeCount = 0;

  constructor(element: StyleElement) {
    this.#element = element;
    watchForBrokenSheets(element.getRootNode());
  }

  /** Gives nothing while the rules have to be loaded first. */
  read(): CSSRuleList | null {
    const { sheet } = this.#element;
    if (!sheet) return null;
    const rules = readRules(sheet);
    if (this.#copy?.source === sheet) return this.#copy.rules ?? rules;
    return rules && !hasForeignImport(rules) ? rules : null;
  }

  /** Whether the browser shows rules that `read` can't give. */
  get lacksRules(): boolean {
    return this.#copy?.lacksRules ?? false;
  }

  /** For a line that is back. */
  forgetFailures(): void {
    this.#missingAddresses.clear();
    this.forgetCopy();
  }

  /** For a source whose rules have changed. */
  forgetCopy(): void {
    this.#copy = null;
    this.#changeCount++;
  }

  /** Whether there is anything to wait for or to fetch. */
  canLoad(): boolean {
    const { sheet, textContent } = this.#element;
    if (sheet) return this.#copy?.source !== sheet;
    return this.#element instanceof HTMLLinkElement || /@import/i.test(textContent ?? '');
  }

  /** Calls back before it fetches anything. Afterwards `read` gives whatever can be had. */
  async load(signal: AbortSignal, onFetch: () => void): Promise<void> {
    if (!this.#element.sheet) await sheetLoading(this.#element, signal);
    const { sheet } = this.#element;
    if (!sheet || signal.aborted || this.read()) return;
    const changeCount = this.#changeCount;
    if (hasArrived(sheet.href) !== false) onFetch();
    const copy = await copyStyleSheet(sheet, this.#missingAddresses);
    const hasChanged = this.#element.sheet !== sheet || this.#changeCount !== changeCount;
    if (hasChanged && !signal.aborted) await this.load(signal, onFetch);
    else this.#copy = { source: sheet, ...copy };
  }
}

function hasForeignImport(rules: CSSRuleList): boolean {
  for (const rule of rules) {
    if (isImportRule(rule)) {
      if (!rule.styleSheet || rule.href.startsWith(WEB_FONTS_ORIGIN)) continue;
      if (hasArrived(rule.styleSheet.href) === false) continue;
      const importedRules = readRules(rule.styleSheet);
      if (!importedRules || hasForeignImport(importedRules)) return true;
    } else if (!(rule instanceof CSSLayerStatementRule)) {
      // Imports come first.
      return false;
    }
  }
  return false;
}
