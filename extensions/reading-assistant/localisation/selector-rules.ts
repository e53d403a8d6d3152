import { findMatching } from './matching-elements.ts';
import { pageConfig } from './page-config.ts';

/** Gives elements the texts that the dictionary has for their selectors. */
export function transBySelector(roots: ParentNode[]): void {
  for (const [selector, text] of pageConfig.tranSelectors) {
    for (const element of findMatching(roots, selector)) setText(element, text);
  }
}

/** A help link within stays, as it opens its dialog by a listener of the site. */
function setText(element: Element, text: string): void {
  const help = element.querySelector(':scope > a.help');
  const texts = [...element.childNodes].map((node) => (node === help ? '' : node.textContent));
  if (texts.join('').trim() === text.trim()) return;
  element.replaceChildren(text, ...(help ? [' ', help] : []));
}
