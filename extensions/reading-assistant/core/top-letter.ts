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
  const { offsetLeft, width } = visualViewport!;
  // The inner ones come first. Between two paragraphs there is only what they stand in.
  for (const element of document.elementsFromPoint(offsetLeft + width / 2, getScreenTop() + EDGE)) {
    const node = findFirstOnScreen(element);
    if (node) return { node, offset: node instanceof Text ? findOffset(node) : 0 };
  }
  return undefined;
}

/** Says how far below the top of the screen a letter is; nothing when it is hidden or gone. */
export function getLetterTop(letter: Letter): number | undefined {
  const box = getLetterBox(letter);
  return box && box.top - getScreenTop();
}

function getLetterBox({ node, offset }: Letter): DOMRect | undefined {
  if (node instanceof Element) return getBox(node);
  if (!(node instanceof Text) || offset >= node.length) return undefined;
  const range = document.createRange();
  range.setStart(node, offset);
  range.setEnd(node, offset + 1);
  return getBox(range);
}

/** To a reader who has zoomed in, the screen shows only a part of the window. */
function getScreenTop(): number {
  const { offsetTop, height } = visualViewport!;
  // While a phone turns, the browser says for a moment that the screen is beyond the window.
  return Math.max(0, Math.min(offsetTop, innerHeight - height));
}

/** Finds the first thing in a part of the page that is not above the screen. */
function findFirstOnScreen({ childNodes }: ChildNode): ChildNode | undefined {
  for (let i = countAboveScreen(childNodes); i < childNodes.length; i++) {
    const child = childNodes[i]!;
    if (!getNodeBox(child)) continue;
    // Of a part that ends on the screen, that may be no more than its margin.
    const found = child.hasChildNodes() ? findFirstOnScreen(child) : child;
    if (found) return found;
  }
  return undefined;
}

/** A chapter can have thousands of paragraphs, and a paragraph thousands of lines. */
function countAboveScreen(nodes: NodeListOf<ChildNode>): number {
  let start = 0;
  let end = nodes.length;
  while (start < end) {
    const middle = (start + end) >> 1;
    let next = middle;
    let box = getNodeBox(nodes[next]);
    while (!box && ++next < end) box = getNodeBox(nodes[next]);
    if (box && box.bottom <= getScreenTop() + EDGE) start = next + 1;
    else end = middle;
  }
  return start;
}

function findOffset(text: Text): number {
  let start = 0;
  let end = text.length - 1;
  while (start < end) {
    const middle = (start + end) >> 1;
    const box = getLetterBox({ node: text, offset: middle });
    if (box && box.bottom <= getScreenTop() + EDGE) start = middle + 1;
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
