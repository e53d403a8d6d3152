// What custom properties are used for, and how their themed companions are called.
import { PROPERTY_PREFIX } from '../marks.ts';
import type { ColorRole } from '../types.ts';

export const VAR_TYPE_BG_COLOR = 1;
const VAR_TYPE_TEXT_COLOR = 2;
const VAR_TYPE_BORDER_COLOR = 4;
export const VAR_TYPE_BG_IMG = 8;
const VAR_TYPE_SHADOW_COLOR = 16;
const VAR_TYPE_LINE_COLOR = 32;

export const ANY_COLOR_TYPE =
  VAR_TYPE_BG_COLOR |
  VAR_TYPE_TEXT_COLOR |
  VAR_TYPE_BORDER_COLOR |
  VAR_TYPE_SHADOW_COLOR |
  VAR_TYPE_LINE_COLOR;

export interface ColorRoleRules {
  type: number;
  /** The companion of `--name` in this role is this prefix and `--name`. */
  prefix: string;
}

export const colorRoles: Record<ColorRole, ColorRoleRules> = {
  background: { type: VAR_TYPE_BG_COLOR, prefix: `${PROPERTY_PREFIX}bg` },
  text: { type: VAR_TYPE_TEXT_COLOR, prefix: `${PROPERTY_PREFIX}text` },
  border: { type: VAR_TYPE_BORDER_COLOR, prefix: `${PROPERTY_PREFIX}border` },
  shadow: { type: VAR_TYPE_SHADOW_COLOR, prefix: `${PROPERTY_PREFIX}shadow` },
  line: { type: VAR_TYPE_LINE_COLOR, prefix: `${PROPERTY_PREFIX}line` },
};

export const BG_IMG_PREFIX = `${PROPERTY_PREFIX}bgimg`;

/** Without a valid value they take the colour of the text around them, or black. */
const textColorProps = new Set([
  'color',
  'caret-color',
  '-webkit-text-fill-color',
  'fill',
  'stroke',
]);

export function isTextColorProperty(property: string): boolean {
  return textColorProps.has(property);
}
