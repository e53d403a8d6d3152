// The browser shows a sheet of another site as soon as it has it, and the theme asks for its text only
// then: before, nobody knows whether the page may have it. If that sheet makes the page light, it is
// darkened as a whole until the text has been read.
import { getSRGBLightness, parseColorWithCache } from '../../shared/colors/parse.ts';
import { hasPainted } from '../dom/first-paint.ts';
import { isStyleLoading } from '../dom/style-loading.ts';
import { getVisibleElements } from '../dom/visible-elements.ts';
import { StyleClass } from '../dynamic-theme/marks.ts';
import { pollEveryFrame } from '../dynamic-theme/timing/frame-polling.ts';
import { getDarkGroundStyle } from '../dynamic-theme/values/generated-styles.ts';
import type { ActiveTheme } from './active-theme.ts';
import { updateStaticStyle } from './static-styles.ts';

let stopLooking: (() => void) | null = null;

/** Darkens the page in the first frame that would show a light ground. */
export function watchForLateLight({ theme }: ActiveTheme): void {
  if (stopLooking || theme.mode !== 1) return;
  stopLooking = pollEveryFrame(() => {
    // To ask what lies where would make the browser show a page that still waits for its styles.
    if ((isStyleLoading() && !hasPainted()) || !isLightOnScreen()) return;
    stopLooking?.();
    updateStaticStyle(StyleClass.fallback, getDarkGroundStyle(theme));
  });
}

export function stopWatchingForLateLight(): void {
  stopLooking?.();
  stopLooking = null;
}

function isLightOnScreen(): boolean {
  const grounds = new Set<Element>();
  for (const element of getVisibleElements()) {
    // Neighbours mostly stand on the same ground.
    for (let ground: Element | null = element; ground && !grounds.has(ground);) {
      grounds.add(ground);
      const color = parseColorWithCache(getComputedStyle(ground).backgroundColor);
      if (color && color.a > 0.5) {
        if (getSRGBLightness(color.r, color.g, color.b) > 0.5) return true;
        break;
      }
      ground = ground.parentElement;
    }
  }
  return false;
}
