import type { HSLAColor, HSLColor, RGBAColor, RGBColor } from './parse.ts';

/** Fixed-point notation without trailing zeros. */
export function toFixed(value: number, decimals = 0): string {
  const fixed = value.toFixed(decimals);
  return decimals > 0 ? fixed.replace(/\.?0+$/, '') : fixed;
}

export function rgbToString({ r, g, b, a = 1 }: RGBColor): string {
  const channels = [r, g, b].map((channel) => toFixed(channel)).join(', ');
  return a < 1 ? `rgba(${channels}, ${toFixed(a, 2)})` : `rgb(${channels})`;
}

/** Leaves the alpha out. */
export function rgbToHexString({ r, g, b }: RGBColor): string {
  return `#${toHexPair(r)}${toHexPair(g)}${toHexPair(b)}`;
}

export function toHexPair(channel: number): string {
  return `${channel < 16 ? '0' : ''}${channel.toString(16)}`;
}

export function hslToString({ h, s, l, a = 1 }: HSLColor): string {
  const channels = `${toFixed(h)}, ${toFixed(s * 100)}%, ${toFixed(l * 100)}%`;
  return a < 1 ? `hsla(${channels}, ${toFixed(a, 2)})` : `hsl(${channels})`;
}

export function rgbToHSL({ r, g, b, a = 1 }: RGBColor): HSLAColor {
  const red = r / 255;
  const green = g / 255;
  const blue = b / 255;
  const max = Math.max(red, green, blue);
  const min = Math.min(red, green, blue);
  const chroma = max - min;
  const l = (max + min) / 2;
  if (chroma === 0) return { h: 0, s: 0, l, a };

  const h = 60 * getHueSector(red, green, blue, max, chroma);
  return { h: h < 0 ? h + 360 : h, s: chroma / (1 - Math.abs(2 * l - 1)), l, a };
}

function getHueSector(
  red: number,
  green: number,
  blue: number,
  max: number,
  chroma: number,
): number {
  if (max === red) return ((green - blue) / chroma) % 6;
  if (max === green) return (blue - red) / chroma + 2;
  return (red - green) / chroma + 4;
}

/** Takes a hue from 0 to 360 and gives whole-number channels. */
export function hslToRGB({ h, s, l, a = 1 }: HSLColor): RGBAColor {
  if (s === 0) {
    const grey = Math.round(l * 255);
    return { r: grey, g: grey, b: grey, a };
  }
  const chroma = (1 - Math.abs(2 * l - 1)) * s;
  const middle = chroma * (1 - Math.abs(((h / 60) % 2) - 1));
  const lowest = l - chroma / 2;
  const toChannel = (part: number) => Math.round((part + lowest) * 255);
  const [r, g, b] = placeInSector(h, chroma, middle);
  return { r: toChannel(r), g: toChannel(g), b: toChannel(b), a };
}

function placeInSector(h: number, chroma: number, middle: number): [number, number, number] {
  if (h < 60) return [chroma, middle, 0];
  if (h < 120) return [middle, chroma, 0];
  if (h < 180) return [0, chroma, middle];
  if (h < 240) return [0, middle, chroma];
  if (h < 300) return [middle, 0, chroma];
  return [chroma, 0, middle];
}
