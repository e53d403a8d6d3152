// Images load only once an element shows them. Those of rules that match nothing yet wait here.
import { AsyncQueue } from '../timing/frame-budget-queue.ts';

type Scope = Document | ShadowRoot;

/** What to do once an element matches, by selector. */
const waiters = new Map<string, Array<() => void>>();

/** Hundreds of selectors on a long page take their time. */
const checks = new AsyncQueue();

/** Settles once an element in the scope matches the selector, whatever its state. */
export function waitForElement(scope: Scope, selectorText: string): Promise<void> {
  const selector = ignoreStates(selectorText);
  return new Promise((release) => {
    const others = waiters.get(selector);
    if (others) others.push(release);
    else waiters.set(selector, [release]);
    checks.addTask(() => checkSelector(selector, [scope]));
    watchClasses();
  });
}

const statesAndStrings = new RegExp(
  [
    '"[^"]*"',
    String.raw`:not\([^()]*\)`,
    String.raw`::[-\w]+(?:\([^()]*\))?`,
    String.raw`:(?:hover|active|focus(?:-visible|-within)?|target|visited|link|checked|indeterminate|disabled|enabled|(?:user-)?(?:in)?valid|placeholder-shown|open|popover-open|modal|fullscreen)(?![-\w])`,
    String.raw`\[(?:open|hidden|disabled|aria-(?:expanded|selected|checked|pressed|current|hidden|disabled|invalid|sort))(?:="[^"]*")?\]`,
    '&',
  ].join('|'),
  'g',
);

/**
 * Pseudo-elements never match, and only changes of classes are watched, not of states. The parent of a
 * nested rule is not looked at either.
 */
export function ignoreStates(selectorText: string): string {
  return selectorText.replace(statesAndStrings, (part) =>
    part.startsWith('"') || part.startsWith(':not(') ? part : ':is(*)',
  );
}

function matchesWithin(scope: ParentNode, selector: string): boolean {
  // The host stands outside its shadow tree.
  if (selector.includes(':host')) return true;
  try {
    return scope.querySelector(selector) !== null;
  } catch {
    // Only the sheet itself understands it, by its name spaces.
    return true;
  }
}

const changedRoots = new Set<Element | Scope>();

/** Lets images load that waited for an element like one of those in `root`. */
export function checkImageSelectors(root: Element | Scope): void {
  if (waiters.size === 0) return;
  if (changedRoots.size === 0) checks.addTask(checkChangedRoots);
  changedRoots.add(root);
}

function checkChangedRoots(): void {
  const roots = [...changedRoots].filter((root) => root.isConnected);
  changedRoots.clear();
  if (roots.length === 0) return;
  for (const selector of waiters.keys()) checks.addTask(() => checkSelector(selector, roots));
}

function checkSelector(selector: string, roots: ReadonlyArray<Element | Scope>): void {
  const releases = waiters.get(selector);
  if (!releases || !roots.some((root) => matches(root, selector))) return;
  waiters.delete(selector);
  for (const release of releases) release();
}

function matches(root: Element | Scope, selector: string): boolean {
  return (root instanceof Element && root.matches(selector)) || matchesWithin(root, selector);
}

let classObserver: MutationObserver | null = null;

function watchClasses(): void {
  if (classObserver) return;
  classObserver = new MutationObserver((records) => {
    for (const { target } of records) checkImageSelectors(target as Element);
  });
  classObserver.observe(document, { attributeFilter: ['class'], subtree: true });
}

export function cleanAwaitedElements(): void {
  classObserver?.disconnect();
  classObserver = null;
  checks.stop();
  changedRoots.clear();
  waiters.clear();
}
