// Some policies forbid all style elements but the page's own. There an adopted sheet applies in the place
// of each of ours. The page's style elements rank below all adopted sheets, but whatever they set has its
// counterpart among ours, in the same order.
import { isSameList } from '../../../shared/same-list.ts';
import { OWN_CLASS } from '../marks.ts';
import { createOwnAdoptedSheet, isOwnAdoptedSheet } from './own-sheets.ts';

export type Root = Document | ShadowRoot;

/** By the element in whose place they apply. */
const standIns = new WeakMap<Element, CSSStyleSheet>();
const knownSheets = new WeakSet<CSSStyleSheet>();
const rootsToArrange = new Set<Root>();

let areElementsForbidden = false;

/** As far as is known. */
export function areStyleElementsForbidden(): boolean {
  return areElementsForbidden;
}

export function findStandIn(style: Element): CSSStyleSheet | undefined {
  return standIns.get(style);
}

export function createStandIn(style: Element): CSSStyleSheet {
  areElementsForbidden = true;
  const sheet = createOwnAdoptedSheet();
  standIns.set(style, sheet);
  knownSheets.add(sheet);
  return sheet;
}

/** Brings the stand-ins of a root into the order of their elements. Many can come at once. */
export function arrangeStandIns(root: Root): void {
  if (rootsToArrange.size === 0) queueMicrotask(arrangeRoots);
  rootsToArrange.add(root);
}

function arrangeRoots(): void {
  for (const root of rootsToArrange) {
    const others = root.adoptedStyleSheets.filter((sheet) => !knownSheets.has(sheet));
    setAdoptedSheets(root, others);
  }
  rootsToArrange.clear();
}

/**
 * Lists these behind the stand-ins, but for the page's first sheet: scripts count on its place. The page's own
 * reference to the list stays good: assigning changes the list in place.
 */
export function setAdoptedSheets(root: Root, sheets: readonly CSSStyleSheet[]): void {
  const place = sheets[0] && !isOwnAdoptedSheet(sheets[0]) ? 1 : 0;
  const list = sheets.toSpliced(place, 0, ...getStandIns(root));
  if (!isSameList(root.adoptedStyleSheets, list)) root.adoptedStyleSheets = list;
}

function getStandIns(root: Root): CSSStyleSheet[] {
  if (!areElementsForbidden) return [];
  const ownStyles = Array.from(root.querySelectorAll(`.${OWN_CLASS}`));
  return ownStyles.flatMap((style) => standIns.get(style) ?? []);
}
