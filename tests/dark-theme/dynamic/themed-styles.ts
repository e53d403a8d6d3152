// Runs in the page: themes its style elements once, without the parts that find and follow them.
import {
  clearPalette,
  recolorPalette,
  registerVariablesSheet,
} from '../../../extensions/dark-theme/inject/dynamic-theme/values/color-palette.ts';
import { variablesStore } from '../../../extensions/dark-theme/inject/dynamic-theme/variables/custom-properties.ts';
import { setLocalPropertiesSheet } from '../../../extensions/dark-theme/inject/dynamic-theme/variables/local-properties.ts';
import { setFilterSelectorHandler } from '../../../extensions/dark-theme/inject/dynamic-theme/values/filter-requests.ts';
import { createStyleSheetModifier } from '../../../extensions/dark-theme/inject/dynamic-theme/sheets/sheet-modifier.ts';
import type { StyleSheetModifier } from '../../../extensions/dark-theme/inject/dynamic-theme/types.ts';
import type { ThemeRecord } from '../../../extensions/dark-theme/shared/settings.ts';

export { recolorPalette, variablesStore };

interface ThemedStyle {
  target: HTMLStyleElement;
  modifier: StyleSheetModifier;
}

/**
 * Kept between calls, so that a second theme goes into the same target with the same modifier
 * instead of adding another element.
 */
const themedStyles = new Map<HTMLStyleElement, ThemedStyle>();
/**
 * Has to stand above the first call of addOwnStyle, which writes to it while the module loads.
 */
const ownStyles = new Set<HTMLStyleElement>();
const variables = addOwnStyle(':root {}');
const rootVars = addOwnStyle(':root {}');
registerVariablesSheet(variables.sheet!);
setLocalPropertiesSheet(variables.sheet);

export const filterRequests: string[][] = [];
setFilterSelectorHandler((selector, type) => filterRequests.push([selector, type]));

export function themeStyles(theme: ThemeRecord): void {
  clearPalette();
  // Without the filter, a second call would take the sheets made by the first for styles of the
  // page.
  const sources = [...document.querySelectorAll('style')].filter((style) => !ownStyles.has(style));
  // All sheets are read before the variables are matched, so one may use a variable that another
  // defines, whatever their order.
  for (const source of sources) variablesStore.addRulesForMatching(source.sheet!.cssRules);
  variablesStore.matchVariablesAndDependents();
  variablesStore.putRootVars(rootVars, theme);
  for (const source of sources) themeStyle(source, theme);
}

function themeStyle(source: HTMLStyleElement, theme: ThemeRecord): void {
  let themed = themedStyles.get(source);
  if (!themed) {
    themed = { target: addOwnStyle('', source), modifier: createStyleSheetModifier() };
    themedStyles.set(source, themed);
  }
  const { target, modifier } = themed;
  modifier.modifySheet({
    sourceCSSRules: source.sheet!.cssRules,
    theme,
    force: false,
    ignoreImageSelectors: [],
    isCancelled: () => false,
    // New text gives the target a new sheet without the rules of the last run, so the sheet is
    // read only after the text is set.
    prepareSheet(css) {
      target.textContent = css;
      return target.sheet!;
    },
  });
}

/**
 * By default the element goes after the last one in the head, which therefore must not be empty. A
 * themed sheet goes right after its source instead, so it wins over that source at equal
 * specificity but still yields to styles further down.
 */
function addOwnStyle(css: string, previous = document.head.lastElementChild!): HTMLStyleElement {
  const style = document.createElement('style');
  style.textContent = css;
  // A style element has a sheet only while it is in the document, and callers use the sheet at
  // once.
  previous.after(style);
  ownStyles.add(style);
  return style;
}
