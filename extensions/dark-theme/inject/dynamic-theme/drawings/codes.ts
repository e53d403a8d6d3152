// Marks codes that cameras read, such as QR codes: they keep the page's own colours, on a white ground.
import { isInEditor } from '../../dom/editors.ts';
import { getAttribute } from '../../dom/element-methods.ts';
import { GROUND_ATTRIBUTE } from '../marks.ts';
import { canBeCode, isCodePattern, type PaintedShape } from './code-patterns.ts';
import { findOriginal, moveOutline, type Outline, readOutline } from './code-shapes.ts';
import { createPaintsReader } from './element-paints.ts';
import { CODE_MARK } from './paints.ts';

const newDrawings = new Set<SVGElement>();

/** Large drawings that are no codes. Some change in every frame. */
const otherDrawings = new WeakSet<SVGElement>();

/** A code that comes late would blink if it had to wait for the next look. */
export function awaitCode(drawing: SVGElement): void {
  if (otherDrawings.has(drawing)) return;
  if (newDrawings.size === 0) queueMicrotask(markNewCodes);
  newDrawings.add(drawing);
}

function markNewCodes(): void {
  newDrawings.forEach(markCode);
  newDrawings.clear();
}

/** Says whether the drawing is one. */
export function markCode(drawing: SVGElement): boolean {
  const isNowCode = isCode(drawing);
  const wasCode = drawing.getAttribute(GROUND_ATTRIBUTE) === CODE_MARK;
  if (isNowCode === wasCode) return isNowCode;
  // Rules for what is in the drawing don't reach what `use` shows, unless its original has the mark, too.
  for (const element of [drawing, ...drawing.querySelectorAll('[id]')]) {
    if (isNowCode) element.setAttribute(GROUND_ATTRIBUTE, CODE_MARK);
    else element.removeAttribute(GROUND_ATTRIBUTE);
  }
  return isNowCode;
}

const PART_SELECTOR = ':is(path, rect, circle, use):not(defs > *)';
const FEWEST_MODULES = 15;
const MOST_MODULES = 10_000;

function isCode(drawing: SVGElement): boolean {
  const parts = drawing.querySelectorAll<SVGGraphicsElement>(PART_SELECTOR);
  if (parts.length > MOST_MODULES || !hasManyModules(parts)) return false;
  const shapes = Array.from(parts, readShape);
  // To ask for colours takes the most time.
  const isFound =
    canBeCode(shapes.map(({ sides }) => sides)) &&
    !isInEditor(drawing) &&
    isCodePattern(findPainted(shapes));
  if (!isFound) otherDrawings.add(drawing);
  return isFound;
}

/** So many are mostly alike. The digits below a barcode can be shapes, too. */
const MANY_PARTS = 30;

/** Most drawings are icons, formulas and the like, so this has to be quick. */
function hasManyModules(parts: NodeListOf<Element>): boolean {
  if (parts.length >= MANY_PARTS) return countModules(parts[parts.length >> 1]!) > 0;
  const counts = Array.from(parts, countModules);
  return counts.reduce((sum, count) => sum + count, 0) >= FEWEST_MODULES;
}

const CURVE = /[csqt]/i;
const LONGEST_START = 10_000;

function countModules(part: Element): number {
  const data = getAttribute.call(findOriginal(part) ?? part, 'd')?.slice(0, LONGEST_START) ?? '';
  return CURVE.test(data) ? 0 : data.split(/m/i, FEWEST_MODULES + 1).length;
}

interface Shape extends Outline {
  readonly element: SVGGraphicsElement;
}

function readShape(element: SVGGraphicsElement): Shape {
  const outline = readOutline(element);
  // Some barcodes have a group for each digit.
  const transform = element.parentElement && getAttribute.call(element.parentElement, 'transform');
  const [, x, y] = /^translate\(([-\d.]+)[ ,]+([-\d.]+)/.exec(transform ?? '') ?? [];
  return { element, ...(x ? moveOutline(outline, Number(x), Number(y)) : outline) };
}

function findPainted(shapes: readonly Shape[]): PaintedShape[] {
  const readPaints = createPaintsReader();
  return shapes.flatMap(({ element, paint, sides }) => {
    const { [paint]: color, isSolid } = readPaints(findOriginal(element) ?? element);
    const isSeen = color !== null && (isSolid || paint === 'stroke');
    return isSeen ? [{ sides, isDark: color.tone !== 'light' }] : [];
  });
}
