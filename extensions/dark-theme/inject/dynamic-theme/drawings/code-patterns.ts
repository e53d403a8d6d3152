// Knows codes by what cameras look for first, which no other drawing has:
//
//   █▀▀▀▀▀█ ▀▄█▄ █▀▀▀▀▀█     a QR code has three such corners,
//   █ ███ █ ▄ ▀▀ █ ███ █     a Data Matrix two lines along its edges, and two dashed ones,
//   █ ▀▀▀ █ █▀▄  █ ▀▀▀ █     an Aztec code rings around its middle,
//   ▀▀▀▀▀▀▀ ▀ ▀▄ ▀▀▀▀▀▀▀     and a barcode bars and gaps of several widths.
import type { Sides } from './code-shapes.ts';

interface Area {
  readonly left: number;
  readonly top: number;
  readonly width: number;
  readonly height: number;
}

/** A part of a level line that lies within a shape. */
interface Span {
  readonly start: number;
  readonly end: number;
  readonly isDark: boolean;
}

/** Most drawings have other outlines, whatever their colours are. */
export function canBeCode(shapes: readonly Sides[]): boolean {
  const parts = leaveOutPlates(shapes.map((sides) => ({ sides, isDark: true })));
  const area = measure(parts);
  return isSquare(area) || readBars(parts, area).every((row) => row.length >= FEWEST_BARS);
}

export interface PaintedShape {
  readonly sides: Sides;
  readonly isDark: boolean;
}

/** Takes shapes in the order in which they are painted. */
export function isCodePattern(shapes: readonly PaintedShape[]): boolean {
  const parts = leaveOutPlates(shapes);
  const area = measure(parts.filter(({ isDark }) => isDark));
  return isBarcode(readBars(parts, area)) || (isSquare(area) && isMatrixCode(parts, area));
}

function isSquare({ width, height }: Area): boolean {
  return width > 0 && Math.abs(width - height) < 0.03 * width;
}

/** What a code lies on is a box, and far larger than what it consists of. */
function leaveOutPlates(shapes: readonly PaintedShape[]): PaintedShape[] {
  const all = measure(shapes);
  return shapes.filter((shape) => {
    if (shape.sides.length !== 2) return true;
    const { width, height } = measure([shape]);
    return width < all.width / 3 || height < all.height / 3;
  });
}

/** How many modules a side can have: so the squares are called that a code consists of. */
const SMALLEST_SIZE = 10;
const LARGEST_SIZE = 177;

/** Says of a module whether it is dark. */
type ReadModule = (x: number, y: number) => boolean;

function isMatrixCode(parts: readonly PaintedShape[], { left, top, width }: Area): boolean {
  for (let size = SMALLEST_SIZE; size <= LARGEST_SIZE; size++) {
    const rows: Span[][] = [];
    const read: ReadModule = (x, y) => {
      const row = (rows[y] ??= readRow(parts, top + ((y + 0.5) * width) / size));
      const middle = left + ((x + 0.5) * width) / size;
      return row.findLast(({ start, end }) => start < middle && middle < end)?.isDark ?? false;
    };
    if (isQRCode(read, size) || isDataMatrix(read, size) || isAztecCode(read, size)) return true;
  }
  return false;
}

/** A row through the middle of a corner. */
const CORNER = [true, false, true, true, true, false, true];

function isQRCode(read: ReadModule, size: number): boolean {
  if (size % 4 !== 1 || size < 21) return false;
  // Many are round, so only their middle counts.
  const hasCorner = (left: number, top: number): boolean =>
    CORNER.every((isDark, i) => read(left + i, top + 3) === isDark) &&
    CORNER.every((isDark, i) => read(left + 3, top + i) === isDark);
  const end = size - CORNER.length;
  return hasCorner(0, 0) && hasCorner(end, 0) && hasCorner(0, end);
}

function isDataMatrix(read: ReadModule, size: number): boolean {
  if (size % 2 !== 0) return false;
  const end = size - 1;
  return Array.from({ length: size }).every((_, i) => {
    const isEven = i % 2 === 0;
    return read(i, 0) === isEven && read(0, i) && read(i, end) && read(end, i) !== isEven;
  });
}

const RINGS = [-4, -3, -2, -1, 0, 1, 2, 3, 4];

function isAztecCode(read: ReadModule, size: number): boolean {
  if (size % 2 !== 1 || size < 15) return false;
  const middle = (size - 1) / 2;
  const hasRings = RINGS.every((y) =>
    RINGS.every((x) => {
      const ring = Math.max(Math.abs(x), Math.abs(y));
      return read(middle + x, middle + y) === (ring % 2 === 0);
    }),
  );
  // There is nothing but rings in some ornaments.
  return hasRings && Array.from({ length: size }).some((_, x) => !read(x, 0));
}

/** UPC-E codes have no more, and icons of barcodes up to 16. */
const FEWEST_BARS = 17;
/** Next to the narrowest. */
const WIDEST_BAR = 9;
/** The rows of a PDF417 code are only alike where they begin. */
const COMMON_BARS = 4;

function isBarcode([row = [], ...others]: readonly Span[][]): boolean {
  if (row.length < FEWEST_BARS) return false;
  const bars = row.map(({ start, end }) => end - start);
  const gaps = row.slice(1).map(({ start }, i) => start - row[i]!.end);
  const narrowest = Math.min(...bars);
  const isAlike = (other: readonly Span[]): boolean =>
    other.length === row.length &&
    other.slice(0, COMMON_BARS).every(({ start }, i) => start === row[i]!.start);
  return (
    [bars, gaps].every((lengths) => hasWidthsOfCode(lengths.map((length) => length / narrowest))) &&
    others.every(isAlike)
  );
}

/** There are a few, one a multiple of the other, but for codes whose wide bars are two and a half times as wide. */
function hasWidthsOfCode(widths: readonly number[]): boolean {
  const known = widths.map((width) => Math.round(2 * width) / 2);
  const isExact = known.every((width, i) => Math.abs(width - widths[i]!) < 0.15);
  return isExact && new Set(known).size > 1 && Math.max(...known) <= WIDEST_BAR;
}

/** Some barcodes have longer bars between the digits below. */
const HEIGHTS = [0.1, 0.4, 0.7];

function readBars(shapes: readonly PaintedShape[], { top, height }: Area): Span[][] {
  return HEIGHTS.map((y) =>
    readRow(shapes, top + y * height)
      .filter(({ isDark }) => isDark)
      .toSorted((a, b) => a.start - b.start),
  );
}

function measure(shapes: readonly PaintedShape[]): Area {
  let [left, top, right, bottom] = [Infinity, Infinity, -Infinity, -Infinity];
  for (const { sides } of shapes) {
    for (const { x1, y1, x2, y2 } of sides) {
      left = Math.min(left, x1, x2);
      right = Math.max(right, x1, x2);
      top = Math.min(top, y1, y2);
      bottom = Math.max(bottom, y1, y2);
    }
  }
  return { left, top, width: right - left, height: bottom - top };
}

function readRow(shapes: readonly PaintedShape[], y: number): Span[] {
  const spans: Span[] = [];
  for (const { sides, isDark } of shapes) {
    const places: number[] = [];
    for (const { x1, y1, x2, y2 } of sides) {
      if (y1 <= y !== y2 <= y) places.push(x1 + ((x2 - x1) * (y - y1)) / (y2 - y1));
    }
    places.sort((a, b) => a - b);
    for (let i = 1; i < places.length; i += 2) {
      const [start, end] = [places[i - 1]!, places[i]!];
      if (start < end) spans.push({ start, end, isDark });
    }
  }
  return spans;
}
