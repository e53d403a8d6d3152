import { clamp } from '../numbers.ts';
import type { ThemeRecord } from '../settings.ts';

/**
 * Five rows of five that act on the column (red, green, blue, alpha, 1), with channels from 0 to 1:
 * the fifth entry of a row is what it adds.
 */
export type ColorMatrix = number[][];

const alphaRow = [0, 0, 0, 1, 0];
const constantRow = [0, 0, 0, 0, 1];

/** Amounts are fractions. */
export const Matrix = {
  identity: (): ColorMatrix => createMatrix([1, 0, 0, 0, 0], [0, 1, 0, 0, 0], [0, 0, 1, 0, 0]),

  /** An inversion and half a turn of the hue in one: lightness changes, the hue stays. */
  invertNHue: (): ColorMatrix =>
    createMatrix(
      [0.333, -0.667, -0.667, 0, 1],
      [-0.667, 0.333, -0.667, 0, 1],
      [-0.667, -0.667, 0.333, 0, 1],
    ),

  brightness: (v: number): ColorMatrix =>
    createMatrix([v, 0, 0, 0, 0], [0, v, 0, 0, 0], [0, 0, v, 0, 0]),

  contrast(v: number): ColorMatrix {
    const t = (1 - v) / 2;
    return createMatrix([v, 0, 0, 0, t], [0, v, 0, 0, t], [0, 0, v, 0, t]);
  },

  sepia(v: number): ColorMatrix {
    const u = 1 - v;
    return createMatrix(
      [0.393 + 0.607 * u, 0.769 - 0.769 * u, 0.189 - 0.189 * u, 0, 0],
      [0.349 - 0.349 * u, 0.686 + 0.314 * u, 0.168 - 0.168 * u, 0, 0],
      [0.272 - 0.272 * u, 0.534 - 0.534 * u, 0.131 + 0.869 * u, 0, 0],
    );
  },

  grayscale(v: number): ColorMatrix {
    const u = 1 - v;
    return createMatrix(
      [0.2126 + 0.7874 * u, 0.7152 - 0.7152 * u, 0.0722 - 0.0722 * u, 0, 0],
      [0.2126 - 0.2126 * u, 0.7152 + 0.2848 * u, 0.0722 - 0.0722 * u, 0, 0],
      [0.2126 - 0.2126 * u, 0.7152 - 0.7152 * u, 0.0722 + 0.9278 * u, 0, 0],
    );
  },
};

function createMatrix(red: number[], green: number[], blue: number[]): ColorMatrix {
  return [red, green, blue, [...alphaRow], [...constantRow]];
}

function multiplyMatrices(m1: ColorMatrix, m2: ColorMatrix): ColorMatrix {
  return m1.map((row) =>
    m2[0]!.map((_, column) =>
      row.reduce((sum, value, index) => sum + value * m2[index]![column]!, 0),
    ),
  );
}

type FilterSettings = Pick<ThemeRecord, 'mode' | 'brightness' | 'contrast' | 'grayscale' | 'sepia'>;

/** A colour is inverted first, then brightened, contrasted, greyed and tinted. */
export function createFilterMatrix(theme: FilterSettings): ColorMatrix {
  const steps: ColorMatrix[] = [];
  if (theme.sepia !== 0) steps.push(Matrix.sepia(theme.sepia / 100));
  if (theme.grayscale !== 0) steps.push(Matrix.grayscale(theme.grayscale / 100));
  if (theme.contrast !== 100) steps.push(Matrix.contrast(theme.contrast / 100));
  if (theme.brightness !== 100) steps.push(Matrix.brightness(theme.brightness / 100));
  if (theme.mode === 1) steps.push(Matrix.invertNHue());
  return steps.reduce(multiplyMatrices, Matrix.identity());
}

/** Takes and gives channels from 0 to 255. */
export function applyColorMatrix(
  [r, g, b]: readonly [number, number, number],
  [red, green, blue]: ColorMatrix,
): [number, number, number] {
  const column = [r / 255, g / 255, b / 255, 1, 1];
  const multiply = (row: number[] = []): number =>
    toChannel(row.reduce((sum, value, i) => sum + value * column[i]!, 0));
  return [multiply(red), multiply(green), multiply(blue)];
}

function toChannel(value: number): number {
  return clamp(Math.round(value * 255), 0, 255);
}
