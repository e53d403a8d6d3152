// Runs in the page: passes of the sheet modifier over one style element.
import { variablesStore } from '../../../extensions/dark-theme/inject/dynamic-theme/variables/custom-properties.ts';
import { createStyleSheetModifier } from '../../../extensions/dark-theme/inject/dynamic-theme/sheets/sheet-modifier.ts';
import type { ThemeRecord } from '../../../extensions/dark-theme/shared/settings.ts';

/**
 * runPass has to come before getWrittenText, as the target has no sheet until a pass has put it
 * into the document.
 */
interface SheetPasses {
  runPass: () => void;
  getWrittenText: () => string;
  remove: () => void;
}

export function addStyle(css: string): HTMLStyleElement {
  const style = document.createElement('style');
  style.textContent = css;
  document.head.append(style);
  return style;
}

export function createPasses(source: HTMLStyleElement, theme: ThemeRecord): SheetPasses {
  // Kept for all passes of this object, so a later pass can build on an earlier one. A second call
  // of createPasses starts without that knowledge.
  const modifier = createStyleSheetModifier();
  const target = document.createElement('style');
  return {
    runPass() {
      const sourceCSSRules = source.sheet!.cssRules;
      // The variables are collected and matched before the sheet is modified, so that the modifier
      // meets them up to date. The store is shared by all passes in the page.
      variablesStore.addRulesForMatching(sourceCSSRules);
      variablesStore.matchVariablesAndDependents();
      modifier.modifySheet({
        sourceCSSRules,
        theme,
        force: false,
        ignoreImageSelectors: [],
        isCancelled: () => false,
        prepareSheet(css) {
          target.textContent = css;
          // A style element has a sheet only while it is in the document, so this has to come
          // before the return. Standing right after the source, the target wins over it at equal
          // weight.
          source.after(target);
          return target.sheet;
        },
      });
    },
    // Reads the parsed rules and not the text, so rules that the modifier inserts one by one count
    // too.
    getWrittenText: () => Array.from(target.sheet!.cssRules, ({ cssText }) => cssText).join('\n'),
    remove() {
      modifier.stop();
      target.remove();
    },
  };
}
