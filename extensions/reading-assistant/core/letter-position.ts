import type { Letter } from './top-letter.ts';
import { OWN_PARTS, ORIGINALS, TRANSLATIONS } from './translation-marks.ts';

const PASSAGES = `${ORIGINALS}, ${TRANSLATIONS}`;

/** Gives the letter at the same point of the text's other language, if it is shown in two. */
export function findCounterpart(letter: Letter): Letter | undefined {
  const passage = letter.node.parentElement?.closest(PASSAGES);
  const siblings = [...(passage?.parentElement?.children ?? [])];
  const other = siblings.find((sibling) => sibling !== passage && sibling.matches(PASSAGES));
  if (!passage || !other) return undefined;
  const share = countLettersBefore(letter, passage) / passage.textContent.length;
  return findLetterAt(Math.floor(share * other.textContent.length), other);
}

/** Counts the site's own letters from the start of `frame`: translations change nothing in it. */
export function countLettersBefore({ node, offset }: Letter, frame: Element): number {
  let count = offset;
  for (const text of getTexts(frame)) {
    if (!(text.compareDocumentPosition(node) & Node.DOCUMENT_POSITION_FOLLOWING)) break;
    count += text.length;
  }
  return count;
}

export function findLetterAt(position: number, frame: Element): Letter | undefined {
  let offset = position;
  for (const node of getTexts(frame)) {
    // Blanks may not show.
    const blanks = node.data.slice(offset).search(/\S/);
    if (blanks >= 0) return { node, offset: offset + blanks };
    offset = Math.max(0, offset - node.length);
  }
  return undefined;
}

function* getTexts(frame: Element): Generator<Text> {
  const walker = document.createTreeWalker(
    frame,
    NodeFilter.SHOW_ELEMENT | NodeFilter.SHOW_TEXT,
    (node) => {
      if (node instanceof Text) return NodeFilter.FILTER_ACCEPT;
      const isAdded = node instanceof Element && node.matches(OWN_PARTS);
      return isAdded ? NodeFilter.FILTER_REJECT : NodeFilter.FILTER_SKIP;
    },
  );
  while (walker.nextNode()) yield walker.currentNode as Text;
}
