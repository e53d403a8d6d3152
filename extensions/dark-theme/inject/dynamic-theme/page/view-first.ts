import { isStyleLoading } from '../../dom/style-loading.ts';
import { AsyncQueue } from '../timing/frame-budget-queue.ts';
import { variablesStore } from '../variables/custom-properties.ts';

/** So many elements are done within a frame, and quicker than their places are found out. */
const FEW_ELEMENTS = 500;
const ELEMENTS_PER_TASK = 50;

const laterWork = new AsyncQueue();

/** Works at once on what can be seen, and in the next frames on the rest of a page with many elements. */
export function workOnViewFirst(
  elements: readonly Element[],
  work: (elements: readonly Element[]) => void,
): void {
  // What loads is not drawn yet, and has no places.
  if (elements.length <= FEW_ELEMENTS || isStyleLoading()) {
    work(elements);
    return;
  }
  const { true: seen = [], false: unseen = [] } = Object.groupBy(elements, (element) =>
    String(isInView(element)),
  );
  work(seen);
  for (let i = 0; i < unseen.length; i += ELEMENTS_PER_TASK) {
    laterWork.addTask(() => {
      work(unseen.slice(i, i + ELEMENTS_PER_TASK));
      variablesStore.matchVariablesAndDependents();
    });
  }
}

/** Counts what has no box, too: it can be part of something else, like the colours of a gradient. */
function isInView(element: Element): boolean {
  const { top, bottom } = element.getBoundingClientRect();
  return bottom >= 0 && top <= innerHeight;
}

export function stopLaterWork(): void {
  laterWork.stop();
}
