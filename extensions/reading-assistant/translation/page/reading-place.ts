import { TranslationClass } from '../../core/translation-marks.ts';

/**
 * Lets `write` add translations without moving the line at the top of the screen. The browser holds
 * the place between paragraphs, but not among the lines of one.
 */
export function keepReadingPlace(units: Element[], write: () => void): void {
  const line = findTopLine(units);
  const before = line?.getBoundingClientRect().top;
  write();
  if (!line || before === undefined) return;
  const shift = line.getBoundingClientRect().top - before;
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
