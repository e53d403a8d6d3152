// What a declaration takes the custom properties for, to which its value refers.
import {
  modifyBackgroundColor,
  modifyBorderColor,
  modifyForegroundColor,
} from '../../../shared/colors/modify.ts';
import type { RGBAColor } from '../../../shared/colors/parse.ts';
import type { ThemeRecord } from '../../../shared/settings.ts';
import { isMasked } from '../values/color-modifiers.ts';
import { PROPERTY_PREFIX } from '../marks.ts';
import type { ColorRole, DeclarationSource } from '../types.ts';

export const VAR_TYPE_BG_COLOR = 1;
export const VAR_TYPE_TEXT_COLOR = 2;
export const VAR_TYPE_BORDER_COLOR = 4;
export const VAR_TYPE_BG_IMG = 8;

export const ANY_COLOR_TYPE = VAR_TYPE_BG_COLOR | VAR_TYPE_TEXT_COLOR | VAR_TYPE_BORDER_COLOR;

export interface ColorRoleRules {
  type: number;
  /** The companion of `--name` in this role is this prefix and `--name`. */
  prefix: string;
  modifyColor: (color: RGBAColor, theme: ThemeRecord) => string;
}

export const colorRoles: Record<ColorRole, ColorRoleRules> = {
  background: {
    type: VAR_TYPE_BG_COLOR,
    prefix: `${PROPERTY_PREFIX}bg`,
    modifyColor: modifyBackgroundColor,
  },
  text: {
    type: VAR_TYPE_TEXT_COLOR,
    prefix: `${PROPERTY_PREFIX}text`,
    modifyColor: modifyForegroundColor,
  },
  border: {
    type: VAR_TYPE_BORDER_COLOR,
    prefix: `${PROPERTY_PREFIX}border`,
    modifyColor: modifyBorderColor,
  },
};

export const BG_IMG_PREFIX = `${PROPERTY_PREFIX}bgimg`;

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

/** Lines drawn with the text. */
const textLines = /^(?:text-decoration|text-emphasis|column-rule|-webkit-text-stroke)(?:-color)?$/;

/** Parts of borders and outlines that have no colour. */
const lineShapes = /-(?:width|style|radius|spacing|offset|collapse)$|^border-image/;

/** "layers" holds colours, gradients and images alike. Nothing for a value without colours. */
export function getVariableUse(
  property: string,
  rule: DeclarationSource,
): ColorRole | 'layers' | null {
  switch (property) {
    case 'background-color':
      return isMasked(rule) ? 'text' : 'background';
    case 'background':
      return isMasked(rule) ? 'text' : 'layers';
    case 'background-image':
      return 'layers';
    case 'box-shadow':
    case 'text-shadow':
      return 'background';
    default:
      if (isTextColorProperty(property) || textLines.test(property)) return 'text';
      return /^(?:border|outline)/.test(property) && !lineShapes.test(property) ? 'border' : null;
  }
}
