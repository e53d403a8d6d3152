import { findWithin } from './find-within.ts';
import { keepSelection } from './keep-selection.ts';
import { moveNodes } from './move-nodes.ts';
import { TranslationAttribute, TranslationClass } from './translation-marks.ts';

const UNSPLIT = `.userstuff :is(p, blockquote):not([${TranslationAttribute.lineBreaksSplit}='true'])`;

/**
 * Cuts the paragraphs of works whose lines are parted by line breaks: every line becomes a text
 * block. Looks at each paragraph once.
 */
export function splitBrParagraphs(root: Element | Document = document): void {
  keepSelection(() => {
    for (const paragraph of findWithin(root, UNSPLIT)) {
      if (paragraph.querySelector(':scope > br')) splitAtLineBreaks(paragraph);
      paragraph.setAttribute(TranslationAttribute.lineBreaksSplit, 'true');
    }
  });
}

function splitAtLineBreaks(paragraph: Element): void {
  const language = paragraph.getAttribute(TranslationAttribute.detectedLanguage);
  const nodes = [...paragraph.childNodes];
  // Takes them off the screen until the next frame. For each that is there when it moves, the browser
  // looks through all lines before it.
  moveNodes(nodes, paragraph);
  let line: ChildNode[] = [];
  for (const node of [...nodes, null]) {
    if (node && !(node instanceof HTMLBRElement)) {
      line.push(node);
      continue;
    }
    if (line.some(hasContent)) createTextBlock(line, language);
    line = [];
  }
}

function hasContent(node: Node): boolean {
  return node instanceof Element || (node instanceof Text && node.data.trim() !== '');
}

/** Puts neighbours in the page into a text block, which takes their place. */
export function createTextBlock(line: ChildNode[], language: string | null = null): void {
  const block = document.createElement('span');
  block.className = TranslationClass.textBlock;
  if (language) block.setAttribute(TranslationAttribute.detectedLanguage, language);
  line[0]?.before(block);
  moveNodes(line, block);
}
