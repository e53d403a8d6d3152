// Charts, and many buttons, have other colours while they are pointed at. These must change no marks. What a click
// changes must, also a while later, though the pointer is still there.
import { getParents } from './ground-marks.ts';

let clickedDrawing: Element | null = null;

export function noteClick(event: Event): void {
  // Outside of a shadow tree its host is the target.
  const [target] = event.composedPath();
  const drawing = target instanceof Element ? target.closest('svg:not(svg svg)') : null;
  // A label passes the click on to its box, though the pointer is still at the drawing.
  if (!drawing) return;
  clickedDrawing = drawing;
  drawing.addEventListener('mouseleave', forgetClick, { once: true });
}

function forgetClick(): void {
  clickedDrawing = null;
}

export function isClicked(drawing: SVGElement): boolean {
  return drawing === clickedDrawing;
}

/** Reports once the pointer leaves the drawing or what is around it. Only then it looks as it mostly does. */
export function awaitLeaving(drawing: SVGElement, report: () => void): void {
  for (const element of [drawing, ...getParents(drawing)]) {
    if (element.matches(':hover')) element.addEventListener('mouseleave', report, { once: true });
  }
}
