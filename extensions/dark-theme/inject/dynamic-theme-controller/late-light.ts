// The browser shows a sheet of another site as soon as it has it, and the theme asks for its text only
// then: before, nobody knows whether the page may have it. If that sheet makes the page light, it is
// darkened as a whole until the text has been read.
import { getSRGBLightness, parseColorWithCache } from '../../shared/colors/parse.ts';
import { hasPainted } from '../dom/first-paint.ts';
import { isStyleLoading } from '../dom/style-loading.ts';
import { getVisibleElements } from '../dom/visible-elements.ts';
import { pollEveryFrame } from '../dynamic-theme/timing/frame-polling.ts';
import type { ActiveTheme } from './active-theme.ts';
import { darkenGrounds, isCovered } from './static-overrides.ts';

/** In pixels. Bars of a page are higher, and what is lower hardly shows. */
const LOWEST_GROUND = 48;

let stopLooking: (() => void) | null = null;
/** Whether a sheet has come since the last look. A close look takes its time. */
let isCloseLookDue = false;

/** Darkens the page in the first frame that would show a light ground. */
export function watchForLateLight(active: ActiveTheme): void {
  // A page that is loading stays covered until all has been read.
  if (active.theme.mode !== 1 || isCovered()) return;
  isCloseLookDue = true;
  stopLooking ??= pollEveryFrame(() => {
    // To ask what lies where would make the browser show a page that still waits for its styles.
    if ((isStyleLoading() && !hasPainted()) || !isLightOnScreen()) return;
    stopWatchingForLateLight();
    darkenGrounds(active);
  });
}

export function stopWatchingForLateLight(): void {
  stopLooking?.();
  stopLooking = null;
}

function isLightOnScreen(): boolean {
  const rows = isCloseLookDue ? Math.ceil(innerHeight / LOWEST_GROUND) : undefined;
  isCloseLookDue = false;
  const grounds = new Set<Element>();
  for (const element of getVisibleElements(rows, findInnermost)) {
    // Neighbours mostly stand on the same ground.
    for (let ground: Element | null = element; ground && !grounds.has(ground);) {
      grounds.add(ground);
      const color = parseColorWithCache(getComputedStyle(ground).backgroundColor);
      if (color && color.a > 0.5) {
        if (getSRGBLightness(color.r, color.g, color.b) > 0.5) return true;
        break;
      }
      ground = getGroundOf(ground);
    }
  }
  return false;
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

/** What an element stands on, be it in the shadow tree of its parent. */
function getGroundOf(element: Element): Element | null {
  const { assignedSlot, parentElement } = element;
  if (assignedSlot || parentElement) return assignedSlot ?? parentElement;
  return (element.getRootNode() as Partial<ShadowRoot>).host ?? null;
}
