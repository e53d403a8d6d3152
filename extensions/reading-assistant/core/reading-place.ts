import { findCounterpart } from './letter-position.ts';
import { findTopLetter, getLetterBox } from './top-letter.ts';

/**
 * Lets `write` change the page's texts or their looks without moving the letter at the top of the
 * screen. The browser holds the place only while the line there stays, and not within a paragraph.
 */
export function keepReadingPlace(write: () => void): void {
  // The start of a page stays its start.
  const letter = scrollY > 0 ? findTopLetter() : undefined;
  if (!letter) {
    write();
    return;
  }
  // Only one of a text's two languages may be left.
  const counterpart = findCounterpart(letter);
  const measure = () => (getLetterBox(letter) ?? (counterpart && getLetterBox(counterpart)))?.top;
  holdTop(measure, write);
}

/** Lets `write` change what is around an element, like a button under a finger, without moving it. */
export function keepInPlace(element: Element | undefined, write: () => void): void {
  holdTop(() => element && getLetterBox({ node: element, offset: 0 })?.top, write);
}

function holdTop(measure: () => number | undefined, write: () => void): void {
  const before = measure();
  write();
  const after = measure();
  if (before === undefined || after === undefined || before === after) return;
  scrollBy({ top: after - before, behavior: 'instant' });
}
