import { TranslationClass } from './translation-marks.ts';

/**
 * Lets `write` bring or take translations without moving the line at the top of the screen. The
 * browser holds the place between paragraphs, but not among the lines of one.
 * @param units what changes, if not the whole page
 */
export function keepReadingPlace(
  write: () => void,
  units: Iterable<Element> = document.getElementsByClassName(TranslationClass.textBlock),
): void {
  const line = findTopLine([...units]);
  const text = line && findText(line);
  if (!text) {
    write();
    return;
  }
  // Clearing the page takes its lines apart, but leaves their texts.
  holdTop(() => (line.isConnected ? getTop(line) : getTop(text)), write);
}

/** Lets `write` change the text around a button without moving it from under the finger. */
export function keepInPlace(button: Element, write: () => void): void {
  holdTop(() => getTop(button), write);
}

function holdTop(measure: () => number, write: () => void): void {
  const before = measure();
  write();
  const shift = measure() - before;
  if (shift !== 0) scrollBy({ top: shift, behavior: 'instant' });
}

/** The first line on the screen of the paragraph that begins above it. */
function findTopLine(units: Element[]): Element | undefined {
  const blocks = units.filter((unit) => unit.classList.contains(TranslationClass.textBlock));
  const paragraphs = new Set(blocks.map(({ parentElement }) => parentElement));
  for (const paragraph of paragraphs) {
    const { top = 0, bottom = 0 } = paragraph?.getBoundingClientRect() ?? {};
    if (!paragraph || top >= 0 || bottom <= 0) continue;
    return findFirstOnScreen(paragraph.getElementsByClassName(TranslationClass.textBlock));
  }
  return undefined;
}

function findFirstOnScreen(lines: HTMLCollectionOf<Element>): Element | undefined {
  let start = 0;
  let end = lines.length;
  while (start < end) {
    const middle = (start + end) >> 1;
    if ((lines[middle]?.getBoundingClientRect().bottom ?? 0) > 0) end = middle;
    else start = middle + 1;
  }
  return lines[start];
}

function findText(line: Element): Node | null {
  const path = './/text()[normalize-space()]';
  return document.evaluate(path, line, null, XPathResult.FIRST_ORDERED_NODE_TYPE).singleNodeValue;
}

function getTop(node: Node): number {
  const range = document.createRange();
  range.selectNode(node);
  return range.getBoundingClientRect().top;
}
