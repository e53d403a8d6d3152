// The theme's own style elements, apart from those that follow the page's: one for each role.
import { type NodePositionWatcher, watchForNodePosition } from '../dom/node-position.ts';
import { OWN_CLASS, StyleClass } from '../dynamic-theme/marks.ts';
import { getStyleInjectionMode, injectStyleAway } from '../dynamic-theme/sheets/style-placement.ts';

export type StyleRole = (typeof StyleClass)[keyof typeof StyleClass];

/** The elements outlive their removal by the page, so that the same ones return. */
const knownStyles = new Map<StyleRole, HTMLStyleElement>();

const positionWatchers = new Map<StyleRole, NodePositionWatcher>();

/** Gives the element of a role. A new one is not in the page yet. */
export function createOrUpdateOverrideStyle(role: StyleRole): HTMLStyleElement {
  const style =
    document.querySelector<HTMLStyleElement>(`style.${role}`) ??
    knownStyles.get(role) ??
    createStyle(role);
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
export function setText(style: HTMLStyleElement, css: string): void {
  if (style.textContent !== css) style.textContent = css;
}

/** Puts a style after another, or first, and leaves one alone that stands there. */
function insertAfter(parent: Node, style: HTMLStyleElement, previous: Node | null): void {
  const next = previous ? previous.nextSibling : parent.firstChild;
  if (next !== style && previous !== style) parent.insertBefore(style, next);
}

/** Puts a style into the head and keeps it there, or to the other styles that stand apart. */
export function injectStaticStyle(
  style: HTMLStyleElement,
  role: StyleRole,
  previous: Node | null,
  onRestore?: () => void,
): void {
  if (getStyleInjectionMode() === 'away') {
    injectStyleAway(style);
    return;
  }
  insertAfter(document.head, style, previous);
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
