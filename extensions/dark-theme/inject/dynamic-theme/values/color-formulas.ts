// The colour rules of `shared/colors/modify.ts` once more, for the browser to work out. Only it knows
// a colour such as hsl(var(--hue) 80% 90%), which differs from element to element.
//
// Each formula is the text of a custom property of the root element. It goes into a relative colour,
// where h, s and l (or r, g and b) are the channels of the page's own.
import { getBgPole, getFgPole } from '../../../shared/colors/modify.ts';
import { createFilterMatrix } from '../../../shared/colors/matrix.ts';
import { parseToHSLWithCache } from '../../../shared/colors/parse.ts';
import type { HSLAColor } from '../../../shared/colors/parse.ts';
import type { ThemeRecord } from '../../../shared/settings.ts';
import { PROPERTY_PREFIX } from '../marks.ts';
import type { ColorRole } from '../types.ts';

const FILTER_FORMULA = `${PROPERTY_PREFIX}filter-formula`;

/** Shadows are as dark as backgrounds. Most lines whose colour is worked out are dividers. */
const formulaNames: Record<ColorRole, string> = {
  background: `${PROPERTY_PREFIX}background-formula`,
  text: `${PROPERTY_PREFIX}text-formula`,
  border: `${PROPERTY_PREFIX}border-formula`,
  shadow: `${PROPERTY_PREFIX}background-formula`,
  line: `${PROPERTY_PREFIX}border-formula`,
};

/** `color` is any colour in which the page refers to custom properties. */
export function writeLiveColor(color: string, role: ColorRole): string {
  // Whole red, green and blue first, as in any other colour: so hsl() whites lose their saturation.
  const plain = `rgb(from ${color} round(r) round(g) round(b))`;
  return `rgb(from hsl(from ${plain} var(${formulaNames[role]})) var(${FILTER_FORMULA}))`;
}

/** The custom properties that live colours need. */
export function getColorFormulas(theme: ThemeRecord): Map<string, string> {
  // Settings are validated, so that their colours always parse.
  const background = parseToHSLWithCache(getBgPole(theme))!;
  const text = parseToHSLWithCache(getFgPole(theme))!;
  const isDark = theme.mode === 1;
  const light = getLightSchemeFormula(text, background);
  return new Map([
    [formulaNames.background, isDark ? getBackgroundFormula(background) : light],
    [formulaNames.text, isDark ? getTextFormula(text) : light],
    [formulaNames.border, isDark ? getBorderFormula(text, background) : light],
    [FILTER_FORMULA, getFilterFormula(theme)],
  ]);
}

/**
 * 1 where `value` is above the limit, else 0. The browser's numbers are a little off, so a limit stands
 * between two values that colours can have.
 */
function above(value: string, limit: number | string): string {
  return `max(0, sign(${value} - ${limit}))`;
}

function between(value: string, low: number, high: number): string {
  return `${above(value, low)} * (1 - ${above(value, high)})`;
}

/** From `a` to `b` as `share` goes from 0 to 1. */
function mix(a: string | number, b: string | number, share: string): string {
  return `(${a} + (${b} - ${a}) * ${share})`;
}

const isLight = above('l', 49.9);
/** Very light blues look grey. */
const isPaleBlue = `${above('l', 80.1)} * ${between('h', 200.01, 279.99)}`;
const isNeutralInk = `max(1 - ${above('l', 19.9)}, 1 - ${above('s', 23.99)})`;

interface Neutral {
  share: string;
  h: string | number;
  s: string | number;
}

/** Neutral colours take the tint of the theme's own. */
function write(lightness: string, neutral: Neutral, hue = 'h'): string {
  const h = mix(hue, neutral.h, neutral.share);
  const s = mix('s', neutral.s, neutral.share);
  return `calc(${h}) calc(${s}) calc(${lightness})`;
}

function getBackgroundFormula(pole: HSLAColor): string {
  const lightness = `(0.8 * min(l, 50) + ${(100 * pole.l - 40) / 50} * max(0, l - 50))`;
  const neutral = `max(1 - ${above('s', 11.99)}, ${isPaleBlue})`;
  const isYellow = `${isLight} * ${between('h', 40.01, 86.66)} * ${above('s', 11.99)}`;
  // Yellows glare most on a dark page.
  const dimming = `(1 - 0.25 * ${isYellow})`;
  const fromYellow = `${between('h', 60, 120.01)} * (60 - h)`;
  const toCyan = `${between('h', 120.01, 180)} * (180 - h)`;
  const hue = `(h + 0.25 * ${isLight} * (${fromYellow} + ${toCyan}))`;
  return write(`${lightness} * ${dimming}`, { share: neutral, h: pole.h, s: 100 * pole.s }, hue);
}

function getTextFormula(pole: HSLAColor): string {
  const isBlue = between('h', 205.01, 244.99);
  const isDarkBlue = `${isBlue} * (1 - ${above('l', 50.1)}) * (1 - ${isNeutralInk})`;
  const lightness = `55 + ${(100 * pole.l - 55) / 50} * abs(l - 50) + 0.1 * l * ${isDarkBlue}`;
  const neutral = { share: isNeutralInk, h: pole.h, s: 100 * pole.s };
  // Towards cyan: pure blue is hard to read on a dark ground.
  return write(lightness, neutral, `(h - (h - 205) * 0.625 * ${isBlue})`);
}

function getBorderFormula(text: HSLAColor, background: HSLAColor): string {
  return write('50 - 0.3 * l', { share: isNeutralInk, ...getNearerTint(text, background) });
}

function getLightSchemeFormula(text: HSLAColor, background: HSLAColor): string {
  const isGrey = `1 - ${above('s', `(11.99 + 12 * ${isLight})`)}`;
  const isBlack = `1 - ${above('l', 19.9)}`;
  return write(mix(100 * text.l, 100 * background.l, 'l / 100'), {
    share: `max(${isGrey}, ${isBlack}, ${isPaleBlue})`,
    ...getNearerTint(text, background),
  });
}

function getNearerTint(text: HSLAColor, background: HSLAColor): { h: string; s: string } {
  return {
    h: mix(text.h, background.h, isLight),
    s: mix(100 * text.s, 100 * background.s, isLight),
  };
}

/** Brightness, contrast, sepia and grayscale. */
function getFilterFormula(theme: ThemeRecord): string {
  // The colour formulas have already turned light into dark.
  const matrix = createFilterMatrix({ ...theme, mode: 0 });
  return ['r', 'g', 'b']
    .map((channel, index) => writeFilteredChannel(channel, matrix[index]!))
    .join(' ');
}

function writeFilteredChannel(channel: string, row: readonly number[]): string {
  const [r, g, b, , offset = 0] = row;
  const isUnchanged =
    offset === 0 && ['r', 'g', 'b'].every((name, i) => row[i] === (name === channel ? 1 : 0));
  return isUnchanged ? channel : `calc(r * ${r} + g * ${g} + b * ${b} + ${255 * offset})`;
}
