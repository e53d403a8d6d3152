import { modifyBackgroundColor, modifyForegroundColor } from '../../shared/colors/modify.ts';
import type { ThemeRecord } from '../../shared/settings.ts';
import { createTextStyle } from '../../shared/style-sheets/text-style.ts';
import { type ActiveTheme, getActiveTheme } from './active-theme.ts';
import { replaceCSSTemplates } from './css-templates.ts';
import { throttle } from '../../shared/throttle.ts';
import { documentIsVisible } from '../dom/document-visibility.ts';
import { endColorTransitions } from '../dom/transitions.ts';
import { PAGE_STYLE_SELECTOR } from '../dynamic-theme/page/manageable-styles.ts';
import { registerVariablesSheet } from '../dynamic-theme/values/color-palette.ts';
import { setLocalPropertiesSheet } from '../dynamic-theme/variables/local-properties.ts';
import { setFilterSelectorHandler } from '../dynamic-theme/values/filter-requests.ts';
import {
  getDarkGroundStyle,
  getModifiedFallbackStyle,
  getModifiedUserAgentStyle,
  getSelectionColor,
} from '../dynamic-theme/values/generated-styles.ts';
import { getInlineOverrideStyle } from '../dynamic-theme/page/inline-override-table.ts';
import { OWN_LAYER, StyleClass } from '../dynamic-theme/marks.ts';
import { createOwnAdoptedSheet, writeOwnAdoptedSheet } from '../dynamic-theme/sheets/own-sheets.ts';
import { addFilterSelector, createFilterSelectors } from './filter-selectors.ts';
import { getInversionStyle } from './inversion-rules.ts';
import { getKeptSurroundings } from './kept-theme.ts';
import { startPageProxy } from './page-proxy-switch.ts';
import { writeRootVars } from './root-vars.ts';
import {
  createOrUpdateOverrideStyle,
  findOverrideStyle,
  placeStaticStyle,
  updateStaticStyle,
} from './static-styles.ts';

let filterSelectors = createFilterSelectors();

setFilterSelectorHandler((selector, type) => {
  if (addFilterSelector(filterSelectors[type], selector)) scheduleInversionStyleUpdate();
});

export function cleanFilterSelectors(): void {
  filterSelectors = createFilterSelectors();
}

/** Brings the document's styles up to date: the fix stands after the page's styles, the rest before. */
export function createStaticStyleOverrides(active: ActiveTheme): void {
  const { theme, fix, isIFrame } = active;
  const userAgentCSS = getModifiedUserAgentStyle(theme, isIFrame, theme.styleSystemControls);
  // Layers rank in the order in which they are first named, and only this style stays the first.
  placeStaticStyle(StyleClass.userAgent, `${userAgentCSS}\n@layer ${OWN_LAYER};`);
  placeStaticStyle(
    StyleClass.fallback,
    isThemedAtOnce() ? '' : getModifiedFallbackStyle(theme, { strict: true }),
  );
  const hasText = theme.useFont || theme.textStroke > 0;
  placeStaticStyle(StyleClass.text, hasText ? createTextStyle(theme) : '');
  placeStaticStyle(StyleClass.invert, getInversionCSS(active));
  placeStaticStyle(StyleClass.inline, getInlineOverrideStyle());
  // A style that moves loses all rules and properties that are not in its text.
  placeStaticStyle(StyleClass.variables, getVariablesCSS(theme), writePalette);
  writePalette();
  placeStaticStyle(StyleClass.kept, getKeptSurroundings());
  writeRootVars();
  startPageProxy(fix);
  placeStaticStyle(StyleClass.override, getFixCSS(active));
  writeShadowStyles(active);
}

/** Whether nobody sees the page before its own styles are themed. */
function isThemedAtOnce(): boolean {
  return documentIsVisible() && !document.querySelector(PAGE_STYLE_SELECTOR);
}

function getVariablesCSS(theme: ThemeRecord): string {
  const selection = theme.selectionColor ? getSelectionColor(theme) : null;
  return `:root {
    --noctilumen-neutral-background: ${modifyBackgroundColor({ r: 255, g: 255, b: 255 }, theme)};
    --noctilumen-neutral-text: ${modifyForegroundColor({ r: 0, g: 0, b: 0 }, theme)};
    --noctilumen-root-text: var(--noctilumen-neutral-text);
    --noctilumen-selection-background: ${selection?.backgroundColorSelection ?? 'initial'};
    --noctilumen-selection-text: ${selection?.foregroundColorSelection ?? 'initial'};
}
@property --noctilumen-root-text { syntax: "*"; inherits: false }`;
}

function writePalette(): void {
  const { sheet } = createOrUpdateOverrideStyle(StyleClass.variables);
  if (!sheet) return;
  registerVariablesSheet(sheet);
  setLocalPropertiesSheet(sheet);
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
  updateStaticStyle(StyleClass.invert, getInversionCSS(active));
  writeShadowStyles(active);
});

let shadowStyles: CSSStyleSheet | null = null;
let shadowCSS = '';
/** Empty while the page shows its own grounds. */
let darkCSS = '';

/** Gives what repeats in every shadow root what the document's styles can't reach there. */
export function getShadowStyles(): CSSStyleSheet {
  if (shadowStyles) return shadowStyles;
  shadowStyles = createOwnAdoptedSheet();
  const active = getActiveTheme();
  if (active) writeShadowStyles(active);
  return shadowStyles;
}

/** Most pages have no shadow roots. */
function writeShadowStyles(active: ActiveTheme): void {
  if (!shadowStyles) return;
  const styles = [getInlineOverrideStyle(), getInversionCSS(active), getFixCSS(active), darkCSS];
  const css = styles.join('\n');
  if (css === shadowCSS) return;
  shadowCSS = css;
  writeOwnAdoptedSheet(shadowStyles, css);
}

/** Uncovers the page, once its own styles are themed. */
export function cleanFallbackStyle(): void {
  // A theme that changes meanwhile can take the cover off the document alone.
  if (!isCovered() && !darkCSS) return;
  updateStaticStyle(StyleClass.fallback, '');
  // Where the page's colours fade, it would be drawn a dozen times on the way from the cover's to its own.
  requestAnimationFrame(endColorTransitions);
  if (!darkCSS) return;
  darkCSS = '';
  const active = getActiveTheme();
  if (active) writeShadowStyles(active);
}

/** Covers the page again while styles load that it can't do without. */
export function fillFallbackStyle({ theme }: ActiveTheme): void {
  if (isCovered()) return;
  updateStaticStyle(StyleClass.fallback, getModifiedFallbackStyle(theme, { strict: false }));
}

export function isCovered(): boolean {
  return Boolean(findOverrideStyle(StyleClass.fallback)?.textContent);
}

/**
 * Takes the light grounds out of a page in use, and out of its shadow trees, until it is uncovered. Others
 * can be given in their place.
 */
export function darkenGrounds(active: ActiveTheme, plainGrounds = ''): void {
  darkCSS = plainGrounds + getDarkGroundStyle(active.theme);
  updateStaticStyle(StyleClass.fallback, darkCSS);
  writeShadowStyles(active);
}
