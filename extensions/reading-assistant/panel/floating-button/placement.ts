import type { Place, Position } from '../../core/button-settings.ts';
import { clamp, type VisibleArea } from '../visible-area.ts';

type Size = Pick<VisibleArea, 'width' | 'height'>;

/** "snapped" is half behind an edge and faint, "is-active" whole and at full strength. */
export type FabState = 'snapped' | 'is-active' | 'dragging' | '';

export interface Rest {
  state: FabState;
  position: Position;
}

/**
 * Height and width, as in the style sheet. Measuring them would have the page laid out early, and a
 * hidden button has none.
 */
const SIZE = 42;
/** An edge is near at less than this distance. */
const SNAP_THRESHOLD = 40;
/** Free on both sides of a button that was pushed out of a corner. */
export const SAFE_MARGIN = 16;
/** Free between an edge and the button that has come out from behind it. */
const RETRACT_MARGIN = 10;

/** Half behind the right edge, in reach of the thumb. */
export function getFirstPosition({ width, height }: Size): Position {
  return { x: width - SIZE / 2, y: height * 0.75 - SIZE / 2 };
}

/** A button that was left at the right or the bottom edge is there on every screen. */
export function followEdges({ x, y, width, height }: Place, screen: Size): Position {
  return {
    x: followEdge(x, width ?? screen.width, screen.width),
    y: followEdge(y, height ?? screen.height, screen.height),
  };
}

function followEdge(start: number, oldLength: number, length: number): number {
  const isNear = oldLength - SIZE - start < SNAP_THRESHOLD;
  return isNear ? start + length - oldLength : start;
}

/** Where the button goes when it is left alone. */
export function findRest(position: Position, { width, height }: Size): Rest {
  const { x, y } = position;
  const toSide = Math.min(x, width - SIZE - x);
  const toTopOrBottom = Math.min(y, height - SIZE - y);
  const isNearLeft = x < SNAP_THRESHOLD;
  const isNearTop = y < SNAP_THRESHOLD;

  if (Math.min(toSide, toTopOrBottom) >= SNAP_THRESHOLD) return { state: '', position };
  if (Math.max(toSide, toTopOrBottom) < SNAP_THRESHOLD) {
    const outOfCorner = {
      x: isNearLeft ? SAFE_MARGIN : width - SIZE - SAFE_MARGIN,
      y: isNearTop ? SAFE_MARGIN : height - SIZE - SAFE_MARGIN,
    };
    return { state: 'is-active', position: outOfCorner };
  }
  const behindEdge =
    toSide < toTopOrBottom
      ? { x: isNearLeft ? -SIZE / 2 : width - SIZE / 2, y }
      : { x, y: isNearTop ? -SIZE / 2 : height - SIZE / 2 };
  return { state: 'snapped', position: behindEdge };
}

/** Where the button goes to be used. */
export function comeOut({ x, y }: Position, { width, height }: Size): Position {
  return { x: comeOutAlong(x, width), y: comeOutAlong(y, height) };
}

function comeOutAlong(start: number, length: number): number {
  if (start < 0) return RETRACT_MARGIN;
  return start > length - SIZE ? length - SIZE - RETRACT_MARGIN : start;
}

export function keepInside({ x, y }: Position, { width, height }: Size): Position {
  return { x: clamp(x, 0, width - SIZE), y: clamp(y, 0, height - SIZE) };
}
