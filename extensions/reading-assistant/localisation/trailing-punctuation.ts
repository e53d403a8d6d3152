/*
 * Gives a ".", "?" or "!" that ends a block its full-width form. Blocks that are ignored or
 * already localised keep theirs.
 */
import { isLocalised, markUntilRefilled } from './localised-mark.ts';
import { isIgnored } from './matching-elements.ts';
import { pageConfig } from './page-config.ts';

const BLOCKS = 'p, li, dd, blockquote, h1, h2, h3, h4, h5, h6, .summary, .notes';

const fullWidthMarks: Record<string, string> = { '.': '。', '?': '？', '!': '！' };

/** Rewrites those of the single marks that stand at the end of a block, after a link for example. */
export function handleTrailingPunctuation(marks: Text[]): void {
  for (const mark of marks) {
    const block = mark.parentElement;
    if (!block?.matches(BLOCKS) || isLocalised(block) || !isLast(mark)) continue;
    if (isIgnored(block, pageConfig.ignoreSelectors)) continue;
    // Only the mark itself changes, with a space put before it: "." becomes " 。". Any other
    // character would have no entry.
    mark.data = mark.data.replace(/\S/, (character) => ` ${fullWidthMarks[character]}`);
    markUntilRefilled(block);
  }
}

function isLast(node: Node): boolean {
  let next = node.nextSibling;
  // Blank texts and comments do not count as content, but an element does, even an empty one.
  while (next instanceof Comment || (next instanceof Text && !/\S/.test(next.data))) {
    next = next.nextSibling;
  }
  return next === null;
}
