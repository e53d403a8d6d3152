// The next page of a site mostly has the same linked sheets. To read them takes longer than all else, so
// the background keeps what was made of them, and the next page shows that at once:
//
//   theme arrives     sheets show what is kept, and are not read
//   page is drawn     they are read, one after another; the new rules, mostly the same ones, take over
//   images are known  so do those that lacked some until then
//   page has loaded   what is new is kept for the next page
import { MessageTypeCStoBG } from '../../shared/messages.ts';
import type { KeptSheet, KeptTheme } from '../../shared/messages.ts';
import { sendMessage } from '../background-channel.ts';
import { addReadyStateCompleteListener } from '../dom/document-readiness.ts';
import { firstPaint } from '../dom/first-paint.ts';
import { StyleClass } from '../dynamic-theme/marks.ts';
import { countRules, getSheetKey, setKeptSheets } from '../dynamic-theme/sheets/kept-sheets.ts';
import type { StyleElement, StyleManager } from '../dynamic-theme/types.ts';
import { variablesStore } from '../dynamic-theme/variables/custom-properties.ts';
import type { ActiveTheme } from './active-theme.ts';
import {
  createOrUpdateOverrideStyle,
  findOverrideStyle,
  updateStaticStyle,
} from './static-styles.ts';

/** A page can load for ever, and never rest. */
const LONGEST_LOAD_MS = 3000;
const LONGEST_WORK_MS = 500;
/** By then the images are known that the page shows. */
const IMAGES_MS = 1000;

let keptTheme: KeptTheme | null = null;
let managers: ReadonlyMap<StyleElement, StyleManager> = new Map();
let check: AbortController | null = null;
/** While sheets show what is kept without being read. */
let isUnread = false;
const readListeners = new Set<() => void>();

/** Only what was made with the same settings and fixes is of use. */
export function useKeptTheme(theme: KeptTheme | undefined, active: ActiveTheme): void {
  // What an earlier theme has kept gives way at once.
  showOwnRules();
  hideSurroundings();
  stopKeepingTheme();
  if (!theme || theme.key !== getKey(active)) return;
  keptTheme = theme;
  isUnread = true;
  setKeptSheets(theme.sheets);
  variablesStore.setKeptUses(theme.variableUses);
  // What is kept lacks the colours of a variable for which no earlier page had that use.
  variablesStore.watchTypeChanges(showOwnRulesSoon);
}

function getKey({ theme, fix }: ActiveTheme): string {
  return JSON.stringify([theme, fix]);
}

/** The theme's own rules that kept sheets count on. */
export function getKeptSurroundings(): string {
  return keptTheme?.surroundings ?? '';
}

/** Calls back once all is known of the page's sheets, at once if it is. */
export function whenSheetsAreRead(listener: () => void): void {
  if (isUnread) readListeners.add(listener);
  else listener();
}

/** Reads what has not been read, and keeps what is new for the site's next page. */
export async function checkKeptTheme(
  pageManagers: typeof managers,
  active: ActiveTheme,
): Promise<void> {
  if (active.isIFrame) return;
  managers = pageManagers;
  check?.abort();
  check = new AbortController();
  const { signal } = check;

  await Promise.race([firstPaint(), sleep(LONGEST_LOAD_MS)]);
  await rest();
  for (const manager of managers.values()) {
    if (signal.aborted) return;
    if (manager.check()) await rest();
  }
  if (signal.aborted) return;
  variablesStore.unwatchTypeChanges(showOwnRulesSoon);
  isUnread = false;
  readListeners.forEach((listener) => listener());
  readListeners.clear();

  await sleep(IMAGES_MS);
  if (signal.aborted) return;
  const lastTheme = keptTheme;
  showOwnRules();
  forgetKeptTheme();

  await Promise.race([new Promise<void>(addReadyStateCompleteListener), sleep(LONGEST_LOAD_MS)]);
  if (!signal.aborted) keepTheme(getKey(active), lastTheme);
}

export function stopKeepingTheme(): void {
  check?.abort();
  forgetKeptTheme();
}

function forgetKeptTheme(): void {
  variablesStore.unwatchTypeChanges(showOwnRulesSoon);
  variablesStore.setKeptUses(new Map());
  readListeners.clear();
  setKeptSheets(new Map());
  keptTheme = null;
  isUnread = false;
}

function showOwnRulesSoon(changedNames: readonly string[]): void {
  if (changedNames.length > 0) queueMicrotask(showOwnRules);
}

function showOwnRules(): void {
  for (const manager of managers.values()) {
    manager.check();
    manager.uncover();
  }
}

function keepTheme(key: string, lastTheme: KeptTheme | null): void {
  const theme = {
    key,
    sheets: getLinkedSheets(),
    surroundings: getSurroundings(),
    variableUses: variablesStore.getUses(),
  };
  if (theme.surroundings !== lastTheme?.surroundings) hideSurroundings();
  if (theme.sheets.size === 0 || (lastTheme && isPartOf(theme, lastTheme))) return;
  void sendMessage({ type: MessageTypeCStoBG.KEEP_THEME, data: theme });
}

function hideSurroundings(): void {
  updateStaticStyle(StyleClass.kept, '');
}

function getLinkedSheets(): Map<string, KeptSheet> {
  const sheets = new Map<string, KeptSheet>();
  for (const [element, manager] of managers) {
    const { sheet } = element;
    const key = getSheetKey(element);
    const css = manager.getText();
    if (css === null || key === null || !sheet || sheet.disabled) continue;
    sheets.set(key, { css, ruleCount: countRules(sheet) });
  }
  return sheets;
}

function getSurroundings(): string {
  const { sheet } = createOrUpdateOverrideStyle(StyleClass.variables);
  const variables = Array.from(sheet?.cssRules ?? [], ({ cssText }) => cssText);
  const inversion = findOverrideStyle(StyleClass.invert)?.textContent ?? '';
  return [...variables, inversion].join('\n');
}

function isPartOf({ sheets, surroundings, variableUses }: KeptTheme, known: KeptTheme): boolean {
  return (
    surroundings === known.surroundings &&
    hasAll(known.sheets, sheets) &&
    hasAll(known.variableUses, variableUses)
  );
}

function hasAll(known: ReadonlyMap<string, object>, part: ReadonlyMap<string, object>): boolean {
  return Array.from(part).every(
    ([name, value]) => JSON.stringify(value) === JSON.stringify(known.get(name)),
  );
}

function rest(): Promise<unknown> {
  return new Promise((resolve) => requestIdleCallback(resolve, { timeout: LONGEST_WORK_MS }));
}

function sleep(milliseconds: number): Promise<void> {
  return new Promise((resolve) => setTimeout(resolve, milliseconds));
}
