/*
 * Finds the untranslated text of a node: from a marked original in the element itself or its
 * direct children, else from its text without the added parts.
 */
import { ADDED_PARTS, ORIGINALS } from './translation-marks.ts';

/** What a part of the page said before it was translated. */
export function getOriginalText(node: Node): string {
  if (node instanceof Text) return node.data;
  if (!(node instanceof Element)) return '';
  const original = [node, ...node.children].find((element) => element.matches(ORIGINALS));
  if (original) return original.textContent;
  if (!node.querySelector(ADDED_PARTS)) return node.textContent;
  // The added parts are removed from a copy, so the page keeps its translation.
  const copy = node.cloneNode(true) as Element;
  copy.querySelectorAll(ADDED_PARTS).forEach((part) => part.remove());
  return copy.textContent;
}
