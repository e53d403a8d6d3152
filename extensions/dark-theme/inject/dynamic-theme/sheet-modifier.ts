// Keeps a target sheet that holds, for every rule of a source sheet that the theme changes, a rule
// with the changed declarations alone. Both sheets can have tens of thousands of rules, so a pass
// works only on what has changed since the last one:
//
//   source sheet ── source-rules ──▶ rules that can matter ── target-sheet ──▶ target sheet
//                   (finds new ones)                          (writes those)
import { themeCacheKeys } from '../../shared/colors/modify.ts';
import { debounce } from '../../shared/debounce.ts';
import type { ThemeRecord } from '../../shared/settings.ts';
import { variablesStore } from './custom-properties.ts';
import { getStyleRules } from './rule-declarations.ts';
import { SourceRules } from './source-rules.ts';
import { TargetSheet } from './target-sheet.ts';
import type { StyleSheetModifier } from './types.ts';

let generation = 0;

/** Every sheet is written anew in its next pass, and so enters its colours in the palette again. */
export function forgetWrittenSheets(): void {
  generation++;
}

/** How long a sheet has to rest before its known rules are compared with their texts. */
const REST_MS = 500;

export function createStyleSheetModifier(): StyleSheetModifier {
  const sourceRules = new SourceRules();
  const target = new TargetSheet();
  let lastKey = '';
  let hasUnreadableImport = false;
  let wasAskedAgain = false;
  let isCancelled = (): boolean => false;

  /** A change of the list can hide one within a rule, which nothing reports by itself. */
  const findEditedRules = debounce(REST_MS, (source: CSSRuleList) => {
    requestIdleCallback(() => {
      if (!target.isInPlace || isCancelled()) return;
      const rules = sourceRules.read(getStyleRules(source).rules, true);
      variablesStore.addRulesForMatching(source);
      variablesStore.matchVariablesAndDependents();
      target.update(rules);
    });
  });

  return {
    modifySheet({ sourceCSSRules, theme, prepareSheet, ignoreImageSelectors, ...options }) {
      isCancelled = options.isCancelled;
      const key = `${generation}:${getThemeKey(theme)}${ignoreImageSelectors.join()}`;
      const isRebuild = options.force || key !== lastKey || !target.isInPlace;
      lastKey = key;
      const list = getStyleRules(sourceCSSRules);
      wasAskedAgain = hasUnreadableImport;
      hasUnreadableImport ||= list.hasUnreadableImport;
      const isThorough = isRebuild || options.hasEditedRules === true;
      const rules = sourceRules.read(list.rules, isThorough);
      if (!isThorough) findEditedRules(sourceCSSRules);
      if (!isRebuild) {
        target.update(rules);
        return;
      }
      // Rules that are kept wait for images through later passes too.
      const context = { ignoreImageSelectors, isCancelled: () => isCancelled() };
      target.rebuild(prepareSheet(), rules, theme, context);
    },
    shouldRebuildStyle: () => hasUnreadableImport && !wasAskedAgain,
    stop: () => target.release(),
  };
}

function getThemeKey(theme: ThemeRecord): string {
  return themeCacheKeys.map((key) => `${key}:${theme[key]};`).join('');
}
