// Builds copies of style sheets that the browser won't let us read, from their texts.
import { removeCSSComments } from '../../../shared/css-text.ts';
import {
  addReadyStateCompleteListener,
  isReadyStateComplete,
} from '../../dom/document-readiness.ts';
import { isImportRule } from '../../dom/css-rules.ts';
import { getAbsoluteURL } from '../../dom/urls.ts';
import { replaceCSSRelativeURLsWithAbsolute } from '../resources/css-urls.ts';
import { hasArrived, isBroken } from './broken-sheets.ts';
import { type ImportConditions, splitAtImports } from './import-statements.ts';
import { createSheetFromText, getSheetText, loadText } from '../source/sheet-texts.ts';
import type { StyleElement } from '../types.ts';

const MAX_IMPORT_DEPTH = 8;
const MAX_SHEETS = 100;
const MAX_TEXT_LENGTH = 5_000_000;

/**
 * Waits until an element's sheet has loaded with all that it imports, or has failed to. Some links never
 * tell, such as those that failed earlier: for them the wait ends with the page's load.
 */
export function sheetLoading(element: StyleElement, signal: AbortSignal): Promise<void> {
  return new Promise((resolve) => {
    const finish = (): void => {
      settled.abort();
      resolve();
    };
    const settled = new AbortController();
    const options = { passive: true, signal: settled.signal };
    element.addEventListener('load', finish, options);
    element.addEventListener('error', finish, options);
    signal.addEventListener('abort', finish, options);
    if (!isReadyStateComplete()) addReadyStateCompleteListener(finish);
  });
}

/** Gives nothing for a sheet of another origin. */
export function readRules(sheet: CSSStyleSheet): CSSRuleList | null {
  try {
    return sheet.cssRules;
  } catch {
    return null;
  }
}

export interface SheetCopy {
  /** Those of the sheet's imports included; null where there are none. */
  rules: CSSRuleList | null;
  /** Whether the browser shows more rules than could be had. */
  lacksRules: boolean;
}

/** Adds the addresses that can't be had to those that aren't asked for again. */
export async function copyStyleSheet(
  sheet: CSSStyleSheet,
  missingAddresses: Set<string>,
): Promise<SheetCopy> {
  const texts = new SheetTexts(missingAddresses);
  const text = await texts.getText(sheet);
  const rules = text ? createSheetFromText(text).cssRules : null;
  // What the browser has failed to load, too, isn't missed.
  const lacksRules = texts.missing.some((url) => hasArrived(url) ?? !isBroken(sheet));
  return { rules, lacksRules };
}

/** The texts that one copy is built from, within limits that real pages never reach. */
class SheetTexts {
  readonly missing: string[] = [];
  readonly #missingAddresses: Set<string>;
  readonly #loaded = new Map<string, Promise<string>>();
  #sheetCount = 0;
  #length = 0;

  constructor(missingAddresses: Set<string>) {
    this.#missingAddresses = missingAddresses;
  }

  async getText(sheet: CSSStyleSheet): Promise<string> {
    const rules = readRules(sheet);
    if (!rules) {
      const text = sheet.href ? await this.#loadWithImports(sheet.href, []) : '';
      // If it imports nothing, the page lacks the sheet itself.
      return isBroken(sheet) && this.#sheetCount === 1 ? '' : text;
    }
    const parts: string[] = [];
    const ownRules: CSSRule[] = [];
    for (const rule of rules) {
      if (!isImportRule(rule)) ownRules.push(rule);
      else if (rule.styleSheet)
        parts.push(limitText(await this.getText(rule.styleSheet), getConditions(rule)));
      // Their order is that of the layers.
      if (rule instanceof CSSLayerStatementRule) parts.push(rule.cssText);
    }
    parts.push(await getRulesText(sheet, ownRules));
    const base = sheet.href ?? document.baseURI;
    return replaceCSSRelativeURLsWithAbsolute(parts.join('\n'), base);
  }

  async #loadWithImports(url: string, importers: readonly string[]): Promise<string> {
    // A sheet that imports itself, be it by others, adds nothing.
    if (importers.includes(url) || importers.length > MAX_IMPORT_DEPTH) return '';
    if (++this.#sheetCount > MAX_SHEETS) return '';
    const text = await this.#load(url);
    this.#length += text.length;
    if (this.#length > MAX_TEXT_LENGTH) return '';

    const parts: string[] = [];
    for (const part of splitAtImports(text)) {
      if (typeof part === 'string') {
        parts.push(replaceCSSRelativeURLsWithAbsolute(part, url));
        continue;
      }
      const address = getAbsoluteURL(url, part.address);
      const importedText = await this.#loadWithImports(address, [...importers, url]);
      parts.push(limitText(closeBlocks(importedText), part));
    }
    return parts.join('\n');
  }

  #load(url: string): Promise<string> {
    const known = this.#loaded.get(url);
    if (known) return known;
    const text = this.#tryToLoad(url);
    this.#loaded.set(url, text);
    return text;
  }

  /** A sheet that can't be had leaves the others as they are. */
  async #tryToLoad(url: string): Promise<string> {
    // What the page failed to load is not fetched by other means.
    if (hasArrived(url) === false) return '';
    try {
      if (!this.#missingAddresses.has(url)) return await loadText(url);
    } catch {
      this.#missingAddresses.add(url);
    }
    this.missing.push(url);
    return '';
  }
}

function getConditions({ layerName, supportsText, media }: CSSImportRule): ImportConditions {
  return { layerName, supportsText, mediaText: media.mediaText };
}

function limitText(text: string, conditions: ImportConditions): string {
  const { layerName, supportsText, mediaText } = conditions;
  let limited = text;
  if (layerName !== null) limited = `@layer ${layerName} {\n${limited}\n}`;
  if (supportsText !== null) limited = `@supports (${supportsText}) {\n${limited}\n}`;
  if (mediaText) limited = `@media ${mediaText} {\n${limited}\n}`;
  return limited;
}

/**
 * What the browser writes lacks some of the values that refer to custom properties. So the sheet's own
 * text is better, unless a script has changed the rules since.
 */
async function getRulesText(sheet: CSSStyleSheet, rules: readonly CSSRule[]): Promise<string> {
  const written = writeRules(rules);
  const text = await Promise.resolve(getSheetText(sheet)).catch(() => '');
  return isClosed(text) && writeRules(parseRules(text)) === written ? text : written;
}

/** An imported sheet may leave blocks open, which would take in the rules behind it. */
function closeBlocks(text: string): string {
  return isClosed(text) ? text : writeRules(parseRules(text));
}

function parseRules(text: string): CSSRuleList {
  const sheet = new CSSStyleSheet();
  sheet.replaceSync(text);
  return sheet.cssRules;
}

function writeRules(rules: ArrayLike<CSSRule>): string {
  return Array.from(rules, ({ cssText }) => cssText).join('\n');
}

const closedTokens = /\\[^]|"(?:\\[^]|[^"\\\n])*"|'(?:\\[^]|[^'\\\n])*'|[^"'/{}()[\]\\]+/g;

function isClosed(text: string): boolean {
  const rest = removeCSSComments(text).replace(closedTokens, '');
  const count = (character: string): number => rest.split(character).length;
  return !/["']|\/\*/.test(rest) && ['{}', '()', '[]'].every(([a, b]) => count(a!) === count(b!));
}
