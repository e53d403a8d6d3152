// Tells when a drawing gets another size, or its shapes do.
import type { DrawnShape } from './painted-shapes.ts';
import { getSize } from './shape.ts';

const hiddenDrawings = new WeakSet<SVGElement>();

/** In a closed tab or dialog a drawing has no size. */
export function awaitBox(drawing: SVGElement, report: () => void): void {
  if (hiddenDrawings.has(drawing)) return;
  hiddenDrawings.add(drawing);
  // One observer for all would keep elements in memory that have left the page.
  const observer = new ResizeObserver(([entry]) => {
    // One that only holds symbols never gets a size.
    if (!entry?.contentRect.width) return;
    observer.disconnect();
    hiddenDrawings.delete(drawing);
    // A dialog can still have to grow out of nothing. Its end is a change of the page.
    if (drawing.getBoundingClientRect().width > 0) report();
  });
  observer.observe(drawing);
}

/** Bars and slices grow for about a second. */
const GROWTH_MS = 1000;
const MAX_SAMPLES = 50;

/** Takes the shapes of each drawing, and reports those drawings that have grown. */
export function awaitGrowth(
  shapes: ReadonlyMap<SVGElement, readonly DrawnShape[]>,
  report: (drawing: SVGElement) => void,
): void {
  const samples = Array.from(shapes, ([drawing, list]) => {
    const step = Math.ceil(list.length / MAX_SAMPLES);
    return { drawing, list: list.filter((_, i) => i % step === 0) };
  });
  setTimeout(() => {
    for (const { drawing, list } of samples) {
      if (list.some(hasNewSize)) report(drawing);
    }
  }, GROWTH_MS);
}

function hasNewSize({ element, box }: DrawnShape): boolean {
  const size = getSize(element.getBoundingClientRect());
  return getSize(box).some((length, i) => Math.abs(length - size[i]!) > 1);
}
