// Answers one question for all that changes images: can the text on an element still be read afterwards?
// An image that can't be recoloured is inverted together with its element. Its text is prepared for that,
// but not the ground that it stands on: better to lose an icon than the text beside it.
import { parseColorWithCache } from '../../../shared/colors/parse.ts';
import { parseSelectors } from '../../../shared/css-text.ts';
import { getFullSelector } from '../../dom/css-rules.ts';
import { pushFilterSelector } from '../values/filter-requests.ts';
import { findElements, getRuleScope } from './matching-elements.ts';
import type { DeclarationSource, FilterType } from '../types.ts';

/** Asks for a filter on the elements of a rule, but for those whose text would suffer. */
export function requestFilter(rule: DeclarationSource, type: FilterType): void {
  if (type !== 'invert') {
    pushFilterSelector(getFullSelector(rule), type);
    return;
  }
  if (hasGround(rule.style)) return;
  const scope = getRuleScope(rule) ?? document;
  const selectors = parseSelectors(getFullSelector(rule));
  // A pseudo-element has a ground of its own.
  const allowed = selectors.filter(
    (selector) => selector.includes('::') || !findElements(scope, selector).some(isFilled),
  );
  pushFilterSelector(allowed.join(', '), type);
}

/** Whether more than the image lies under the text, or the image itself does. */
function hasGround(style: CSSStyleDeclaration): boolean {
  return (
    isTiled(style) ||
    /cover|contain|100%/.test(style.backgroundSize) ||
    isVisible(style.backgroundColor) ||
    style.backgroundImage.includes('gradient(')
  );
}

function isTiled({ backgroundRepeat }: CSSStyleDeclaration): boolean {
  return backgroundRepeat !== '' && !backgroundRepeat.includes('no-repeat');
}

function isVisible(color: string): boolean {
  return (parseColorWithCache(color)?.a ?? 0) > 0;
}

/** Other rules, and the browser for fields and buttons, can give an element its ground. */
function isFilled(element: Element): boolean {
  return ['', '::before', '::after'].some((pseudoElement) => {
    const { backgroundColor, content } = getComputedStyle(element, pseudoElement);
    return isVisible(backgroundColor) && content !== 'none';
  });
}
