import type { Box, Drawing, Shape } from './shape.ts';

const MANY_COLORS = 6;

/** Drawn people and landscapes have many colours, and are known by them. */
export function isPicture({ shapes }: Drawing<Shape>): boolean {
  if (shapes.some(({ isContent }) => isContent)) return false;
  return new Set(shapes.flatMap(({ fill, kind }) => (fill ? [kind] : []))).size >= MANY_COLORS;
}

/** A lone shape can be a larger sign, such as the square one of a network. */
const WIDEST_SIGN = 128;
/** Of the drawing. Lines of a menu button, and bars of a chart, have less. */
const SMALLEST_SHARE = 0.2;
/** Drawings can be a little larger than what is in them. */
const EDGE = 3;

/** A wave between two sections of a page, or a stripe of a flag: it lies along a whole edge of the drawing. */
export function isScenery(shape: Shape, { box, shapes }: Drawing<Shape>): boolean {
  if (!shape.fill || shape.isContent) return false;
  const [width, height] = getSize(box);
  if (shapes.length === 1 && width <= WIDEST_SIGN) return false;
  if (getArea(shape.box) < SMALLEST_SHARE * getArea(box)) return false;
  const steps = [0.1, 0.3, 0.5, 0.7, 0.9];
  const isAlongRow = (y: number): boolean =>
    coversMost(steps.map((step) => shape.covers(box.left + step * width, y)));
  const isAlongColumn = (x: number): boolean =>
    coversMost(steps.map((step) => shape.covers(x, box.top + step * height)));
  const { left, top, right, bottom } = shape.box;
  return (
    (top <= box.top + EDGE && isAlongRow(box.top + EDGE)) ||
    (bottom >= box.bottom - EDGE && isAlongRow(box.bottom - EDGE)) ||
    (left <= box.left + EDGE && isAlongColumn(box.left + EDGE)) ||
    (right >= box.right - EDGE && isAlongColumn(box.right - EDGE))
  );
}

/** A wave can become thin at one place. */
function coversMost(points: readonly boolean[]): boolean {
  return points.filter((isCovered) => !isCovered).length <= 1;
}

function getArea(box: Box): number {
  const [width, height] = getSize(box);
  return width * height;
}

function getSize({ left, top, right, bottom }: Box): [width: number, height: number] {
  return [right - left, bottom - top];
}
