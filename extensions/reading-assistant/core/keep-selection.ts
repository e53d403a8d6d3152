import { getSelectedRange } from './selected-range.ts';

/**
 * Translations and their clearing move only what stands in one of these. To select all up to the end of
 * a long chapter would take the browser ten times as long.
 */
const FIRM = 'p, li, div, body';

/** A point in a text, or in another node without parts, as those move whole. */
interface Point {
  node: Node;
  /** The reading format takes blanks from the start of a text. */
  lettersAfter: number;
}

/**
 * Lets `write` change the page without taking the reader's selection from her: the browser takes its
 * ends out of all that moves into another element. One call serves many changes: with handles on the
 * screen, each has the browser lay out the page.
 */
export function keepSelection(write: () => void): void {
  const range = getSelectedRange();
  if (!range) {
    write();
    return;
  }
  const start = findPoint(range.startContainer, range.startOffset);
  const end = findPoint(range.endContainer, range.endOffset);
  // Phones take the handles and the copy bar away once nothing is selected, be it for a moment.
  range.setEndAfter(end.node.parentElement!.closest(FIRM)!);
  write();
  if (start.node.isConnected) range.setStart(start.node, getOffset(start));
  if (end.node.isConnected) range.setEnd(end.node, getOffset(end));
  else if (!start.node.isConnected) range.collapse(true);
}

function findPoint(node: Node, offset: number): Point {
  const { childNodes, lastChild } = node;
  const next = childNodes[offset];
  if (next) return findPoint(next, 0);
  if (lastChild) return findPoint(lastChild, getLength(lastChild));
  return { node, lettersAfter: getLength(node) - offset };
}

function getOffset({ node, lettersAfter }: Point): number {
  return Math.max(0, getLength(node) - lettersAfter);
}

function getLength(node: Node): number {
  return node.nodeValue?.length ?? node.childNodes.length;
}
