import { clamp } from '../numbers.ts';
import { getAllOpenCloseRanges, splitExcluding } from '../text-search.ts';
import { isSystemDarkModeEnabled } from '../system-color-scheme.ts';
import { lowerCalcExpression } from './calc.ts';
import { knownColors, systemColors } from './color-names.ts';
import { domParseColor } from './drawing-surface.ts';
import { hslToRGB, rgbToHSL } from './format.ts';
import { getNumbersFromString } from './number-scanner.ts';

/** Red, green and blue from 0 to 255; a missing alpha means opaque. */
export interface RGBColor {
  r: number;
  g: number;
  b: number;
  a?: number;
}

export interface RGBAColor extends RGBColor {
  a: number;
}

/** Hue in degrees, saturation and lightness from 0 to 1; a missing alpha means opaque. */
export interface HSLColor {
  h: number;
  s: number;
  l: number;
  a?: number;
}

export interface HSLAColor extends HSLColor {
  a: number;
}

/** Far more than any real colour takes; nested functions cost time for each level. */
const MAX_COLOR_LENGTH = 4000;

/** A script that animates colours makes new texts without end. */
const MAX_CACHED_COLORS = 20_000;

const rgbaParseCache = new Map<string, RGBAColor>();
const hslaParseCache = new Map<string, HSLAColor>();

/** The result is shared between all callers: don't change it. */
export function parseColorWithCache(text: string): RGBAColor | null {
  const trimmed = text.trim();
  const cached = rgbaParseCache.get(trimmed);
  if (cached) return cached;
  const color = trimmed.includes('calc(') ? parseWithCalc(trimmed) : parse(trimmed);
  if (color && !followsSystemScheme(trimmed)) remember(rgbaParseCache, trimmed, color);
  return color;
}

/** The result is shared between all callers: don't change it. */
export function parseToHSLWithCache(text: string): HSLAColor | null {
  const cached = hslaParseCache.get(text);
  if (cached) return cached;
  const rgb = parseColorWithCache(text);
  if (!rgb) return null;
  const hsl = rgbToHSL(rgb);
  if (!followsSystemScheme(text)) remember(hslaParseCache, text, hsl);
  return hsl;
}

export function isSameColor(a: RGBAColor, b: RGBAColor): boolean {
  return a.r === b.r && a.g === b.g && a.b === b.b && a.a === b.a;
}

export function clearColorCache(): void {
  rgbaParseCache.clear();
  hslaParseCache.clear();
}

function remember<Color>(cache: Map<string, Color>, text: string, color: Color): void {
  if (cache.size >= MAX_CACHED_COLORS) cache.clear();
  cache.set(text, color);
}

/** The system's scheme can change at any time. */
function followsSystemScheme(text: string): boolean {
  return /light-dark\(/i.test(text);
}

function parseWithCalc(text: string): RGBAColor | null {
  if (text.length > MAX_COLOR_LENGTH) return null;
  return parse(lowerCalcExpression(text)) ?? domParseColor(text);
}

export function parse(text: string): RGBAColor | null {
  if (text.length > MAX_COLOR_LENGTH) return null;
  const color = text.trim().toLowerCase();
  if (color.startsWith('#')) return parseHex(color);
  // The browser closes what an attribute leaves open.
  if (!color.endsWith(')')) return color.includes('(') ? parse(`${color})`) : parseKeyword(color);
  if (color.includes('(from ')) return domParseColor(color);
  if (isPlainFunction(color, 'rgb')) return parseRGB(color);
  if (isPlainFunction(color, 'hsl')) return parseHSL(color);
  if (color.startsWith('light-dark(')) return parseLightDark(color);
  return isSupportedByBrowser(color) ? domParseColor(color) : null;
}

function parseKeyword(name: string): RGBAColor | null {
  if (Object.hasOwn(knownColors, name)) return getColorByName(name);
  if (Object.hasOwn(systemColors, name)) return getSystemColor(name);
  return name === 'transparent' ? { r: 0, g: 0, b: 0, a: 0 } : null;
}

/** `name` must be a key of `knownColors`. */
function getColorByName(name: string): RGBAColor {
  return splitChannels(knownColors[name]!);
}

/** `name` must be a key of `systemColors`. */
function getSystemColor(name: string): RGBAColor {
  return splitChannels(systemColors[name]!);
}

function splitChannels(rrggbb: number): RGBAColor {
  return { r: rrggbb >> 16, g: (rrggbb >> 8) & 255, b: rrggbb & 255, a: 1 };
}

function parseHex(text: string): RGBAColor | null {
  if (!/^#[\da-f]+$/i.test(text)) return null;
  const value = parseInt(text.slice(1), 16);
  switch (text.length - 1) {
    case 3:
      return splitChannels(doubleDigits(value));
    case 4:
      return { ...splitChannels(doubleDigits(value >> 4)), a: ((value & 15) * 17) / 255 };
    case 6:
      return splitChannels(value);
    case 8:
      return { ...splitChannels(value >>> 8), a: (value & 255) / 255 };
    default:
      return null;
  }
}

/** From RGB to RRGGBB. */
function doubleDigits(rgb: number): number {
  return (((rgb & 0xf00) << 8) | ((rgb & 0xf0) << 4) | (rgb & 0xf)) * 17;
}

/** Either spelling of the function, with an "a" or without, and no parentheses inside. */
function isPlainFunction(text: string, name: string): boolean {
  if (!text.startsWith(name)) return false;
  const open = text.indexOf('(');
  return (
    (open === name.length || (open === name.length + 1 && text[name.length] === 'a')) &&
    text.indexOf('(', open + 1) < 0 &&
    text.indexOf(')') === text.length - 1
  );
}

const rgbRange = [255, 255, 255, 1];
const rgbUnits = new Map([['%', 100]]);

function parseRGB(text: string): RGBAColor | null {
  const numbers = getNumbersFromString(text, rgbRange, rgbUnits);
  if (numbers.length < 3) return null;
  const [r, g, b, a = 1] = numbers as [number, number, number, number?];
  if (Number.isNaN(r + g + b + a)) return domParseColor(text);
  return { r: clamp(r, 0, 255), g: clamp(g, 0, 255), b: clamp(b, 0, 255), a: clamp(a, 0, 1) };
}

const hslRange = [360, 1, 1, 1];
const hslUnits = new Map([
  ['%', 100],
  ['deg', 360],
  ['grad', 400],
  ['rad', 2 * Math.PI],
  ['turn', 1],
]);

function parseHSL(text: string): RGBAColor | null {
  const numbers = getNumbersFromString(text, hslRange, hslUnits);
  if (numbers.length < 3) return null;
  const [h, s, l, a = 1] = numbers as [number, number, number, number?];
  // Above 1 a saturation or lightness is either out of range or a percentage without its sign.
  if (Number.isNaN(h + s + l + a) || s > 1 || l > 1) return domParseColor(text);
  const hue = ((h % 360) + 360) % 360;
  return hslToRGB({ h: hue, s: clamp(s, 0, 1), l: clamp(l, 0, 1), a: clamp(a, 0, 1) });
}

const supportedColorFuncs = [
  'color',
  'color-mix',
  'contrast-color',
  'hwb',
  'lab',
  'lch',
  'oklab',
  'oklch',
];

function isSupportedByBrowser(text: string): boolean {
  return supportedColorFuncs.some((name) => text.startsWith(`${name}(`));
}

function parseLightDark(text: string): RGBAColor | null {
  const choices = text.slice('light-dark('.length, -1);
  const colors = splitExcluding(choices, ',', getAllOpenCloseRanges(choices, '(', ')'));
  if (colors.length !== 2) return null;
  const [light = '', dark = ''] = colors;
  return parse(isSystemDarkModeEnabled() ? dark : light);
}

/** Lightness from 0 to 1 as the eye weighs the channels, without linearising them. */
export function getSRGBLightness(r: number, g: number, b: number): number {
  return (0.2126 * r + 0.7152 * g + 0.0722 * b) / 255;
}
