import { keepSelection } from './keep-selection.ts';
import { findCounterpart } from './letter-position.ts';
import { getSelectedRange } from './selected-range.ts';
import { findTopLetter, getLetterTop, type Letter } from './top-letter.ts';

/**
 * What was selected when the reader last scrolled. "Find in page" makes a new range each time, also of
 * the same word.
 */
let leftBehind: Range | undefined;

/** Has `keepReadingPlace` hold what is selected or found only until the reader scrolls on. */
export function followScrolling(): void {
  const leave = () => {
    leftBehind = getSelectedRange();
  };
  for (const type of ['touchmove', 'wheel', 'keydown']) {
    addEventListener(type, leave, { passive: true });
  }
}

/**
 * Lets `write` change the page's texts or their looks without moving what the reader looks at. The
 * browser holds the place only while the line at the top stays, and not within a paragraph.
 */
export function keepReadingPlace(write: () => void): void {
  holdTop(followSelected() ?? followTopLetter(), write);
}

/** Lets `write` change what is around an element, like a button under a finger, without moving it. */
export function keepInPlace(element: Element | undefined, write: () => void): void {
  holdTop(() => element && getLetterTop({ node: element, offset: 0 }), write);
}

type MeasureTop = () => number | undefined;

function holdTop(measure: MeasureTop, write: () => void): void {
  const before = measure();
  keepSelection(write);
  const after = measure();
  if (before === undefined || after === undefined || before === after) return;
  scrollBy({ top: after - before, behavior: 'instant' });
}

function followSelected(): MeasureTop | undefined {
  const range = getSelectedRange();
  if (!range || range === leftBehind) return undefined;
  const { startContainer, startOffset } = range;
  const measure = followLetter({ node: startContainer as ChildNode, offset: startOffset });
  const top = measure() ?? -1;
  return top >= 0 && top < visualViewport!.height ? measure : undefined;
}

function followTopLetter(): MeasureTop {
  // The start of a page stays its start.
  const letter = visualViewport!.pageTop > 0 ? findTopLetter() : undefined;
  return letter ? followLetter(letter) : () => undefined;
}

/** Only one of a text's two languages may be shown, or left. */
function followLetter(letter: Letter): MeasureTop {
  const counterpart = findCounterpart(letter);
  const measureCounterpart = () => {
    const shown = counterpart ?? findCounterpart(letter);
    return shown && getLetterTop(shown);
  };
  return () => getLetterTop(letter) ?? measureCounterpart();
}
