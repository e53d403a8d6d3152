// A logo is known by its colours, so they stay as they are. Its black, white and grey is themed like that of any
// other drawing, and so is what could hardly be seen in the dark.
import { rgbToString } from '../../../shared/colors/format.ts';
import { parseColorWithCache, type RGBColor } from '../../../shared/colors/parse.ts';
import { isInEditor } from '../../dom/editors.ts';
import { matches } from '../../dom/element-methods.ts';
import { getLuminance } from '../drawings/tones.ts';

const LOGO_SELECTOR = ':is(svg[class*="logo"], [class*="logo"] > svg)';
const LOGO_PART_SELECTOR = `${LOGO_SELECTOR}, ${LOGO_SELECTOR} *`;

export function isPartOfLogo(element: SVGElement): boolean {
  return matches.call(element, LOGO_PART_SELECTOR) && !isInEditor(element);
}

/** Gives a colour of a logo that stays as it is, and nothing for any other. */
export function getKeptColor(property: string, value: string): string | null {
  const color = parseColorWithCache(value);
  const isKept = property === 'stop-color' ? isShade : isTinted;
  return color && isKept(color) ? rgbToString(color) : null;
}

/** Grey and white can be the shine of a colour, which one end of a gradient is often darker than. */
function isShade(color: RGBColor): boolean {
  return getLuminance(color) > 0.03;
}

const SMALLEST_TINT = 40;

function isTinted(color: RGBColor): boolean {
  const { r, g, b } = color;
  return Math.max(r, g, b) - Math.min(r, g, b) >= SMALLEST_TINT && getLuminance(color) > 0.09;
}
