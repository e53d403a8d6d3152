import { findWithin } from './find-within.ts';
import { TranslationAttribute, TranslationClass } from './translation-marks.ts';

const UNSPLIT = `.userstuff :is(p, blockquote):not([${TranslationAttribute.lineBreaksSplit}='true'])`;

/**
 * Cuts the paragraphs of works whose lines are parted by line breaks: every line becomes a text
 * block. Looks at each paragraph once.
 */
export function splitBrParagraphs(root: Element | Document = document): void {
  for (const paragraph of findWithin(root, UNSPLIT)) {
    if (paragraph.querySelector(':scope > br')) splitAtLineBreaks(paragraph);
    paragraph.setAttribute(TranslationAttribute.lineBreaksSplit, 'true');
  }
}

function splitAtLineBreaks(paragraph: Element): void {
  const language = paragraph.getAttribute(TranslationAttribute.detectedLanguage);
  const nodes = [...paragraph.childNodes];
  // Moving its nodes one by one out of a long paragraph would take seconds.
  paragraph.replaceChildren();
  const parts: Node[] = [];
  let line: Node[] = [];
  const endLine = () => {
    parts.push(...(line.some(hasContent) ? [createTextBlock(line, language)] : line));
    line = [];
  };
  for (const node of nodes) {
    if (node instanceof HTMLBRElement) {
      endLine();
      parts.push(node);
    } else {
      line.push(node);
    }
  }
  endLine();
  for (const part of parts) paragraph.appendChild(part);
}

function hasContent(node: Node): boolean {
  return node instanceof Element || (node instanceof Text && node.data.trim() !== '');
}

export function createTextBlock(nodes: Node[], language: string | null = null): Element {
  const block = document.createElement('span');
  block.className = TranslationClass.textBlock;
  if (language) block.setAttribute(TranslationAttribute.detectedLanguage, language);
  for (const node of nodes) block.appendChild(node);
  return block;
}
