import { isLocalised, markUntilRefilled } from './localised-mark.ts';
import { findMatching, isIgnored } from './matching-elements.ts';
import { pageConfig } from './page-config.ts';

const BLOCKS = 'p, li, dd, blockquote, h1, h2, h3, h4, h5, h6, .summary, .notes';

const fullWidthMarks = new Map([
  ['.', '。'],
  ['?', '？'],
  ['!', '！'],
]);

/** Rewrites a mark that stands alone at the end of a block, after a link for example. */
export function handleTrailingPunctuation(roots: ParentNode[]): void {
  for (const block of findMatching(roots, BLOCKS)) {
    const last = findLastContent(block);
    if (!(last instanceof Text)) continue;
    const mark = last.data.trim();
    const fullWidthMark = fullWidthMarks.get(mark);
    if (!fullWidthMark || isLocalised(block)) continue;
    if (isIgnored(block, pageConfig.ignoreSelectors)) continue;
    last.data = last.data.replace(mark, ` ${fullWidthMark}`);
    markUntilRefilled(block);
  }
}

function findLastContent(block: Element): Node | null {
  let node = block.lastChild;
  while (node instanceof Comment || (node instanceof Text && !/\S/.test(node.data))) {
    node = node.previousSibling;
  }
  return node;
}
