import { modifyBackgroundColor, modifyForegroundColor } from '../../shared/colors/modify.ts';
import type { ThemeRecord } from '../../shared/settings.ts';
import { createTextStyle } from '../../shared/style-sheets/text-style.ts';
import { type ActiveTheme, getActiveTheme } from './active-theme.ts';
import { replaceCSSTemplates } from './css-templates.ts';
import { IterableWeakSet } from '../dom/iterable-weak-set.ts';
import { removeNode } from '../dom/nodes.ts';
import { throttle } from '../../shared/throttle.ts';
import { registerVariablesSheet } from '../dynamic-theme/values/color-palette.ts';
import { setFilterSelectorHandler } from '../dynamic-theme/values/filter-requests.ts';
import {
  getModifiedFallbackStyle,
  getModifiedUserAgentStyle,
  getSelectionColor,
} from '../dynamic-theme/values/generated-styles.ts';
import { getInlineOverrideStyle } from '../dynamic-theme/page/inline-override-table.ts';
import { OWN_CLASS, StyleClass } from '../dynamic-theme/marks.ts';
import { addFilterSelector, createFilterSelectors } from './filter-selectors.ts';
import { getInversionStyle } from './inversion-rules.ts';
import { startPageProxy } from './page-proxy-switch.ts';
import { writeRootVars } from './root-vars.ts';
import {
  createOrUpdateOverrideStyle,
  injectStaticStyle,
  insertAfter,
  setText,
  type StyleRole,
} from './static-styles.ts';

let filterSelectors = createFilterSelectors();
const shadowRootsWithOverrides = new IterableWeakSet<ShadowRoot>();

setFilterSelectorHandler((selector, type) => {
  if (addFilterSelector(filterSelectors[type], selector)) scheduleInversionStyleUpdate();
});

export function cleanFilterSelectors(): void {
  filterSelectors = createFilterSelectors();
}

/** Brings the document's styles up to date: the fix stands after the page's styles, the rest before. */
export function createStaticStyleOverrides(active: ActiveTheme): void {
  const { theme, fix, isIFrame } = active;
  let previous: HTMLStyleElement | null = null;

  function place(role: StyleRole, css?: string, onRestore?: () => void): HTMLStyleElement {
    const style = createOrUpdateOverrideStyle(role, document);
    if (css !== undefined) setText(style, css);
    injectStaticStyle(style, role, previous, onRestore);
    previous = style;
    return style;
  }

  place(StyleClass.fallback, getModifiedFallbackStyle(theme, { strict: true }));
  place(
    StyleClass.userAgent,
    getModifiedUserAgentStyle(theme, isIFrame, theme.styleSystemControls),
  );
  place(StyleClass.text, theme.useFont || theme.textStroke > 0 ? createTextStyle(theme) : '');
  place(StyleClass.invert, getInversionCSS(active));
  place(StyleClass.inline, getInlineOverrideStyle());
  // A style that moves loses all rules and properties that are not in its text.
  place(StyleClass.variables, getVariablesCSS(theme), writePalette);
  writePalette();
  place(StyleClass.rootVars, undefined, writeRootVars);
  startPageProxy(fix);

  const fixStyle = createOrUpdateOverrideStyle(StyleClass.override, document);
  setText(fixStyle, getFixCSS(active));
  injectStaticStyle(fixStyle, StyleClass.override, document.head.lastChild);
}

function getVariablesCSS(theme: ThemeRecord): string {
  const selection = theme.selectionColor ? getSelectionColor(theme) : null;
  return `:root {
    --noctilumen-neutral-background: ${modifyBackgroundColor({ r: 255, g: 255, b: 255 }, theme)};
    --noctilumen-neutral-text: ${modifyForegroundColor({ r: 0, g: 0, b: 0 }, theme)};
    --noctilumen-selection-background: ${selection?.backgroundColorSelection ?? 'initial'};
    --noctilumen-selection-text: ${selection?.foregroundColorSelection ?? 'initial'};
}`;
}

function writePalette(): void {
  const { sheet } = createOrUpdateOverrideStyle(StyleClass.variables, document);
  if (sheet) registerVariablesSheet(sheet);
}

function getFixCSS({ theme, fix }: ActiveTheme): string {
  return replaceCSSTemplates(fix?.css ?? '', theme);
}

function getInversionCSS({ theme, fix }: ActiveTheme): string {
  return getInversionStyle(theme, fix?.invert ?? [], filterSelectors);
}

/** Writes the reported filters, however many come in a frame, at most twice. */
export const scheduleInversionStyleUpdate = throttle(() => {
  const active = getActiveTheme();
  if (!active) return;
  const css = getInversionCSS(active);
  for (const root of [document, ...shadowRootsWithOverrides]) {
    setText(createOrUpdateOverrideStyle(StyleClass.invert, root), css);
  }
});

const shadowRoles = [StyleClass.inline, StyleClass.override, StyleClass.invert];

/** Repeats in a shadow root what the document's styles can't reach there. */
export function createShadowStaticStyleOverrides(root: ShadowRoot, active: ActiveTheme): void {
  const wasEmpty = !root.firstChild;
  insertShadowStyles(root, active);
  if (wasEmpty) returnAfterFirstRender(root);
}

function insertShadowStyles(root: ShadowRoot, active: ActiveTheme): void {
  const texts = [getInlineOverrideStyle(), getFixCSS(active), getInversionCSS(active)];
  let previous: Node | null = null;
  for (const [index, role] of shadowRoles.entries()) {
    const style = createOrUpdateOverrideStyle(role, root);
    setText(style, texts[index]!);
    insertAfter(root, style, previous);
    previous = style;
  }
  shadowRootsWithOverrides.add(root);
}

/** Reaches also the shadow trees that the page has taken out, and may bring back. */
export function removeShadowStaticStyleOverrides(): void {
  for (const root of shadowRootsWithOverrides) {
    for (const role of shadowRoles) removeNode(root.querySelector(`.${role}`));
  }
  shadowRootsWithOverrides.clear();
}

/** Some frameworks empty a shadow root when they first render into it. */
function returnAfterFirstRender(root: ShadowRoot): void {
  const observer = new MutationObserver((records) => {
    observer.disconnect();
    const active = getActiveTheme();
    const isOwn = (node: Node): boolean =>
      node instanceof HTMLStyleElement && node.classList.contains(OWN_CLASS);
    const wereRemoved = records.some(({ removedNodes }) => [...removedNodes].some(isOwn));
    if (active && wereRemoved) insertShadowStyles(root, active);
  });
  observer.observe(root, { childList: true });
}

/** Uncovers the page, once its own styles are themed. */
export function cleanFallbackStyle(): void {
  setText(createOrUpdateOverrideStyle(StyleClass.fallback, document), '');
}

/** Covers the page again while styles load that it can't do without. */
export function fillFallbackStyle({ theme }: ActiveTheme): void {
  const style = createOrUpdateOverrideStyle(StyleClass.fallback, document);
  if (!style.textContent) setText(style, getModifiedFallbackStyle(theme, { strict: false }));
}
