// Small shapes are signs, like text; others are grounds. So a fill waits until the page has its sizes.
import { callSafely } from '../../dom/call-safely.ts';
import { addReadyStateCompleteListener } from '../../dom/document-readiness.ts';
import { isSmallShape } from './inline-svg.ts';

/** The CSS property by whose rules a fill is themed. */
export type ShapeRole = 'color' | 'background-color';

const roles = new WeakMap<Element, ShapeRole>();
const unmeasuredShapes = new Set<SVGElement>();

/** As last measured. */
export function getShapeRole(shape: Element): ShapeRole | undefined {
  return roles.get(shape);
}

/** Measures a shape soon, with all others, and reports those whose role is new. */
export function measureShape(
  shape: SVGElement,
  report: (shapes: readonly SVGElement[]) => void,
): void {
  if (unmeasuredShapes.size === 0) void measureWhenLoaded(report);
  unmeasuredShapes.add(shape);
}

export function stopMeasuringShapes(): void {
  unmeasuredShapes.clear();
}

async function measureWhenLoaded(report: (shapes: readonly SVGElement[]) => void): Promise<void> {
  await new Promise<void>(addReadyStateCompleteListener);
  // All are measured before the first of them is written to.
  const hiddenShapes = [...unmeasuredShapes].filter((shape) => !shape.checkVisibility());
  const shapes = [...unmeasuredShapes].filter(updateRole);
  callSafely(() => report(shapes));
  // What came back to be measured just was.
  unmeasuredShapes.clear();
  hiddenShapes.forEach((shape) => awaitBox(shape, report));
}

/** Says whether the role is new. */
function updateRole(shape: SVGElement): boolean {
  const role = isSmallShape(shape) ? 'color' : 'background-color';
  if (roles.get(shape) === role) return false;
  roles.set(shape, role);
  return true;
}

/** By what has to be shown first. */
const shapesWithoutBox = new WeakMap<SVGElement, Set<SVGElement>>();

/** In a closed tab or dialog a shape has no size, and is measured again when it opens. */
function awaitBox(shape: SVGElement, report: (shapes: readonly SVGElement[]) => void): void {
  const root = shape.ownerSVGElement;
  const hiddenElement = root?.checkVisibility() === false ? root : shape;
  const knownShapes = shapesWithoutBox.get(hiddenElement);
  if (knownShapes) {
    knownShapes.add(shape);
    return;
  }
  const shapes = new Set([shape]);
  shapesWithoutBox.set(hiddenElement, shapes);
  // One observer for all would keep elements in memory that have left the page.
  const observer = new ResizeObserver(() => {
    if (!hiddenElement.checkVisibility()) return;
    observer.disconnect();
    shapesWithoutBox.delete(hiddenElement);
    shapes.forEach((hiddenShape) => measureShape(hiddenShape, report));
  });
  observer.observe(hiddenElement);
}
