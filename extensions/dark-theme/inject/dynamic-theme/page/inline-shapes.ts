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
  const shapes = [...unmeasuredShapes].filter(updateRole);
  callSafely(() => report(shapes));
  // What came back to be measured just was.
  unmeasuredShapes.clear();
}

/** Says whether the role is new. */
function updateRole(shape: SVGElement): boolean {
  const role = isSmallShape(shape) ? 'color' : 'background-color';
  if (roles.get(shape) === role) return false;
  roles.set(shape, role);
  return true;
}
