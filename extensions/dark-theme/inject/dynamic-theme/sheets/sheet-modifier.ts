// Keeps a target sheet that holds, for every rule of a source sheet that the theme changes, a rule
// with the changed declarations alone. Both sheets can have tens of thousands of rules, so a pass
// works only on what has changed since the last one:
//
//   source sheet ── source-sheet ──▶ rules that can matter ── target-sheet ──▶ target sheet
//                   (finds new ones)                          (writes those)
import { themeCacheKeys } from '../../../shared/colors/modify.ts';
import { debounce } from '../../../shared/debounce.ts';
import type { ThemeRecord } from '../../../shared/settings.ts';
import { variablesStore } from '../variables/custom-properties.ts';
import { getTextLoads } from '../source/hidden-shorthands.ts';
import { readSourceSheet, type SourceSheet } from '../source/source-sheet.ts';
import { TargetSheet } from './target-sheet.ts';
import type { StyleSheetModifier } from '../types.ts';

let generation = 0;

/** Every sheet is written anew in its next pass, and so enters its colours in the palette again. */
export function forgetWrittenSheets(): void {
  generation++;
}

/** How long a sheet has to rest before it is searched for changes that its list of rules doesn't show. */
const REST_MS = 500;
/** Some pages never let it rest. */
const LONGEST_WAIT_MS = 2000;

export function createStyleSheetModifier(): StyleSheetModifier {
  const target = new TargetSheet();
  let lastKey = '';
  let hasUnreadableImport = false;
  let wasAskedAgain = false;
  let isCancelled = (): boolean => false;
  /** A style element gets a new sheet with every new text; the old one must not be written again. */
  let latestSource: SourceSheet | null = null;

  const isOutdated = (source: SourceSheet): boolean =>
    source !== latestSource || !target.isInPlace || isCancelled();

  function follow(source: SourceSheet, list: CSSRuleList): void {
    variablesStore.addRulesForMatching(list);
    variablesStore.matchVariablesAndDependents();
    target.update(source.rules);
  }

  const findHiddenChanges = debounce(
    REST_MS,
    (source: SourceSheet, list: CSSRuleList) => {
      source.findHiddenChanges(
        () => isOutdated(source),
        () => follow(source, list),
      );
    },
    LONGEST_WAIT_MS,
  );

  return {
    modifySheet({ sourceCSSRules, theme, force, prepareSheet, ignoreImageSelectors, ...options }) {
      isCancelled = options.isCancelled;
      const key = `${generation}:${getThemeKey(theme)}${ignoreImageSelectors.join()}`;
      const isRebuild = force || key !== lastKey || !target.isInPlace;
      lastKey = key;
      const source = readSourceSheet(sourceCSSRules);
      latestSource = source;
      wasAskedAgain = hasUnreadableImport;
      hasUnreadableImport ||= source.hasUnreadableImport;
      if (source.canHideChanges) findHiddenChanges(source, sourceCSSRules);
      if (source.hasGuesses) {
        void getTextLoads()?.then(() => {
          if (isOutdated(source)) return;
          source.readGuesses();
          follow(source, sourceCSSRules);
        });
      }
      if (!isRebuild) {
        target.update(source.rules);
        return;
      }
      // Rules that are kept wait for images through later passes too.
      const context = { ...options, ignoreImageSelectors, isCancelled: () => isCancelled() };
      target.rebuild(prepareSheet, source.rules, theme, context);
    },
    moveTo: (prepareSheet) => target.moveTo(prepareSheet),
    getText: () => target.text,
    shouldRebuildStyle: () => hasUnreadableImport && !wasAskedAgain,
    stop: () => target.release(),
  };
}

function getThemeKey(theme: ThemeRecord): string {
  return themeCacheKeys.map((key) => `${key}:${theme[key]};`).join('');
}
