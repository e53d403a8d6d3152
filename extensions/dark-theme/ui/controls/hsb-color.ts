/*
 * Converts between HSB, RGB and colour texts. Towards RGB a pure hue is mixed with white by the
 * saturation and then darkened by the brightness; the way back reads both from the largest and the
 * smallest channel. Texts go through the shared parser, except six-digit hex, which is kept as
 * typed.
 */
import { rgbToHexString, rgbToHSL } from '../../shared/colors/format.ts';
import { parseColorWithCache } from '../../shared/colors/parse.ts';
import type { RGBAColor, RGBColor } from '../../shared/colors/parse.ts';

/** Hue in degrees, saturation and brightness from 0 to 1. */
export interface HSBColor {
  h: number;
  s: number;
  b: number;
}

export function hsbToRGB({ h, s, b }: HSBColor): RGBAColor {
  const [red, green, blue] = getPureColor(h);
  // Saturation 1 leaves the pure channel, 0 makes it 1, which is white. Hue 90 at full saturation
  // and brightness is 0.5, 1, 0 and gives 128, 255, 0.
  const toChannel = (pure: number) => Math.round((pure + (1 - pure) * (1 - s)) * b * 255);
  return { r: toChannel(red), g: toChannel(green), b: toChannel(blue), a: 1 };
}

/** Its largest channel is always 1. */
function getPureColor(hue: number): [number, number, number] {
  if (hue < 60) return [1, hue / 60, 0];
  if (hue < 120) return [(120 - hue) / 60, 1, 0];
  if (hue < 180) return [0, 1, (hue - 120) / 60];
  if (hue < 240) return [0, (240 - hue) / 60, 1];
  if (hue < 300) return [(hue - 240) / 60, 0, 1];
  // Hue 360 ends here as 1, 0, 0, the same red as hue 0.
  return [1, 0, (360 - hue) / 60];
}

export function rgbToHSB(color: RGBColor): HSBColor {
  const { r, g, b } = color;
  const max = Math.max(r, g, b);
  const min = Math.min(r, g, b);
  // Black has a maximum of 0, which the saturation can't be divided by.
  return { h: rgbToHSL(color).h, s: max === 0 ? 0 : 1 - min / max, b: max / 255 };
}

export function hsbToString(color: HSBColor): string {
  return rgbToHexString(hsbToRGB(color));
}

export function isValidColor(text: string): boolean {
  return parseColorWithCache(text) !== null;
}

/** The form that the settings keep, "#rrggbb"; null for a text that is no colour. */
export function toHexColor(text: string): string | null {
  const trimmed = text.trim();
  if (/^#[\da-f]{6}$/i.test(trimmed)) return trimmed;
  const color = parseColorWithCache(trimmed);
  return color && rgbToHexString(color);
}
