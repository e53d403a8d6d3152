import { colorModifiers } from './color-modifiers.ts';
import { getContainedColorsModifier } from './contained-colors.ts';
import type { CSSValueModifier, ColorRole } from '../types.ts';
import { getValueTokens } from './value-tokens.ts';

export interface GradientMatch {
  typeGradient: string;
  /** What stands between the parentheses. */
  match: string;
  /** Where the function's name begins. */
  index: number;
}

const gradientFunction = /^((?:-webkit-|-moz-)?(?:repeating-)?(?:linear|radial|conic)-gradient)\(/i;

/** The gradients among the layers of a value. */
export function parseGradient(value: string): GradientMatch[] {
  // Images in a value can be long.
  if (!/-gradient\(/i.test(value)) return [];
  const gradients: GradientMatch[] = [];
  for (const { text, offset } of getValueTokens(value)) {
    const typeGradient = gradientFunction.exec(text)?.[1];
    if (!typeGradient || !text.endsWith(')')) continue;
    gradients.push({
      typeGradient,
      match: text.slice(typeGradient.length + 1, -1),
      index: offset,
    });
  }
  return gradients;
}

/** Changes the colours of all stops. */
export function getGradientModifier(
  { typeGradient, match }: GradientMatch,
  role: ColorRole,
): CSSValueModifier<string> {
  const modifyStops = getContainedColorsModifier(match, colorModifiers[role]);
  return (theme) => `${typeGradient}(${modifyStops?.(theme) ?? match})`;
}
