export interface Line {
  readonly x1: number;
  readonly y1: number;
  readonly x2: number;
  readonly y2: number;
}

/** How many numbers each command takes. */
const numberCounts: Readonly<Record<string, number>> = {
  m: 2,
  l: 2,
  h: 1,
  v: 1,
  a: 7,
  z: 0,
};

const TOKEN = /[a-df-z]|[-+]?(?:\d*\.\d+|\d+\.?)(?:e[-+]?\d+)?/gi;

/**
 * Gives the lines of a path that consists of upright and level ones, and closes its parts. Others
 * have none, and are only read up to there: maps have long ones.
 */
export function readPathLines(data: string): Line[] {
  const lines: Line[] = [];
  let [x, y, startX, startY, startIndex] = [0, 0, 0, 0, 0];
  const drawTo = (x2: number, y2: number): void => {
    if (x !== x2 || y !== y2) lines.push({ x1: x, y1: y, x2, y2 });
    [x, y] = [x2, y2];
  };
  const closePart = (): void => {
    // A single line has nothing within it.
    if (lines.length > startIndex + 1) drawTo(startX, startY);
  };
  let command = '';
  let numbers: number[] = [];
  for (const [token] of data.matchAll(TOKEN)) {
    const number = Number(token);
    if (Number.isNaN(number)) {
      command = token;
      numbers = [];
    } else numbers.push(number);
    const name = command.toLowerCase();
    const count = numberCounts[name];
    if (count === undefined) return [];
    if (numbers.length < count) continue;
    const [originX, originY] = command === name ? [x, y] : [0, 0];
    const [last = 0, former = 0] = numbers.toReversed();
    const x2 = name === 'v' ? x : originX + (name === 'h' ? last : former);
    const y2 = name === 'h' ? y : originY + last;
    if (name === 'l' && x !== x2 && y !== y2) return [];
    if (name === 'a') getArcPoints(numbers, x, y, x2, y2).forEach((point) => drawTo(...point));
    if (name === 'z') closePart();
    else if (name !== 'm') drawTo(x2, y2);
    else {
      closePart();
      [x, y, startX, startY, startIndex] = [x2, y2, x2, y2, lines.length];
      // More numbers stand for lines.
      command = command === 'm' ? 'l' : 'L';
    }
    numbers = [];
  }
  closePart();
  return lines;
}

/** Gives three points between the ends of an arc. */
function getArcPoints(
  [radius = 0, , , isLarge, isClockwise]: readonly number[],
  x1: number,
  y1: number,
  x2: number,
  y2: number,
): [x: number, y: number][] {
  const length = Math.hypot(x2 - x1, y2 - y1);
  if (length === 0 || radius === 0) return [];
  const shortTurn = 2 * Math.asin(Math.min(1, length / 2 / radius));
  const turn = (isLarge ? 2 * Math.PI - shortTurn : shortTurn) * (isClockwise ? 1 : -1);
  return [0.25, 0.5, 0.75].map((share) => {
    const distance = 2 * radius * Math.sin((share * Math.abs(turn)) / 2);
    const direction = Math.atan2(y2 - y1, x2 - x1) - ((1 - share) * turn) / 2;
    return [x1 + distance * Math.cos(direction), y1 + distance * Math.sin(direction)];
  });
}
