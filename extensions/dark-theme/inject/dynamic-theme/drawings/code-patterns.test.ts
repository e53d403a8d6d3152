import { encode } from 'uqr';
import { expect, test } from 'vitest';
import { isCodePattern, type PaintedShape } from './code-patterns.ts';

function drawBox(x: number, y: number, width: number, height: number): PaintedShape {
  const sides = [x, x + width].map((side) => ({ x1: side, y1: y, x2: side, y2: y + height }));
  return { sides, isDark: true };
}

/** Takes rows with "#" for what is dark. */
function draw(rows: readonly string[]): PaintedShape[] {
  return rows.flatMap((row, y) =>
    Array.from(row.matchAll(/#+/g), ({ index, 0: bar }) => drawBox(index, y, bar.length, 1)),
  );
}

/** Takes the widths of bars and gaps in turn. */
function drawBars(widths: readonly number[]): PaintedShape[] {
  let x = 0;
  return widths.flatMap((width, i) => {
    x += width;
    return i % 2 === 0 ? drawBox(x - width, 0, width, 50) : [];
  });
}

function fill(size: number, isDark: (x: number, y: number) => boolean): string[] {
  const places = Array.from({ length: size }, (_, i) => i);
  return places.map((y) => places.map((x) => (isDark(x, y) ? '#' : '.')).join(''));
}

const digits = '11132111123111414113121122211111141114111411311214112221111';

test.each([
  {
    name: 'a QR code',
    shapes: draw(
      encode('https://example.org/', { border: 0 }).data.map((row) =>
        row.map((isDark) => (isDark ? '#' : '.')).join(''),
      ),
    ),
  },
  {
    name: 'a Data Matrix',
    shapes: draw([
      '#.#.#.#.#.',
      '#.#..#####',
      '#...#..#..',
      '#.#####.##',
      '#..##.#...',
      '#.###...##',
      '#.#.###.#.',
      '##.#.....#',
      '#.#....#..',
      '##########',
    ]),
  },
  {
    name: 'an Aztec code',
    shapes: draw([
      '..#...#...#...##.#.',
      '....#....###...#...',
      '.###............#.#',
      '.##################',
      '...#...........#..#',
      '#..#.#########.#.#.',
      '...#.#.......#.#.#.',
      '.#.#.#.#####.#.#.#.',
      '#..#.#.#...#.#.#.##',
      '.#.#.#.#.#.#.#.#.#.',
      '#..#.#.#...#.#.#...',
      '#..#.#.#####.#.#.#.',
      '.#.#.#.......#.#.#.',
      '##.#.#########.#.##',
      '#..#...........#.##',
      '...##############..',
      '##...............##',
      '##.....#######..#.#',
      '#..##..#..#.#.#.#..',
    ]),
  },
  { name: 'a barcode', shapes: drawBars(Array.from(digits, Number)) },
  {
    name: 'a PDF417 code',
    shapes: draw([
      '########.#.#.#...####.#.#.####....####.#.#..####...####..####..#.#..####.#.#.####....#######.#...#.#..#',
      '########.#.#.#...####.#.#....#....#.#.######...###.#.######.#.##....######.#.#.###...#######.#...#.#..#',
      '########.#.#.#...###.#.#.######...######.#.##.#....##..#..##.######.#.#.#....####....#######.#...#.#..#',
      '########.#.#.#...#.#.####..####...#...###.###..#...#...##.####..###.#.#.####..####...#######.#...#.#..#',
    ]),
  },
])('$name is known', ({ shapes }) => expect(isCodePattern(shapes)).toBe(true));

const isOnRing = (x: number, y: number): boolean =>
  Math.max(Math.abs(x - 9), Math.abs(y - 9)) % 2 === 0;

test.each([
  { name: 'a chess board', shapes: draw(fill(20, (x, y) => (x + y) % 2 === 0)) },
  { name: 'a crossword', shapes: draw(fill(21, (x, y) => (x * y) % 4 === 1)) },
  { name: 'a grid', shapes: draw(fill(25, (x, y) => x % 4 === 0 || y % 4 === 0)) },
  { name: 'an ornament of rings', shapes: draw(fill(19, isOnRing)) },
  { name: 'a comb', shapes: draw(fill(20, (x, y) => x % 2 === 0 || y === 19)) },
  {
    name: 'a name in large squares',
    shapes: draw([
      '###.#.#.#.###.#...###',
      '#.#.#..#..#...#...#..',
      '###.#.#.#.##..#...###',
      '#...#.#.#.#...#.....#',
      '#...#.#.#.###.###.###',
    ]),
  },
  { name: 'the icon of a barcode', shapes: drawBars(Array.from(digits.slice(0, 31), Number)) },
  { name: 'days on which a site could be reached', shapes: drawBars(Array(60).fill(2)) },
  {
    name: 'hours at work',
    shapes: drawBars(Array.from({ length: 41 }, (_, i) => 3 + ((i * i * 37) % 101) / 8)),
  },
  {
    name: 'a plan of the week in whole hours',
    shapes: draw(
      Array.from({ length: 7 }, (_, day) =>
        Array.from({ length: 20 }, (_item, i) =>
          '#'.repeat(1 + ((i * i + day) % 3)).padEnd(4 + ((i + day) % 3), '.'),
        ).join('.'),
      ),
    ),
  },
])('$name is no code', ({ shapes }) => expect(isCodePattern(shapes)).toBe(false));
