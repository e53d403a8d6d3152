/*
 * Themes the page's style elements, inline styles and adopted sheets, and keeps the result up to
 * date. The first round reads the rules of all new styles into the shared variables store, matches
 * variables, renders, and then starts to watch; later changes to styles go through the same order
 * of reading, matching and rendering. Managers are kept by element and by root, and a set of
 * loading styles decides when the page may be uncovered. Callbacks that render ask for the active
 * theme first and do nothing once it is gone.
 */
import { type ActiveTheme, getActiveTheme } from './active-theme.ts';
import { callSafely } from '../dom/call-safely.ts';
import {
  addDOMReadyListener,
  cleanReadyStateCompleteListeners,
  isDOMReady,
  removeDOMReadyListener,
} from '../dom/document-readiness.ts';
import { documentIsVisible, setDocumentVisibilityListener } from '../dom/document-visibility.ts';
import { iterateShadowHosts } from '../dom/shadow-hosts.ts';
import {
  canHaveAdoptedStyleSheets,
  createAdoptedStyleSheetOverride,
} from '../dynamic-theme/sheets/adopted-sheets.ts';
import { readRules } from '../dynamic-theme/sheets/css-loader.ts';
import { variablesStore } from '../dynamic-theme/variables/custom-properties.ts';
import { editorColorsSheet } from '../dynamic-theme/page/editor-colors.ts';
import {
  stopWatchingForInlineStyles,
  unwatchShadowRootForInlineStyles,
  watchForInlineStyles,
  watchShadowRootForInlineStyles,
} from '../dynamic-theme/page/inline-style-watcher.ts';
import {
  getInlineStyleElements,
  overrideInlineStyle,
} from '../dynamic-theme/page/inline-styles.ts';
import { getManageableStyles } from '../dynamic-theme/page/manageable-styles.ts';
import { manageStyle } from '../dynamic-theme/sheets/style-manager.ts';
import {
  stopWatchingForStyleChanges,
  watchForStyleChanges,
} from '../dynamic-theme/page/style-positions.ts';
import type {
  AdoptedStyleSheetManager,
  StyleChanges,
  StyleElement,
  StyleManager,
} from '../dynamic-theme/types.ts';
import { isOwnAdoptedSheet } from '../dynamic-theme/sheets/own-sheets.ts';
import { checkKeptTheme } from './kept-theme.ts';
import { stopWatchingForLateLight, uncoverUnreadPage, watchForLateLight } from './late-light.ts';
import { setupDocumentPiPFontFix } from './picture-in-picture.ts';
import { writeRootVars } from './root-vars.ts';
import { cleanFallbackStyle, fillFallbackStyle, getShadowStyles } from './static-overrides.ts';
import { stopStylePositionWatchers } from './static-styles.ts';

type Root = Document | ShadowRoot;

const styleManagers = new Map<StyleElement, StyleManager>();
/**
 * Styles whose rules are still awaited. As long as one is in here, uncoverPage does nothing.
 */
const loadingStyles = new Set<StyleElement>();
const adoptedManagers = new Map<Root, AdoptedStyleSheetManager>();

/** Themes the page's own styles, once somebody looks at it, and follows their changes. */
export function themePageStyles({ theme }: ActiveTheme): void {
  if (documentIsVisible() || theme.immediateModify) runDynamicStyle();
  else setDocumentVisibilityListener(runDynamicStyle);
}

function runDynamicStyle(): void {
  const active = getActiveTheme();
  if (!active) return;
  // Has to come before the watch, which takes the keys of styleManagers as the styles that are
  // already known.
  createDynamicStyleOverrides(active);
  watchForUpdates();
  void checkKeptTheme(styleManagers, active);
}

function createDynamicStyleOverrides(active: ActiveTheme): void {
  const newManagers = createManagers(getManageableStyles(document));
  variablesStore.setOnRootVariableChange(writeRootVars);
  writeRootVars();
  // Renders the older managers too: when the theme is applied again, createManagers returns only
  // the new ones, but every style needs the new colours.
  styleManagers.forEach((manager) => renderStyle(manager, active));
  uncoverPage();
  newManagers.forEach((manager) => manager.watch());

  overrideInlineStyles(getInlineStyleElements(document), active);
  iterateShadowHosts(document, ({ shadowRoot }) => {
    handleAdoptedStyleSheets(shadowRoot, active);
    overrideInlineStyles(getInlineStyleElements(shadowRoot), active);
  });
  // A page that has written itself anew has dropped the listeners of the watch.
  releaseAdoptedStyleSheets(document);
  handleAdoptedStyleSheets(document, active);
  // The adopted sheets have added rules since createManagers did its matching, so the store has to
  // match once more.
  variablesStore.matchVariablesAndDependents();
}

/** The rules of all new styles are known to the store before the first of them is rendered. */
function createManagers(elements: Iterable<StyleElement>): StyleManager[] {
  const managers = [...new Set(elements)]
    .filter((element) => !styleManagers.has(element))
    .map(createManager);
  managers.forEach((manager) => readStyle(manager, { secondRound: false }));
  variablesStore.matchVariablesAndDependents();
  return managers;
}

function createManager(element: StyleElement): StyleManager {
  const manager = manageStyle(element, {
    // Uses `manager`, which has no value until manageStyle returns, so this must not be called
    // before then.
    update() {
      const active = getActiveTheme();
      if (!active || !readStyle(manager, { secondRound: true })) return;
      variablesStore.matchVariablesAndDependents();
      renderStyle(manager, active);
    },
    loadingStart() {
      const active = getActiveTheme();
      // On a page that is ready and in view, a loading style neither brings the fallback nor holds
      // up uncovering.
      if (!active || (isDOMReady() && documentIsVisible())) return;
      loadingStyles.add(element);
      fillFallbackStyle(active);
    },
    // Unlike loadingStart, this counts the style even on a ready, visible page, and watches for
    // late light instead of filling the fallback.
    fetchingStart() {
      const active = getActiveTheme();
      if (!active) return;
      loadingStyles.add(element);
      watchForLateLight(active);
    },
    loadingEnd() {
      // Before the document is ready the style is only struck off; the ready listener set in
      // watchForUpdates does the uncovering then.
      if (loadingStyles.delete(element) && isDOMReady()) uncoverPage();
    },
  });
  styleManagers.set(element, manager);
  return manager;
}

/** Says whether the rules could be read. */
function readStyle(manager: StyleManager, options: { secondRound: boolean }): boolean {
  const rules = manager.details(options)?.rules;
  if (rules?.length) variablesStore.addRulesForMatching(rules);
  // An empty list of rules counts as read: nothing goes to the store, but an update still renders.
  // Only undefined means that there was nothing to read.
  return rules !== undefined;
}

function renderStyle(manager: StyleManager, { theme, fix }: ActiveTheme): void {
  callSafely(() => manager.render(theme, fix?.ignoreImageAnalysis ?? []));
}

function removeManager(element: StyleElement): void {
  const manager = styleManagers.get(element);
  // Its end can uncover the page, which only those that stay have a say in.
  styleManagers.delete(element);
  manager?.destroy();
}

function uncoverPage(): void {
  // With two styles loading on a ready page, the end of the first leaves one in the set and stops
  // here; the end of the second goes on.
  if (loadingStyles.size > 0) return;
  stopWatchingForLateLight();
  const active = getActiveTheme();
  const isUnread = [...styleManagers.values()].some((manager) => manager.lacksRules());
  // Managers without rules matter in mode 1 only; in other modes, or with no active theme, the
  // fallback is simply emptied.
  if (isUnread && active?.theme.mode === 1) uncoverUnreadPage(active);
  else cleanFallbackStyle();
}

function overrideInlineStyles(elements: readonly Element[], { theme, fix }: ActiveTheme): void {
  const { ignoreInlineStyle = [], ignoreImageAnalysis = [] } = fix ?? {};
  for (const element of elements) {
    callSafely(() => overrideInlineStyle(element, theme, ignoreInlineStyle, ignoreImageAnalysis));
  }
}

function handleAdoptedStyleSheets(root: Root, { theme, fix }: ActiveTheme): void {
  if (!canHaveAdoptedStyleSheets(root)) return;
  const ignoredImages = fix?.ignoreImageAnalysis ?? [];
  const known = adoptedManagers.get(root);
  const ownSheets =
    root === document ? [editorColorsSheet] : [editorColorsSheet, getShadowStyles()];
  const manager = known ?? createAdoptedStyleSheetOverride(root, ownSheets);
  // The theme's own sheets are left out, or its output would be taken for rules of the page.
  addRulesOfSheets(root.adoptedStyleSheets.filter((sheet) => !isOwnAdoptedSheet(sheet)));
  manager.render(theme, ignoredImages);
  // A known root is watched already. Rendering it again is enough, and a second watch would answer
  // each change twice.
  if (known) return;
  adoptedManagers.set(root, manager);
  manager.watch((sheets) => {
    const active = getActiveTheme();
    if (!active) return;
    addRulesOfSheets(sheets);
    variablesStore.matchVariablesAndDependents();
    manager.render(active.theme, active.fix?.ignoreImageAnalysis ?? []);
  });
}

function releaseAdoptedStyleSheets(root: Root): void {
  adoptedManagers.get(root)?.destroy();
  adoptedManagers.delete(root);
}

function addRulesOfSheets(sheets: readonly CSSStyleSheet[]): void {
  for (const sheet of sheets) {
    const rules = readRules(sheet);
    if (rules) variablesStore.addRulesForMatching(rules);
  }
}

function watchForUpdates(): void {
  watchForInlineStyles({
    elementStylesDidChange: onInlineStyleChanges,
    shadowRootDiscovered(root) {
      const active = getActiveTheme();
      if (!active) return;
      handleAdoptedStyleSheets(root, active);
      overrideInlineStyles(getInlineStyleElements(root), active);
    },
  });
  watchForStyleChanges([...styleManagers.keys()], {
    styleChanges: onStyleChanges,
    // Both watchers can report the same root. The second report finds its manager in
    // adoptedManagers and just renders again.
    shadowRootDiscovered(root) {
      watchShadowRootForInlineStyles(root);
      const active = getActiveTheme();
      if (active) handleAdoptedStyleSheets(root, active);
    },
    shadowRootLost(root) {
      unwatchShadowRootForInlineStyles(root);
      // Forgetting the manager lets a root that comes back get a new one, with a new watch.
      releaseAdoptedStyleSheets(root);
    },
  });
  // Covers the styles that finished loading before the document was ready, for which loadingEnd
  // did not uncover the page.
  addDOMReadyListener(uncoverPage);
  setupDocumentPiPFontFix();
}

function onStyleChanges({ created, updated, removed, moved }: StyleChanges): void {
  const active = getActiveTheme();
  if (!active) return;
  // An updated style can have a new address, for which its manager is of no use.
  [...removed, ...updated].forEach(removeManager);
  // Looked up before createManagers fills the gaps: a moved element without a manager gives
  // undefined here, so it gets a new one below and is not restored as well.
  const movedManagers = [...moved].map((element) => styleManagers.get(element));
  // Updated styles pass as new because their managers have just been removed; moved ones pass only
  // if they had none.
  const newManagers = createManagers([...created, ...updated, ...moved]);
  newManagers.forEach((manager) => renderStyle(manager, active));
  newManagers.forEach((manager) => manager.watch());
  movedManagers.forEach((manager) => manager?.restore());
}

function onInlineStyleChanges(elements: readonly Element[]): void {
  const active = getActiveTheme();
  if (!active) return;
  overrideInlineStyles(elements, active);
  // Variables are matched and the root variables written again only if the root element itself has
  // changed.
  if (!elements.includes(document.documentElement)) return;
  variablesStore.matchVariablesAndDependents();
  writeRootVars();
}

/** Ends all work on the page's styles and leaves them as they look. */
export function stopWatchingForUpdates(): void {
  // Paused managers stay in the map, so that removeDynamicStyleOverrides can still destroy them
  // afterwards.
  styleManagers.forEach((manager) => manager.pause());
  stopStylePositionWatchers();
  stopWatchingForStyleChanges();
  stopWatchingForInlineStyles();
  removeDOMReadyListener(uncoverPage);
  cleanReadyStateCompleteListeners();
  stopWatchingForLateLight();
}

/**
 * When the whole theme is removed, this runs after the active theme has been cleared, so an update
 * reported by a manager on its way out renders nothing.
 */
export function removeDynamicStyleOverrides(): void {
  [...styleManagers.keys()].forEach(removeManager);
  loadingStyles.clear();
  adoptedManagers.forEach((manager) => manager.destroy());
  adoptedManagers.clear();
}
