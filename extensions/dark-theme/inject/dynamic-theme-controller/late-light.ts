// The browser shows a sheet of another site as soon as it has it, and the theme asks for its text only
// then: before, nobody knows whether the page may have it. If that sheet makes the page light, it is
// darkened as a whole until the text has been read, or for good where it can't be had.
import { parseColorWithCache } from '../../shared/colors/parse.ts';
import { hasPainted } from '../dom/first-paint.ts';
import { getShownParent } from '../dom/shown-parent.ts';
import { isStyleLoading } from '../dom/style-loading.ts';
import { withoutTransitions } from '../dom/transitions.ts';
import { getVisibleElements } from '../dom/visible-elements.ts';
import { pollEveryFrame } from '../dynamic-theme/timing/frame-polling.ts';
import type { ActiveTheme } from './active-theme.ts';
import { getPlainGrounds } from './plain-grounds.ts';
import { cleanFallbackStyle, darkenGrounds, isCovered } from './static-overrides.ts';

/** In pixels. Bars of a page are higher, and what is lower hardly shows. */
const LOWEST_GROUND = 48;

/** Themed grounds have a darker channel, be they as light as a yellow button. */
const DARKEST_LIGHT_CHANNEL = 160;
/** Themed text has a brighter one, whatever its colour. */
const BRIGHTEST_DARK_CHANNEL = 75;

/** A page that never rests must not be slowed down, and each look at a long one takes its time. */
const LOOK_PAUSE_MS = 500;
const PAUSES_PER_LOOK = 5;

let stopLooking: (() => void) | null = null;

/** Darkens the page in the first frame that would show a light ground. */
export function watchForLateLight(active: ActiveTheme): void {
  // A page that is loading stays covered until all has been read.
  if (active.theme.mode !== 1 || isCovered()) return;
  stopWatchingForLateLight();
  // It takes its time, so each new sheet gets one.
  let isCloseLookDue = true;
  stopLooking = pollEveryFrame(() => {
    if (isWaitingForStyles()) return;
    const elements = getElementsInView({ closely: isCloseLookDue });
    isCloseLookDue = false;
    if (!standOnLight(elements)) return;
    stopWatchingForLateLight();
    darkenGrounds(active);
  });
}

/** To ask what lies where would make the browser show the page before it has them. */
function isWaitingForStyles(): boolean {
  return isStyleLoading() && !hasPainted();
}

/**
 * Uncovers a page with a sheet that nobody could read. As soon as that shows a light ground or dark text,
 * the whole page gets plain colours, and so does what comes later.
 */
export function uncoverUnreadPage(active: ActiveTheme): void {
  const allElements = document.getElementsByTagName('*');
  /** How many there were when the page got plain colours. */
  let plainCount = 0;

  function look(): void {
    if (isWaitingForStyles() || allElements.length === plainCount) return;
    if (isCovered()) withoutTransitions(cleanFallbackStyle);
    if (plainCount === 0 && !isUnthemed(getElementsInView({ closely: true }))) return;
    plainCount = allElements.length;
    darkenGrounds(active, getPlainGrounds(active.theme));
  }

  function lookAgain(): void {
    const start = performance.now();
    look();
    const duration = performance.now() - start;
    timerId = setTimeout(lookAgain, LOOK_PAUSE_MS + PAUSES_PER_LOOK * duration);
  }

  // What could be read is themed by then.
  let timerId = setTimeout(lookAgain);
  stopLooking = () => clearTimeout(timerId);
}

export function stopWatchingForLateLight(): void {
  stopLooking?.();
  stopLooking = null;
}

function getElementsInView({ closely }: { closely: boolean }): Set<Element> {
  const rows = closely ? Math.ceil(innerHeight / LOWEST_GROUND) : undefined;
  return getVisibleElements(rows, findInnermost);
}

function standOnLight(elements: Iterable<Element>): boolean {
  const grounds = new Set<Element>();
  for (const element of elements) {
    // Neighbours mostly stand on the same ground.
    for (let ground: Element | null = element; ground && !grounds.has(ground);) {
      grounds.add(ground);
      const color = parseColorWithCache(getComputedStyle(ground).backgroundColor);
      if (color && color.a > 0.5) {
        if (Math.min(color.r, color.g, color.b) > DARKEST_LIGHT_CHANNEL) return true;
        break;
      }
      ground = getShownParent(ground);
    }
  }
  return false;
}

function isUnthemed(elements: Set<Element>): boolean {
  return standOnLight(elements) || Array.from(elements).some(hasDarkText);
}

function hasDarkText(element: Element): boolean {
  const color = parseColorWithCache(getComputedStyle(element).color);
  if (!color || color.a < 0.5) return false;
  if (Math.max(color.r, color.g, color.b) > BRIGHTEST_DARK_CHANNEL) return false;
  return Array.from(element.childNodes).some((node) => node instanceof Text && node.data.trim());
}

/** Looks into shadow trees too. */
function findInnermost(
  x: number,
  y: number,
  root: DocumentOrShadowRoot = document,
): Element | null {
  const element = root.elementFromPoint(x, y);
  const inner = element?.shadowRoot && findInnermost(x, y, element.shadowRoot);
  return inner || element;
}
