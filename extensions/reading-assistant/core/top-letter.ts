import { toSelector, TranslationClass } from './translation-marks.ts';

/** A letter of the page's text, or a picture or rule. */
export interface Letter {
  node: ChildNode;
  offset: number;
}

/** Pixels from the top of the screen: of a line that ends above it, nothing can be read. */
const EDGE = 6;
/** They come and go, and the styles hide line breaks between translated lines. */
const PASSING = `br, ${toSelector(TranslationClass.translateButton, TranslationClass.regionError)}`;

/** Finds the first letter on the screen, in the middle column, also when the panel covers it. */
export function findTopLetter(): Letter | undefined {
  const middle = document.documentElement.clientWidth / 2;
  // The inner ones come first. Between two paragraphs there is only what they stand in.
  for (const element of document.elementsFromPoint(middle, EDGE)) {
    const node = findFirstOnScreen(element);
    if (node) return { node, offset: node instanceof Text ? findOffset(node) : 0 };
  }
  return undefined;
}

/** Gives the box of a letter; nothing when it is hidden or gone. */
export function getLetterBox({ node, offset }: Letter): DOMRect | undefined {
  if (node instanceof Element) return getBox(node);
  if (!(node instanceof Text) || offset >= node.length) return undefined;
  const range = document.createRange();
  range.setStart(node, offset);
  range.setEnd(node, offset + 1);
  return getBox(range);
}

function findFirstOnScreen(element: Element): ChildNode | undefined {
  let node: ChildNode | undefined = element;
  while (node?.hasChildNodes()) node = findFirstChildOnScreen(node.childNodes);
  return node === element ? undefined : node;
}

/** A chapter can have thousands of paragraphs, and a paragraph thousands of lines. */
function findFirstChildOnScreen(children: NodeListOf<ChildNode>): ChildNode | undefined {
  let found: ChildNode | undefined;
  let start = 0;
  let end = children.length;
  while (start < end) {
    const middle = (start + end) >> 1;
    let next = middle;
    let box = getNodeBox(children[next]);
    while (!box && ++next < end) box = getNodeBox(children[next]);
    if (box && box.bottom <= EDGE) {
      start = next + 1;
    } else {
      if (box) found = children[next];
      end = middle;
    }
  }
  return found;
}

function findOffset(text: Text): number {
  let start = 0;
  let end = text.length - 1;
  while (start < end) {
    const middle = (start + end) >> 1;
    const box = getLetterBox({ node: text, offset: middle });
    if (box && box.bottom <= EDGE) start = middle + 1;
    else end = middle;
  }
  // Blanks may not show.
  return start + Math.max(0, text.data.slice(start).search(/\S/));
}

function getNodeBox(node: ChildNode | undefined): DOMRect | undefined {
  if (node instanceof Element) return node.matches(PASSING) ? undefined : getBox(node);
  if (!(node instanceof Text) || !/\S/.test(node.data)) return undefined;
  const range = document.createRange();
  range.selectNode(node);
  return getBox(range);
}

function getBox(part: Element | Range): DOMRect | undefined {
  const box = part.getBoundingClientRect();
  return box.height > 0 ? box : undefined;
}
