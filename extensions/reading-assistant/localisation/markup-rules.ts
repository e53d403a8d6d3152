import type { MarkupRule } from './dictionary/types.ts';
import { isGivenName } from './given-names.ts';
import { markUntilRefilled } from './localised-mark.ts';
import { findMatching, isIgnored } from './matching-elements.ts';
import { pageConfig } from './page-config.ts';
import { mayMatch } from './required-text.ts';
import { rewriteMarkup } from './rewritten-markup.ts';

/**
 * Rewrites elements whose words, names and links only make sense together, each by the first rule
 * that fits. Most rules have nothing to do with the English that is left.
 */
export function applyMarkupRules(roots: ParentNode[], english: string): void {
  const findElements = remember(new Map(), (selector: string) => findMatching(roots, selector));
  const markups = new Map<Element, string>();
  const readMarkup = remember(markups, (element) => element.innerHTML);

  for (const rule of pageConfig.innerHTMLRules) {
    const [selector, pattern, replacement] = rule;
    if (!pageConfig.ownMarkupRules.has(rule) && !mayMatch(pattern, english)) continue;
    for (const element of findElements(selector)) {
      const markup = readMarkup(element);
      if (!mayMatch(pattern, markup)) continue;
      const rewritten = markup.replace(pattern, replacement as string);
      if (rewritten === markup || isBarred(element, rule)) continue;
      rewriteMarkup(element, rewritten);
      markUntilRefilled(element);
      for (let part: Element | null = element; part; part = part.parentElement) {
        markups.delete(part);
      }
    }
  }
}

/** Looks nothing up twice: to find elements and to read their markup takes most of the time. */
function remember<Key, Value>(
  known: Map<Key, Value>,
  look: (key: Key) => Value,
): (key: Key) => Value {
  return (key) => {
    let value = known.get(key);
    if (value === undefined) known.set(key, (value = look(key)));
    return value;
  };
}

/** The rules of a page are made for it: its own regions are no matter for them. */
function isBarred(element: Element, rule: MarkupRule): boolean {
  if (isGivenName(element, element.textContent)) return true;
  const { ownMarkupRules, commonIgnoreSelectors, ignoreSelectors } = pageConfig;
  return isIgnored(element, ownMarkupRules.has(rule) ? commonIgnoreSelectors : ignoreSelectors);
}
