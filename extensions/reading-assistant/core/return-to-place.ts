import { countLettersBefore, findCounterpart, findLetterAt } from './letter-position.ts';
import { findNamedFrame } from './named-frame.ts';
import { recall, remember } from './page-memory.ts';
import { findTopLetter, getLetterBox, type Letter } from './top-letter.ts';
import { TRANSLATIONS } from './translation-marks.ts';

const MEMORY = 'readingPlace';
/** After the page has loaded, in which the browser may still scroll a restored tab. */
const SETTLING_MS = 1000;
/** How readers begin to go elsewhere. */
const MOVES = ['pointerdown', 'touchstart', 'wheel', 'keydown'];

/** A letter of the site's own text. */
interface StoredPlace {
  /** Of an element around it. */
  id: string;
  position: number;
  /** Where it stood on the screen, or the same point of its translation. */
  top: number;
  isTranslation: boolean;
}

/**
 * Takes readers of a page that is loaded again to the line at which they were. The browser only
 * knows the height, and without its translations the page has another.
 */
export function returnToReadingPlace(): void {
  const place = recall(MEMORY);
  const follow = () => document.addEventListener('scrollend', storePlace);
  if (isPlace(place)) stayAt(place, follow);
  else follow();
}

/** Goes there again when the browser scrolls to the old height, and when the translation comes. */
function stayAt(place: StoredPlace, onEnd: () => void): void {
  const stay = new AbortController();
  const { signal } = stay;
  const end = () => stay.abort();
  const endSoon = () => setTimeout(end, SETTLING_MS);
  const goBack = () => scrollToPlace(place);
  const sizes = new ResizeObserver(goBack);
  sizes.observe(document.body);
  document.addEventListener('scroll', goBack, { signal });
  signal.addEventListener('abort', () => {
    sizes.disconnect();
    onEnd();
  });
  for (const type of MOVES) addEventListener(type, end, { capture: true, passive: true, signal });
  if (document.readyState === 'complete') endSoon();
  else addEventListener('load', endSoon, { signal });
  goBack();
}

function scrollToPlace({ id, position, top, isTranslation }: StoredPlace): void {
  const frame = document.getElementById(id);
  const letter = frame && findLetterAt(position, frame);
  if (!letter) return;
  const box = getShownBox(letter, isTranslation);
  if (box && Math.abs(box.top - top) >= 1) scrollBy({ top: box.top - top, behavior: 'instant' });
}

function storePlace(): void {
  remember(MEMORY, scrollY > 0 ? describePlace() : undefined);
}

function describePlace(): StoredPlace | undefined {
  const shown = findTopLetter();
  if (!shown) return undefined;
  const isTranslation = !!shown.node.parentElement?.closest(TRANSLATIONS);
  const letter = isTranslation ? findCounterpart(shown) : shown;
  const frame = letter && findNamedFrame(letter.node.parentElement);
  if (!frame) return undefined;
  const { top = 0 } = getShownBox(letter, isTranslation) ?? {};
  return { id: frame.id, position: countLettersBefore(letter, frame), top, isTranslation };
}

function getShownBox(letter: Letter, isTranslation: boolean): DOMRect | undefined {
  const translated = isTranslation ? findCounterpart(letter) : undefined;
  return getLetterBox(translated ?? letter);
}

function isPlace(value: unknown): value is StoredPlace {
  return typeof value === 'object' && value !== null && 'position' in value;
}
