// Says for each shape of a drawing which of its paints turn dark.
import { awaitStep } from '../timing/work-steps.ts';
import { findGrounds } from './grounds.ts';
import { readPageTexts } from './page-texts.ts';
import {
  type DrawnShape,
  getBox,
  measureShapes,
  readPaintedElements,
  SHAPE_SELECTOR,
} from './painted-shapes.ts';
import { LARGEST_SIGN } from './shape.ts';
import { getSurface } from './surfaces.ts';

export interface FoundMarks {
  shapes: readonly DrawnShape[];
  /** Such as "fill stroke", by element. */
  marks: ReadonlyMap<Element, string>;
}

/** An icon with more is a small picture, such as a flag or a face. */
const MAX_ICON_PARTS = 12;
const MAX_ICON_COLORS = 3;

export async function findMarks(
  drawing: SVGSVGElement,
  keepsColors: (element: Element) => boolean,
): Promise<FoundMarks> {
  const { width, height } = drawing.getBoundingClientRect();
  const isIcon = width * height <= LARGEST_SIGN ** 2;
  const marks = new Map<Element, string>();
  const partCount = isIcon ? drawing.querySelectorAll(SHAPE_SELECTOR).length : 0;
  if (isIcon && (partCount < 2 || partCount > MAX_ICON_PARTS)) return { shapes: [], marks };
  const elements = await readPaintedElements(drawing);
  const paints = elements
    .flatMap(({ fill, stroke }) => [fill, stroke])
    .filter((paint) => paint !== null);
  const tones = new Set(paints.map(({ tone }) => tone));
  const colors = new Set(paints.map(({ color }) => color));
  if (isIcon && (tones.size < 2 || colors.size > MAX_ICON_COLORS)) {
    for (const { element } of elements) marks.set(element, '');
    return { shapes: [], marks };
  }
  // Small flags keep their white.
  const isColorful = isIcon && !tones.has('dark') && !tones.has('plain');
  // The page can move what is measured later.
  const shapes = measureShapes(elements);
  const { fills, strokes } = findGrounds({
    shapes,
    box: getBox(drawing),
    surface: isColorful ? 'vivid' : getSurface(drawing, shapes),
    pageTexts: readPageTexts(drawing, shapes),
  });
  for (const shape of shapes) {
    await awaitStep();
    const darkPaints = [
      ...(fills.has(shape) ? ['fill'] : []),
      ...(strokes.has(shape) ? ['stroke'] : []),
    ];
    const isMarked = darkPaints.length > 0 && !keepsColors(shape.element);
    marks.set(shape.element, isMarked ? darkPaints.join(' ') : '');
  }
  return { shapes, marks };
}
