import { countLettersBefore, findCounterpart, findLetterAt } from './letter-position.ts';
import { findNamedFrame } from './named-frame.ts';
import { recall, remember } from './page-memory.ts';
import { findTopLetter, getLetterTop, type Letter } from './top-letter.ts';
import { TRANSLATIONS } from './translation-marks.ts';

const MEMORY = 'readingPlace';
/** After the page has loaded, in which the browser may still scroll a restored tab. */
const SETTLING_MS = 1000;
/** How readers begin to go elsewhere; the last tells of a link that a script follows. */
const MOVES = ['pointerdown', 'wheel', 'keydown', 'popstate'];

/** A letter of the site's own text. */
interface StoredPlace {
  /** Of an element around it. */
  id: string;
  position: number;
  /** Where it stood on the screen, or the same point of its translation. */
  top: number;
  isTranslation: boolean;
}

/** What stands at the stored place: to count the letters up to it takes long in a long chapter. */
let letterAtPlace: Letter | undefined;

/**
 * Takes readers of a page that is loaded again to the line at which they were. The browser only
 * knows the height, and without its translations the page has another.
 */
export function returnToReadingPlace(): void {
  const place = recall(MEMORY);
  if (isPlace(place)) stayAt(place);
  else followReader();
}

/** Notes where the reader is, and takes her back there when she turns the phone. */
function followReader(): void {
  document.addEventListener('scrollend', storePlace);
  const page = document.documentElement;
  let width = page.clientWidth;
  addEventListener('resize', () => {
    // The browser's bars change the height with every scroll.
    if (page.clientWidth === width) return;
    width = page.clientWidth;
    const place = recall(MEMORY);
    if (isPlace(place)) scrollToPlace(place);
  });
}

/** Goes there again when the browser scrolls to the old height, and when the translation comes. */
function stayAt(place: StoredPlace): void {
  const stay = new AbortController();
  const { signal } = stay;
  const end = () => stay.abort();
  const endSoon = () => setTimeout(end, SETTLING_MS);
  const goBack = () => {
    // "Find in page" selects what it goes to. The event of that is no help: it can come after the
    // scroll, and comes by itself where the address names a part of the page.
    if (getSelection()?.type === 'Range') end();
    else scrollToPlace(place);
  };
  const sizes = new ResizeObserver(goBack);
  sizes.observe(document.documentElement);
  document.addEventListener('scroll', goBack, { signal });
  signal.addEventListener('abort', () => {
    sizes.disconnect();
    followReader();
  });
  for (const type of MOVES) addEventListener(type, end, { capture: true, passive: true, signal });
  if (document.readyState === 'complete') endSoon();
  else addEventListener('load', endSoon, { signal });
  goBack();
}

function scrollToPlace({ id, position, top, isTranslation }: StoredPlace): void {
  const frame = document.getElementById(id);
  const letter = frame ? findLetterAt(position, frame) : undefined;
  letterAtPlace = letter && getShownLetter(letter, isTranslation);
  const shift = getShift(top) ?? 0;
  if (Math.abs(shift) >= 1) scrollBy({ top: shift, behavior: 'instant' });
}

/** How far the place is from where it stood on the screen, if it is there. */
function getShift(top: number): number | undefined {
  const topNow = letterAtPlace && getLetterTop(letterAtPlace);
  return topNow === undefined ? undefined : topNow - top;
}

function storePlace(): void {
  const place = recall(MEMORY);
  // What changes above the reader scrolls the page too, and leaves her at her place.
  if (isPlace(place) && Math.abs(getShift(place.top) ?? Infinity) < 1) return;
  remember(MEMORY, visualViewport!.pageTop > 0 ? describePlace() : undefined);
}

function describePlace(): StoredPlace | undefined {
  const shown = findTopLetter();
  if (!shown) return undefined;
  const isTranslation = !!shown.node.parentElement?.closest(TRANSLATIONS);
  const letter = isTranslation ? findCounterpart(shown) : shown;
  const frame = letter && findNamedFrame(letter.node.parentElement);
  if (!frame) return undefined;
  letterAtPlace = getShownLetter(letter, isTranslation);
  const top = getLetterTop(letterAtPlace) ?? 0;
  return { id: frame.id, position: countLettersBefore(letter, frame), top, isTranslation };
}

function getShownLetter(letter: Letter, isTranslation: boolean): Letter {
  return (isTranslation ? findCounterpart(letter) : undefined) ?? letter;
}

function isPlace(value: unknown): value is StoredPlace {
  return typeof value === 'object' && value !== null && 'position' in value;
}
