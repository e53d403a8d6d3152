// Reads where the shapes of a code lie from their attributes: the browser's layout would take its time.
import { getAttribute } from '../../dom/element-methods.ts';
import { findById } from './element-paints.ts';
import type { Paint } from './paints.ts';
import { type Line, readPathLines } from './path-lines.ts';

/** The lines around a shape, without the level ones. */
export type Sides = readonly Line[];

export interface Outline {
  /** What gives it its colour. */
  readonly paint: Paint;
  readonly sides: Sides;
}

/** Takes a path, rectangle or circle, or what `use` shows of them. A circle is as good as its box. */
export function readOutline(shape: Element): Outline {
  const read = (name: string): number => parseFloat(getAttribute.call(shape, name) ?? '') || 0;
  const original = findOriginal(shape);
  if (original) return moveOutline(readOutline(original), read('x'), read('y'));
  if (shape.localName === 'path') {
    return readPath(getAttribute.call(shape, 'd') ?? '', read('stroke-width') || 1);
  }
  const radius = read('r');
  const sides = radius
    ? getBoxSides(read('cx') - radius, read('cy') - radius, 2 * radius, 2 * radius)
    : getBoxSides(read('x'), read('y'), read('width'), read('height'));
  return { paint: 'fill', sides };
}

function readPath(data: string, lineWidth: number): Outline {
  const lines = readPathLines(data);
  // Such a path encloses nothing, so only its stroke can be seen.
  if (lines.every(({ y1, y2 }) => y1 === y2) || lines.every(({ x1, x2 }) => x1 === x2)) {
    return { paint: 'stroke', sides: lines.flatMap((line) => getStrokeSides(line, lineWidth)) };
  }
  return { paint: 'fill', sides: lines.filter(({ y1, y2 }) => y1 !== y2) };
}

/** Gives the shape that `use` shows. */
export function findOriginal(use: Element): SVGGraphicsElement | null {
  if (use.localName !== 'use') return null;
  const href = getAttribute.call(use, 'href') ?? getAttribute.call(use, 'xlink:href') ?? '';
  const original = findById(href.slice(1), use);
  return original instanceof SVGGeometryElement ? original : null;
}

export function moveOutline({ paint, sides }: Outline, x: number, y: number): Outline {
  const moved = sides.map(({ x1, y1, x2, y2 }) => ({
    x1: x1 + x,
    y1: y1 + y,
    x2: x2 + x,
    y2: y2 + y,
  }));
  return { paint, sides: moved };
}

function getBoxSides(left: number, top: number, width: number, height: number): Sides {
  return [left, left + width].map((x) => ({ x1: x, y1: top, x2: x, y2: top + height }));
}

function getStrokeSides({ x1, y1, x2, y2 }: Line, width: number): Sides {
  const [left, top] = [Math.min(x1, x2), Math.min(y1, y2)];
  return y1 === y2
    ? getBoxSides(left, top - width / 2, Math.abs(x2 - x1), width)
    : getBoxSides(left - width / 2, top, width, Math.abs(y2 - y1));
}
