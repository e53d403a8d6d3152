// On which elements a page's rule can show its images.
import { getSheetScope } from '../../dom/css-rules.ts';
import type { DeclarationSource } from '../types.ts';

export type Scope = Document | ShadowRoot;

/** Gives nothing for a constructed sheet and for an element's own style. */
export function getRuleScope({ parentStyleSheet: sheet }: DeclarationSource): Scope | null {
  return sheet ? getSheetScope(getOutermostSheet(sheet)) : null;
}

/** The one that imports a sheet knows where both apply. */
export function getOutermostSheet(sheet: CSSStyleSheet): CSSStyleSheet {
  const importer = sheet.ownerRule?.parentStyleSheet;
  return importer ? getOutermostSheet(importer) : sheet;
}

/** Those of one rule mostly look alike. */
const MAX_ELEMENTS = 10;

/** Whatever their state. For a pseudo-element, gives those that can have it. */
export function findElements(scope: ParentNode, selector: string): Element[] {
  try {
    return Array.from(scope.querySelectorAll(ignoreStates(selector))).slice(0, MAX_ELEMENTS);
  } catch {
    // Only the sheet itself understands it, by its name spaces.
    return [];
  }
}

const statesAndStrings = new RegExp(
  [
    '"[^"]*"',
    String.raw`:not\([^()]*\)`,
    String.raw`::[-\w]+(?:\([^()]*\))?`,
    String.raw`:(?:hover|active|focus(?:-visible|-within)?|target|visited|link|checked|indeterminate|disabled|enabled|(?:user-)?(?:in)?valid|placeholder-shown|open|popover-open|modal|fullscreen)(?![-\w])`,
    String.raw`\[(?:open|hidden|disabled|aria-(?:expanded|selected|checked|pressed|current|hidden|disabled|invalid|sort))(?:="[^"]*")?\]`,
    '&',
  ].join('|'),
  'g',
);

/**
 * Pseudo-elements never match, and only changes of attributes are watched, not of states. The parent of
 * a nested rule is not looked at either.
 */
export function ignoreStates(selectorText: string): string {
  return selectorText.replace(statesAndStrings, (part) =>
    part.startsWith('"') || part.startsWith(':not(') ? part : ':is(*)',
  );
}
