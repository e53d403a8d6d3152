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
import type { CSSValueModifier, DeclarationSource } from '../types.ts';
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
  const modify = getRoleModifier(property, rule);
  return (theme) => modify(color, theme);
}

function getRoleModifier(property: string, rule: DeclarationSource): RoleModifier {
  if (property.includes('background')) {
    return isMasked(rule) ? modifyForegroundColor : modifyBackgroundColor;
  }
  const isLine = property.includes('border') || property.includes('outline');
  return isLine ? modifyBorderColor : modifyForegroundColor;
}

/** Masks that hide nothing, and those that only fade an edge; `all: unset` sets one too. */
const plainMask = /^(?:none|initial|unset|revert|inherit|linear-gradient)/;

/** The background of a masked element is the ink of an icon. */
export function isMasked(rule: DeclarationSource): boolean {
  // Asking the browser takes its time, and few rules have masks.
  if (rule.text !== undefined && !rule.text.includes('mask')) return false;
  const { style } = rule;
  // The longhand is empty while the shorthand refers to a custom property.
  const mask = style.getPropertyValue('mask-image') || style.getPropertyValue('mask');
  return mask !== '' && !plainMask.test(mask);
}

export function modifyShadowColor(color: RGBAColor, theme: ThemeRecord): string {
  return modifyBackgroundColor(color, theme);
}

/** Takes a value of any number of layers. */
export function getShadowModifier(value: string): string | CSSValueModifier<string> {
  return getContainedColorsModifier(value, modifyShadowColor) ?? value;
}

export function modifyGradientColor(color: RGBAColor, theme: ThemeRecord): string {
  return modifyBackgroundColor(color, theme);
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
