/*
 * Splits a shadow value once into fixed text and colours, and gives a function that joins them
 * again with the colours changed for a theme. A value without colours comes back as it is.
 */
import { parseColorWithCache } from '../../shared/colors/parse.ts';
import type { ThemeRecord } from '../../shared/settings.ts';
import { modifyShadowColor } from './color-modifiers.ts';
import type { CSSValueModifier } from './types.ts';
import { getValueTokens } from './value-tokens.ts';

/** Changes the colours of all layers and keeps every other character. */
export function getShadowModifier(value: string): string | CSSValueModifier<string> {
  const pieces: Array<string | ((theme: ThemeRecord) => string)> = [];
  let position = 0;
  for (const { text, offset } of getValueTokens(value)) {
    const color = /^[#a-z]/i.test(text) ? parseColorWithCache(text) : null;
    if (!color) continue;
    // For "0 0 2px red" this adds the text "0 0 2px " and a function for red.
    pieces.push(value.slice(position, offset), (theme) => modifyShadowColor(color, theme));
    position = offset + text.length;
  }
  if (pieces.length === 0) return value;
  pieces.push(value.slice(position));
  return (theme) =>
    pieces.map((piece) => (typeof piece === 'string' ? piece : piece(theme))).join('');
}
