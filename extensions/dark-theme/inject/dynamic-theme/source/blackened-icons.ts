// Pages give icons a colour by a chain of filters that makes them black first:
//
//   filter: brightness(0) saturate(100%) invert(32%) sepia(98%) saturate(1500%) hue-rotate(200deg)
import { Matrix, applyColorMatrix, type ColorMatrix } from '../../../shared/colors/matrix.ts';
import { getSRGBLightness } from '../../../shared/colors/parse.ts';
import { getValueTokens } from '../values/value-tokens.ts';

export function blackensIcons(filter: string): boolean {
  return /brightness\(0%?\)/.test(filter);
}

/** A turn of the hue leaves an icon about as light as it is. */
const matrices: ReadonlyMap<string, (amount: number) => ColorMatrix> = new Map([
  ['brightness', (amount) => Matrix.brightness(amount)],
  ['contrast', (amount) => Matrix.contrast(amount)],
  ['grayscale', (amount) => Matrix.grayscale(amount)],
  ['invert', (amount) => Matrix.contrast(1 - 2 * amount)],
  ['saturate', (amount) => Matrix.grayscale(1 - amount)],
  ['sepia', (amount) => Matrix.sepia(amount)],
]);

/** Whether what the filter makes of black can't be seen on a dark ground. */
export function leavesBlackDark(filter: string): boolean {
  let color: [number, number, number] = [0, 0, 0];
  for (const { text } of getValueTokens(filter)) {
    const [name = '', argument = ''] = text.split('(');
    // Only the page knows what a custom property holds.
    const number = parseFloat(argument) || 0;
    const createMatrix = matrices.get(name);
    if (!createMatrix) continue;
    color = applyColorMatrix(color, createMatrix(argument.includes('%') ? number / 100 : number));
  }
  // The squares are nearly what the eye sees; this is a contrast of 3.
  const [r, g, b] = color.map((channel) => channel ** 2 / 255) as typeof color;
  return getSRGBLightness(r, g, b) < 0.15;
}
