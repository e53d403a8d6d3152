// Pages turn black icons white by a filter where they stand on a dark ground. The theme has made all of
// them light already, and the filter would turn them back. So rules that show an image set a mark, as do
// those that filter what they have coloured, and inversions hold only where it is missing:
//
//   filter: invert(1) blur(1px)   ->   filter: var(--noctilumen-icon, invert(1)) blur(1px)
import { PROPERTY_PREFIX } from '../marks.ts';
import type { CSSValueModifier } from '../types.ts';
import { getValueTokens } from '../values/value-tokens.ts';
import { blackensIcons, leavesBlackDark } from './blackened-icons.ts';

/** Empty where it is set, and not inherited: a picture within such an element keeps its filter. */
export const ICON_MARK = `${PROPERTY_PREFIX}icon`;

const textColor = /[{;] color: /;

export function setsTextColor(ruleText: string): boolean {
  return textColor.test(ruleText);
}

/** Whether a filter, or a part of one, makes light icons dark. */
export function invertsIcons(value: string): boolean {
  return blackensIcons(value) ? leavesBlackDark(value) : value.includes('invert(');
}

/** `holdsInversion` knows what the custom properties of the page hold. */
export function getFilterModifier(
  value: string,
  holdsInversion: (token: string) => boolean = () => false,
): CSSValueModifier<string> {
  return ({ mode }) => (mode === 1 ? limitInversion(value, holdsInversion) : value);
}

/** Made for black icons, it would dye light ones. */
const tint = /^(?:sepia|saturate|hue-rotate)\(/;

function limitInversion(value: string, holdsInversion: (token: string) => boolean): string {
  const isTinted = blackensIcons(value);
  let result = '';
  let position = 0;
  for (const { text, offset } of getValueTokens(value)) {
    const isForDarkIcons =
      invertsIcons(text) || holdsInversion(text) || (isTinted && tint.test(text));
    result +=
      value.slice(position, offset) + (isForDarkIcons ? `var(${ICON_MARK}, ${text})` : text);
    position = offset + text.length;
  }
  return result + value.slice(position);
}
