// The theme's own style elements, apart from those that follow the page's: one for each role.
import { type NodePositionWatcher, watchForNodePosition } from '../dom/node-position.ts';
import { OWN_CLASS, StyleClass } from '../dynamic-theme/marks.ts';
import { findStandIn } from '../dynamic-theme/sheets/stand-in-sheets.ts';
import { applyStyle, writeStyleText } from '../dynamic-theme/sheets/style-text.ts';

type StyleRole = (typeof StyleClass)[keyof typeof StyleClass];

/** The elements outlive their removal by the page, so that the same ones return. */
const knownStyles = new Map<StyleRole, HTMLStyleElement>();

const positionWatchers = new Map<StyleRole, NodePositionWatcher>();

/** Those that stand before the page's styles, in their order. */
const leadingRoles: readonly StyleRole[] = [
  StyleClass.userAgent,
  StyleClass.fallback,
  StyleClass.text,
  StyleClass.invert,
  StyleClass.inline,
  StyleClass.variables,
  StyleClass.kept,
  StyleClass.rootVars,
];

/** Gives the element of a role, if there has been one. */
export function findOverrideStyle(role: StyleRole): HTMLStyleElement | undefined {
  return document.querySelector<HTMLStyleElement>(`style.${role}`) ?? knownStyles.get(role);
}

/** Gives the element of a role. A new one is not in the page yet. */
export function createOrUpdateOverrideStyle(role: StyleRole): HTMLStyleElement {
  const style = findOverrideStyle(role) ?? createStyle(role);
  knownStyles.set(role, style);
  return style;
}

function createStyle(role: StyleRole): HTMLStyleElement {
  const style = document.createElement('style');
  style.classList.add(OWN_CLASS, role);
  style.media = 'screen';
  // Under a strict policy a style whose text was never set has no sheet.
  style.textContent = '';
  return style;
}

/** Writing the same text again would make the browser restyle the page for nothing. */
function setText(style: HTMLStyleElement, css: string): void {
  // Those for which a sheet can stand in have the same rules for good.
  if (style.textContent === css || findStandIn(style)) return;
  if (isForPolicy(style)) writeStyleText(style, css);
  else style.textContent = css;
}

/** Its rules show whatever stands in the styles of elements. The others show nothing of the page's. */
function isForPolicy(style: HTMLStyleElement): boolean {
  return style.classList.contains(StyleClass.inline);
}

/**
 * Puts a style into its place and keeps it there. Each costs every frame its time, so there is none for
 * what has always been empty.
 */
export function placeStaticStyle(role: StyleRole, css: string, onRestore?: () => void): void {
  if (!css && !findOverrideStyle(role)) return;
  const style = createOrUpdateOverrideStyle(role);
  setText(style, css);
  injectStaticStyle(style, role, onRestore);
}

/** Leaves a style where it is, unless the page has none. */
export function updateStaticStyle(role: StyleRole, css: string): void {
  const style = findOverrideStyle(role);
  if (style) setText(style, css);
  if (css && !style?.isConnected) placeStaticStyle(role, css);
}

/** Gives what a style stands behind. The site's fix comes last. */
function findPrevious(parent: Node, role: StyleRole): Node | null {
  if (!leadingRoles.includes(role)) return parent.lastChild;
  const earlierStyles = leadingRoles
    .slice(0, leadingRoles.indexOf(role))
    .map((earlierRole) => knownStyles.get(earlierRole));
  return earlierStyles.findLast((style) => style?.parentNode === parent) ?? null;
}

/** Puts a style after another, or first, and leaves one alone that stands there. */
function insertAfter(parent: Node, style: HTMLStyleElement, previous: Node | null): void {
  const next = previous ? previous.nextSibling : parent.firstChild;
  if (next !== style && previous !== style) parent.insertBefore(style, next);
}

export function injectStaticStyle(
  style: HTMLStyleElement,
  role: StyleRole,
  onRestore?: () => void,
): void {
  // Some pages drop their head for a while.
  const parent = document.head ?? document.documentElement;
  insertAfter(parent, style, findPrevious(parent, role));
  if (isForPolicy(style)) applyStyle(style);
  positionWatchers.get(role)?.stop();
  // Its layer gives way to those of the page only as long as it is the first.
  const mode = role === StyleClass.userAgent ? 'head-start' : 'head';
  positionWatchers.set(role, watchForNodePosition(style, mode, onRestore));
}

export function stopStylePositionWatchers(): void {
  positionWatchers.forEach((watcher) => watcher.stop());
  positionWatchers.clear();
}

export function forgetStaticStyles(): void {
  knownStyles.clear();
}
