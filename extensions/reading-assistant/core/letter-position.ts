import type { Letter } from './top-letter.ts';
import { OWN_PARTS, ORIGINALS, TRANSLATIONS } from './translation-marks.ts';

const PASSAGES = `${ORIGINALS}, ${TRANSLATIONS}`;
/** Each counts as one letter. */
const PICTURES = 'img, hr, iframe';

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
  for (const part of getParts(frame)) {
    if (!(part.compareDocumentPosition(node) & Node.DOCUMENT_POSITION_FOLLOWING)) break;
    count += countLetters(part);
  }
  return count;
}

export function findLetterAt(position: number, frame: Element): Letter | undefined {
  let offset = position;
  for (const node of getParts(frame)) {
    if (offset < countLetters(node)) {
      // Blanks may not show.
      const blanks = node instanceof Text ? node.data.slice(offset).search(/\S/) : 0;
      if (blanks >= 0) return { node, offset: offset + blanks };
    }
    offset = Math.max(0, offset - countLetters(node));
  }
  return undefined;
}

function countLetters(part: Text | Element): number {
  return part instanceof Text ? part.length : 1;
}

function* getParts(frame: Element): Generator<Text | Element> {
  const walker = document.createTreeWalker(
    frame,
    NodeFilter.SHOW_ELEMENT | NodeFilter.SHOW_TEXT,
    (node) => {
      if (!(node instanceof Element)) return NodeFilter.FILTER_ACCEPT;
      if (node.matches(OWN_PARTS)) return NodeFilter.FILTER_REJECT;
      return node.matches(PICTURES) ? NodeFilter.FILTER_ACCEPT : NodeFilter.FILTER_SKIP;
    },
  );
  while (walker.nextNode()) yield walker.currentNode as Text | Element;
}
