// Images load only once an element shows them. Those of rules that match nothing yet wait here.
import { getSheetScope } from '../../dom/css-rules.ts';
import { IterableWeakSet } from '../../dom/iterable-weak-set.ts';
import { AsyncQueue } from '../timing/frame-budget-queue.ts';
import type { DeclarationSource } from '../types.ts';
import { getOutermostSheet, ignoreStates, type Scope } from './matching-elements.ts';

/** What to do once an element matches, by selector. */
type Waiters = Map<string, Array<() => void>>;

/** A sheet, or what stands for one that has yet to load. Without an owner it has left the page. */
export interface SheetPlace {
  readonly ownerNode: Node | null;
}

/** For each sheet, which can leave the page. */
let waitersByScope = new WeakMap<Scope, Map<SheetPlace, Waiters>>();

/** Hundreds of selectors on a long page take their time. */
const checks = new AsyncQueue();

/** Settles once an element matches the rule's selector, whatever its state. */
export async function waitForElement(rule: DeclarationSource): Promise<void> {
  const { parentStyleSheet, selectorText } = rule;
  const sheet = parentStyleSheet && getOutermostSheet(parentStyleSheet);
  const scope = sheet && getSheetScope(sheet);
  // A constructed sheet has no scope, but whoever constructs one uses it.
  if (scope && selectorText) await waitForMatch(scope, sheet, selectorText);
}

export async function waitForMatch(
  scope: Scope,
  sheet: SheetPlace,
  selectorText: string,
): Promise<void> {
  const selector = ignoreStates(selectorText);
  const sheets = waitersByScope.get(scope) ?? new Map<SheetPlace, Waiters>();
  waitersByScope.set(scope, sheets);
  const waiters: Waiters = sheets.get(sheet) ?? new Map();
  sheets.set(sheet, waiters);
  await new Promise<void>((release) => {
    const others = waiters.get(selector);
    if (others) others.push(release);
    else waiters.set(selector, [release]);
    checks.addTask(() => checkSelector(scope, sheet, selector));
    watchAttributes(scope, selector);
  });
}

function matchesWithin(scope: Scope, selector: string): boolean {
  // The host stands outside its shadow tree.
  if (selector.includes(':host')) return true;
  try {
    return scope.querySelector(selector) !== null;
  } catch {
    // Only the sheet itself understands it, by its name spaces.
    return true;
  }
}

const changedScopes = new Set<Scope>();

/**
 * Lets images load that waited for a change like that of `root`. It can concern any element of the
 * scope: those behind it, or around it.
 */
export function checkImageSelectors(root: Element | Scope): void {
  const scope = root.getRootNode() as Scope;
  if (!waitersByScope.get(scope)?.size) return;
  if (changedScopes.size === 0) checks.addTask(checkChangedScopes);
  changedScopes.add(scope);
}

function checkChangedScopes(): void {
  for (const scope of changedScopes) {
    const sheets = waitersByScope.get(scope);
    for (const [sheet, waiters] of sheets ?? []) {
      if (waiters.size === 0 || !sheet.ownerNode?.isConnected) sheets?.delete(sheet);
      for (const selector of waiters.keys()) {
        checks.addTask(() => checkSelector(scope, sheet, selector));
      }
    }
  }
  changedScopes.clear();
}

function checkSelector(scope: Scope, sheet: SheetPlace, selector: string): void {
  const waiters = waitersByScope.get(scope)?.get(sheet);
  const releases = waiters?.get(selector);
  if (!waiters || !releases || !matchesWithin(scope, selector)) return;
  waiters.delete(selector);
  for (const release of releases) release();
}

/** The attributes on which selectors depend: others, of drawings for one, change in every frame. */
const watchedAttributes = new Set(['class', 'id']);
const attributeNames = /(?<=\[)[-\w]+/g;

let observer: MutationObserver | null = null;
const watchedScopes = new IterableWeakSet<Scope>();

function watchAttributes(scope: Scope, selector: string): void {
  const names = selector.match(attributeNames) ?? [];
  const isWatched = names.every((name) => watchedAttributes.has(name));
  if (isWatched && watchedScopes.has(scope)) return;
  for (const name of names) if (name !== 'style') watchedAttributes.add(name);
  watchedScopes.add(scope);
  observer ??= new MutationObserver((records) => {
    for (const { target } of records) checkImageSelectors(target as Element);
  });
  for (const watchedScope of watchedScopes) {
    observer.observe(watchedScope, { attributeFilter: [...watchedAttributes], subtree: true });
  }
}

export function cleanAwaitedElements(): void {
  observer?.disconnect();
  observer = null;
  watchedScopes.clear();
  checks.stop();
  changedScopes.clear();
  waitersByScope = new WeakMap();
}
