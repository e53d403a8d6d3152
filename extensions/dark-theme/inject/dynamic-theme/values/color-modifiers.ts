// Themed values of plain colours. The colour roles themselves, `modifyBackgroundColor` and the like,
// are in `shared/colors/modify.ts`.
import {
  modifyBackgroundColor,
  modifyBorderColor,
  modifyForegroundColor,
} from '../../../shared/colors/modify.ts';
import { parseColorWithCache } from '../../../shared/colors/parse.ts';
import type { RGBAColor } from '../../../shared/colors/parse.ts';
import type { ThemeRecord } from '../../../shared/settings.ts';
import { getContainedColorsModifier } from './contained-colors.ts';
import type { CSSValueModifier, ColorRole, DeclarationSource } from '../types.ts';
import { getRoleInRule, getShadowRole } from './property-roles.ts';
import { getValueTokens } from './value-tokens.ts';

type RoleModifier = (color: RGBAColor, theme: ThemeRecord) => string;

const unparsableColors = new Set([
  'inherit',
  'transparent',
  'initial',
  'currentcolor',
  'none',
  'unset',
  'revert',
  'revert-layer',
  'auto',
]);

/** Words of colour properties that stay as they are, though a few of them name a colour. */
export function isCopiedKeyword(value: string): boolean {
  return unparsableColors.has(value.toLowerCase());
}

const BLACK: RGBAColor = { r: 0, g: 0, b: 0, a: 1 };

/** The root has no text colour to inherit, and would make all text black. */
const rootSelector = /(?:^|,)\s*(?:\*|html|:root)\s*(?:,|$)/i;

/** Gives a text where the page's value stays as it is, and nothing where it is no colour. */
export function getColorModifier(
  property: string,
  value: string,
  rule: DeclarationSource,
): string | CSSValueModifier<string> | null {
  // Text without a colour of its own is black in every light page.
  const isInitialText = property === 'color' && value === 'initial';
  if (property === 'color' && value === 'inherit' && rootSelector.test(rule.selectorText ?? '')) {
    return 'var(--noctilumen-root-text, inherit)';
  }
  if (!isInitialText && isCopiedKeyword(value)) return value;

  const color = isInitialText ? BLACK : parseColorWithCache(value);
  if (!color) return null;
  const role = getRoleInRule(property, rule);
  if (!role || role === 'layers' || role === 'scrollbar') return null;
  const modify = colorModifiers[role];
  return (theme) => modify(color, theme);
}

/** Themed like a ground, what shades a chosen row or a switch could not be seen. */
const MAX_SHADE_ALPHA = 0.12;

function isShade(alpha: number): boolean {
  return alpha > 0 && alpha <= MAX_SHADE_ALPHA;
}

function modifyGroundColor(color: RGBAColor, theme: ThemeRecord): string {
  return isShade(color.a)
    ? modifyForegroundColor(color, theme)
    : modifyBackgroundColor(color, theme);
}

/** The same for a colour that only the browser knows: the greyer it is, the lighter it gets. */
export function writeGroundShade(color: string, alpha: string): string | null {
  return isShade(Number(alpha)) ? `hsl(from ${color} h s max(l, 90 - s) / ${alpha})` : null;
}

/** Dividers and tracks are pale; white lines are signs on a dark ground. */
function modifyLineColor(color: RGBAColor, theme: ThemeRecord): string {
  const darkest = Math.min(color.r, color.g, color.b);
  const isPale = darkest >= 190 && darkest < 253;
  return isPale ? modifyBorderColor(color, theme) : modifyForegroundColor(color, theme);
}

export const colorModifiers: Record<ColorRole, RoleModifier> = {
  background: modifyGroundColor,
  text: modifyForegroundColor,
  border: modifyBorderColor,
  shadow: modifyBackgroundColor,
  line: modifyLineColor,
};

/** Takes a value of any number of layers. */
export function getShadowModifier(
  value: string,
  rule: DeclarationSource,
): string | CSSValueModifier<string> {
  return getContainedColorsModifier(value, colorModifiers[getShadowRole(value, rule)]) ?? value;
}

export function getColorSchemeModifier(): CSSValueModifier<string> {
  return (theme) => (theme.mode === 0 ? 'dark light' : 'dark');
}

/** Takes the names or functions of a thumb's and a track's colour. Other values stay as they are. */
export function getScrollbarColorModifier(value: string): string | CSSValueModifier<string> | null {
  const colors = getValueTokens(value).map(({ text }) => text);
  if (colors.length !== 2 || !colors.every((color) => /^[a-z]/.test(color))) return value;
  const [thumb, track] = colors.map(parseColorWithCache);
  if (!thumb || !track) return null;
  return (theme) => `${modifyForegroundColor(thumb, theme)} ${modifyBackgroundColor(track, theme)}`;
}
