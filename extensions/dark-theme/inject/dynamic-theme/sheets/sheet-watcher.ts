// A page can change the sheet of a style element without touching the element. The script in the
// page's world reports it; where that can't run, the rules are counted in every frame.
import { readRules } from './css-loader.ts';
import { pollEveryFrame } from '../timing/frame-polling.ts';
import { PageEvent } from '../marks.ts';
import type { StyleElement } from '../types.ts';

export interface SheetWatcher {
  start(): void;
  stop(): void;
}

/** Whether the page's world reports changes. */
let hasReports = false;
document.addEventListener(PageEvent.inlineScriptsAllowed, () => (hasReports = true), {
  once: true,
});

export function createSheetWatcher(element: StyleElement, onChange: () => void): SheetWatcher {
  let isReportDue = false;
  let isWatching = false;
  let stopPolling = (): void => {};

  /** A page mostly inserts many rules in a row. */
  function onReport(): void {
    hasReports = true;
    if (isReportDue) return;
    isReportDue = true;
    queueMicrotask(() => {
      isReportDue = false;
      if (isWatching) onChange();
    });
  }

  function poll(): () => void {
    let lastState = getState(element.sheet);
    const stop = pollEveryFrame(() => {
      if (hasReports && element.sheet) {
        stop();
        return;
      }
      const state = getState(element.sheet);
      if (state === lastState) return;
      lastState = state;
      onChange();
    });
    return stop;
  }

  return {
    start() {
      isWatching = true;
      element.addEventListener(PageEvent.updateSheet, onReport);
      stopPolling();
      // The rules of links are hardly ever changed.
      const canPoll = element instanceof HTMLStyleElement && !(hasReports && element.sheet);
      if (canPoll) stopPolling = poll();
    },
    stop() {
      isWatching = false;
      element.removeEventListener(PageEvent.updateSheet, onReport);
      stopPolling();
    },
  };
}

/** What can be compared in every frame. */
function getState(sheet: CSSStyleSheet | null): number | undefined {
  return sheet?.disabled ? -1 : sheet ? readRules(sheet)?.length : undefined;
}
