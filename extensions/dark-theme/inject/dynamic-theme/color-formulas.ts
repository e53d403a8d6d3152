// The colour rules of `shared/colors/modify.ts` once more, for the browser to work out. Only it knows
// a colour such as hsl(var(--hue) 80% 90%), which differs from element to element.
//
// Each formula is the text of a custom property of the root element. It goes into a relative colour,
// where h, s and l (or r, g and b) are the channels of the page's own.
import { getBgPole, getFgPole } from '../../shared/colors/modify.ts';
import { createFilterMatrix } from '../../shared/colors/matrix.ts';
import { parseToHSLWithCache } from '../../shared/colors/parse.ts';
import type { HSLAColor } from '../../shared/colors/parse.ts';
import type { ThemeRecord } from '../../shared/settings.ts';
import { PROPERTY_PREFIX } from './marks.ts';
import type { ColorRole } from './types.ts';

const FILTER_FORMULA = `${PROPERTY_PREFIX}filter-formula`;

function getFormulaName(role: ColorRole): string {
  return `${PROPERTY_PREFIX}${role}-formula`;
}

/** `color` is any colour in which the page refers to custom properties. */
export function writeLiveColor(color: string, role: ColorRole): string {
  // Red, green and blue first: whites and blacks lose the saturation that hsl() may give them.
  const plain = `rgb(from ${color} r g b)`;
  return `rgb(from hsl(from ${plain} var(${getFormulaName(role)})) var(${FILTER_FORMULA}))`;
}

/** The custom properties that live colours need. */
export function getColorFormulas(theme: ThemeRecord): Map<string, string> {
  // Settings are validated, so that their colours always parse.
  const background = parseToHSLWithCache(getBgPole(theme))!;
  const text = parseToHSLWithCache(getFgPole(theme))!;
  const isDark = theme.mode === 1;
  const light = getLightSchemeFormula(text, background);
  return new Map([
    [getFormulaName('background'), isDark ? getBackgroundFormula(background) : light],
    [getFormulaName('text'), isDark ? getTextFormula(text) : light],
    [getFormulaName('border'), isDark ? getBorderFormula(text, background) : light],
    [FILTER_FORMULA, getFilterFormula(theme)],
  ]);
}

/** 1 where `value` is above the limit, else 0. */
function above(value: string, limit: number | string): string {
  return `max(0, sign(${value} - ${limit}))`;
}

/** From `a` to `b` as `share` goes from 0 to 1. */
function mix(a: string | number, b: string | number, share: string): string {
  return `(${a} + (${b} - ${a}) * ${share})`;
}

const isLight = above('l', 49.99);
/** Very light blues look grey. */
const isPaleBlue = `${above('l', 80)} * ${above('h', 200)} * (1 - ${above('h', 280)})`;
const isNeutralInk = `max(1 - ${above('l', 19.99)}, 1 - ${above('s', 23.99)})`;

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
  const lightness = `min(l * 0.8, ${mix(100 * pole.l, 40, '(100 - l) / 50')})`;
  const isYellow = `${isLight} * ${above('h', 40)} * (1 - ${above('h', 85)})`;
  const neutral = `max(1 - ${above('s', 11.99)}, ${isPaleBlue})`;
  // Yellows glare most on a dark page.
  const dimming = `(1 - 0.25 * ${isYellow} * ${above('s', 11.99)})`;
  return write(`${lightness} * ${dimming}`, { share: neutral, h: pole.h, s: 100 * pole.s });
}

function getTextFormula(pole: HSLAColor): string {
  const isBlue = `${above('h', 205)} * (1 - ${above('h', 245)})`;
  const darkest = `(55 + 5 * ${isBlue} * (1 - ${isLight}))`;
  const lightness = `max(${mix(100 * pole.l, darkest, 'l / 50')}, ${mix(55, 100 * pole.l, '(l - 50) / 50')})`;
  const neutral = { share: isNeutralInk, h: pole.h, s: 100 * pole.s };
  // Towards cyan: pure blue is hard to read on a dark ground.
  return write(lightness, neutral, `(h - (h - 205) * 0.625 * ${isBlue})`);
}

function getBorderFormula(text: HSLAColor, background: HSLAColor): string {
  return write('50 - 0.3 * l', { share: isNeutralInk, ...getNearerTint(text, background) });
}

function getLightSchemeFormula(text: HSLAColor, background: HSLAColor): string {
  const isGrey = `1 - ${above('s', `(12 + 12 * ${isLight})`)}`;
  const isBlack = `1 - ${above('l', 19.99)}`;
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
