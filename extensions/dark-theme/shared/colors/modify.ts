// Gives a page's colour the one it takes under a theme. In a dark scheme backgrounds turn dark, texts
// light and borders middling; greys lean towards the theme's own two colours, its poles.
import { scale } from '../numbers.ts';
import type { ThemeRecord } from '../settings.ts';
import { hslToRGB, rgbToHSL, rgbToHexString, rgbToString } from './format.ts';
import { applyColorMatrix, type ColorMatrix, createFilterMatrix } from './matrix.ts';
import { parseToHSLWithCache } from './parse.ts';
import type { HSLAColor, RGBColor } from './parse.ts';
import { getRegisteredColor, registerColor } from './registry.ts';
import type { ColorRole } from './registry.ts';

type ColorModifier = (color: RGBColor, theme: ThemeRecord) => string;

type HSLRule = (color: HSLAColor, pole: HSLAColor, otherPole: HSLAColor) => HSLAColor;

export function modifyBackgroundColor(
  color: RGBColor,
  theme: ThemeRecord,
  shouldRegister = true,
): string {
  if (!shouldRegister) return _modifyBackgroundColor(color, theme);
  return modifyAndRegisterColor('background', color, theme, _modifyBackgroundColor);
}

export function modifyForegroundColor(
  color: RGBColor,
  theme: ThemeRecord,
  shouldRegister = true,
): string {
  if (!shouldRegister) return _modifyForegroundColor(color, theme);
  return modifyAndRegisterColor('text', color, theme, _modifyForegroundColor);
}

export function modifyBorderColor(
  color: RGBColor,
  theme: ThemeRecord,
  shouldRegister = true,
): string {
  if (!shouldRegister) return _modifyBorderColor(color, theme);
  return modifyAndRegisterColor('border', color, theme, _modifyBorderColor);
}

/** A registered colour keeps its value under every theme until the registry is emptied. */
function modifyAndRegisterColor(
  role: ColorRole,
  color: RGBColor,
  theme: ThemeRecord,
  modify: ColorModifier,
): string {
  return getRegisteredColor(role, color) ?? registerColor(role, color, modify(color, theme));
}

export function _modifyBackgroundColor(color: RGBColor, theme: ThemeRecord): string {
  if (theme.mode === 0) return modifyLightSchemeColor(color, theme);
  return modifyColorWithCache(color, theme, modifyBgHSL, getBgPole(theme));
}

export function _modifyForegroundColor(color: RGBColor, theme: ThemeRecord): string {
  if (theme.mode === 0) return modifyLightSchemeColor(color, theme);
  return modifyColorWithCache(color, theme, modifyFgHSL, getFgPole(theme));
}

export function _modifyBorderColor(color: RGBColor, theme: ThemeRecord): string {
  if (theme.mode === 0) return modifyLightSchemeColor(color, theme);
  return modifyColorWithCache(color, theme, modifyBorderHSL, getFgPole(theme), getBgPole(theme));
}

function modifyLightSchemeColor(color: RGBColor, theme: ThemeRecord): string {
  return modifyColorWithCache(color, theme, modifyLightModeHSL, getFgPole(theme), getBgPole(theme));
}

export function getBgPole(theme: ThemeRecord): string {
  return theme.mode === 1 ? theme.darkSchemeBackgroundColor : theme.lightSchemeBackgroundColor;
}

export function getFgPole(theme: ThemeRecord): string {
  return theme.mode === 1 ? theme.darkSchemeTextColor : theme.lightSchemeTextColor;
}

const colorModificationCache = new Map<HSLRule, Map<string, string>>();

/** For each rule; a script that animates colours makes new ones without end. */
const MAX_CACHED_MODIFICATIONS = 20_000;

export function clearColorModificationCache(): void {
  colorModificationCache.clear();
}

function modifyColorWithCache(
  color: RGBColor,
  theme: ThemeRecord,
  rule: HSLRule,
  pole: string,
  otherPole?: string,
): string {
  let cache = colorModificationCache.get(rule);
  if (!cache || cache.size >= MAX_CACHED_MODIFICATIONS) {
    cache = new Map();
    colorModificationCache.set(rule, cache);
  }
  const id = getCacheId(color, theme, pole, otherPole);
  let modified = cache.get(id);
  if (modified === undefined) {
    modified = applyRule(color, theme, rule, pole, otherPole ?? pole);
    cache.set(id, modified);
  }
  return modified;
}

/** What a modification depends on, apart from its rule. */
export const themeCacheKeys = [
  'mode',
  'brightness',
  'contrast',
  'grayscale',
  'sepia',
  'darkSchemeBackgroundColor',
  'darkSchemeTextColor',
  'lightSchemeBackgroundColor',
  'lightSchemeTextColor',
] as const satisfies readonly (keyof ThemeRecord)[];

function getCacheId(
  { r, g, b, a }: RGBColor,
  theme: ThemeRecord,
  pole?: string,
  otherPole?: string,
): string {
  return `${r};${g};${b};${a};${getThemeFacts(theme).id};${pole};${otherPole}`;
}

interface ThemeFacts {
  theme: ThemeRecord;
  id: string;
  filter: ColorMatrix;
}

let latestFacts: ThemeFacts | null = null;

/** Nearly all colours in a row are for the same theme. */
function getThemeFacts(theme: ThemeRecord): ThemeFacts {
  if (latestFacts?.theme === theme) return latestFacts;
  const id = themeCacheKeys.map((key) => theme[key]).join(';');
  // The rules have already turned light into dark: the matrix must not do it again.
  latestFacts = { theme, id, filter: createFilterMatrix({ ...theme, mode: 0 }) };
  return latestFacts;
}

function applyRule(
  color: RGBColor,
  theme: ThemeRecord,
  rule: HSLRule,
  pole: string,
  otherPole: string,
): string {
  const hsl = rule(rgbToHSL(color), parsePole(pole), parsePole(otherPole));
  const { r, g, b, a } = hslToRGB(hsl);
  const [red, green, blue] = applyColorMatrix([r, g, b], getThemeFacts(theme).filter);
  const modified = { r: red, g: green, b: blue, a };
  return a === 1 ? rgbToHexString(modified) : rgbToString(modified);
}

/** Settings are validated, so that their colours always parse. */
function parsePole(color: string): HSLAColor {
  return parseToHSLWithCache(color)!;
}

const MAX_BG_LIGHTNESS = 0.4;
const MIN_FG_LIGHTNESS = 0.55;
const MIN_BLUE_FG_LIGHTNESS = MIN_FG_LIGHTNESS + 0.05;

/** Very light blues look grey. */
function isPaleBlue({ h, l }: HSLAColor): boolean {
  return l > 0.8 && h > 200 && h < 280;
}

function modifyBgHSL({ h, s, l, a }: HSLAColor, pole: HSLAColor): HSLAColor {
  const isNeutral = s < 0.12 || isPaleBlue({ h, s, l, a });
  const lightness =
    l < 0.5 ? scale(l, 0, 0.5, 0, MAX_BG_LIGHTNESS) : scale(l, 0.5, 1, MAX_BG_LIGHTNESS, pole.l);
  if (isNeutral) return { h: pole.h, s: pole.s, l: lightness, a };
  if (l < 0.5) return { h, s, l: lightness, a };

  const hue = modifyYellowGreenBgHue(h);
  // Yellows glare most on a dark page.
  const isYellow = hue > 40 && hue < 80;
  return { h: hue, s, l: isYellow ? lightness * 0.75 : lightness, a };
}

function modifyYellowGreenBgHue(hue: number): number {
  if (hue <= 60 || hue >= 180) return hue;
  return hue > 120 ? scale(hue, 120, 180, 135, 180) : scale(hue, 60, 120, 60, 105);
}

function modifyFgHSL({ h, s, l, a }: HSLAColor, pole: HSLAColor): HSLAColor {
  const isNeutral = l < 0.2 || s < 0.24;
  const isBlue = !isNeutral && h > 205 && h < 245;
  const lowest = isBlue && l <= 0.5 ? MIN_BLUE_FG_LIGHTNESS : MIN_FG_LIGHTNESS;
  const lightness = l > 0.5 ? scale(l, 0.5, 1, lowest, pole.l) : scale(l, 0, 0.5, pole.l, lowest);
  if (isNeutral) return { h: pole.h, s: pole.s, l: lightness, a };
  return { h: isBlue ? modifyBlueFgHue(h) : h, s, l: lightness, a };
}

/** Towards cyan: pure blue is hard to read on a dark ground. */
function modifyBlueFgHue(hue: number): number {
  return scale(hue, 205, 245, 205, 220);
}

function modifyBorderHSL(
  { h, s, l, a }: HSLAColor,
  textPole: HSLAColor,
  backgroundPole: HSLAColor,
): HSLAColor {
  const isNeutral = l < 0.2 || s < 0.24;
  const lightness = scale(l, 0, 1, 0.5, 0.2);
  if (!isNeutral) return { h, s, l: lightness, a };
  const pole = l < 0.5 ? textPole : backgroundPole;
  return { h: pole.h, s: pole.s, l: lightness, a };
}

function modifyLightModeHSL(
  { h, s, l, a }: HSLAColor,
  textPole: HSLAColor,
  backgroundPole: HSLAColor,
): HSLAColor {
  const isDark = l < 0.5;
  const isNeutral = isDark ? l < 0.2 || s < 0.12 : s < 0.24 || isPaleBlue({ h, s, l, a });
  const lightness = scale(l, 0, 1, textPole.l, backgroundPole.l);
  if (!isNeutral) return { h, s, l: lightness, a };
  const pole = isDark ? textPole : backgroundPole;
  return { h: pole.h, s: pole.s, l: lightness, a };
}
