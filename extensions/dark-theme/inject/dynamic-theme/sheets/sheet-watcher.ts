// A page can change its sheets without touching the document. The script in the page's world reports it
// to the element that a sheet belongs to, or to the roots that have adopted it; where that can't run, the
// sheets are compared in every frame.
import { isSameList } from '../../../shared/same-list.ts';
import { PageEvent } from '../marks.ts';
import { pollEveryFrame } from '../timing/frame-polling.ts';
import type { StyleElement } from '../types.ts';

export interface SheetListener {
  /** Gives what can be compared in every frame. */
  getState: () => readonly unknown[];
  /** Comes at once, for each report. */
  onReport?: () => void;
  /** Comes once for all that the page changes in one go: it mostly inserts many rules in a row. */
  onChange: () => void;
}

const reports = [
  PageEvent.updateSheet,
  PageEvent.adoptedStyleSheetsChange,
  PageEvent.adoptedStyleSheetChange,
  PageEvent.adoptedStyleDeclarationChange,
];

/** Whether the page's world reports changes. */
let hasReports = false;
document.addEventListener(PageEvent.inlineScriptsAllowed, () => (hasReports = true), {
  once: true,
});

/** Tells of changes in the sheets of a style element, or of those that a root has adopted. */
export function watchSheets(
  owner: StyleElement | Document | ShadowRoot,
  { getState, onReport, onChange }: SheetListener,
  signal: AbortSignal,
): void {
  let isChangeDue = false;

  function report(): void {
    onReport?.();
    if (isChangeDue) return;
    isChangeDue = true;
    queueMicrotask(() => {
      isChangeDue = false;
      if (!signal.aborted) onChange();
    });
  }

  for (const type of reports) owner.addEventListener(type, report, { signal });
  // The rules of links are hardly ever changed.
  if (hasReports || owner instanceof HTMLLinkElement) return;
  let lastState = getState();
  const stopPolling = pollEveryFrame(() => {
    if (hasReports) {
      stopPolling();
      return;
    }
    const state = getState();
    if (isSameList(state, lastState)) return;
    lastState = state;
    report();
  });
  signal.addEventListener('abort', stopPolling);
}
