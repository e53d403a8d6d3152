import { parseMarkup } from '../core/markup.ts';

/**
 * Replaces an element's content. Wherever the new markup repeats an element of the old one, that stays
 * itself: the site listens at its links, and a menu keeps what was chosen.
 */
export function rewriteMarkup(element: Element, markup: string): void {
  // Most are plain texts, for which no document need be made.
  if (!/[<&]/.test(markup)) return element.replaceChildren(markup);
  const { content } = parseMarkup(markup);
  let available = [...element.querySelectorAll('*')];
  for (const part of content.querySelectorAll('*')) {
    // It has gone with the element around it.
    if (!content.contains(part)) continue;
    const same = available.find((old) => old.isEqualNode(part));
    const old = same ?? available.find((candidate) => hasSameTag(candidate, part));
    if (!old) {
      removeHandlers(part);
      continue;
    }
    available = available.filter((other) => other !== old && !same?.contains(other));
    if (!same) old.replaceChildren(...part.childNodes);
    part.replaceWith(old);
  }
  element.replaceChildren(content);
}

function hasSameTag(one: Element, other: Element): boolean {
  return one.tagName === other.tagName && one.cloneNode().isEqualNode(other.cloneNode());
}

function removeHandlers(element: Element): void {
  for (const name of element.getAttributeNames()) {
    if (name.startsWith('on')) element.removeAttribute(name);
  }
}
