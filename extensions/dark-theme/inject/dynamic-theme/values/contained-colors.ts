// Colours that stand among other things, as in a shadow or between the stops of a gradient.
import { parseColorWithCache } from '../../../shared/colors/parse.ts';
import type { RGBAColor } from '../../../shared/colors/parse.ts';
import type { ThemeRecord } from '../../../shared/settings.ts';
import type { CSSValueModifier } from '../types.ts';
import { getValueTokens } from './value-tokens.ts';

/** Numbers, addresses and references are no colours, but it would take long to find out. */
const colorStart = /^(?:#|(?!(?:calc|url|var)\()[a-z])/i;

/** Null for a token that is no colour by itself. */
export function parseColorToken(token: string): RGBAColor | null {
  return colorStart.test(token) ? parseColorWithCache(token) : null;
}

/** Changes the colours of a value and keeps every other character; null when it has no colour. */
export function getContainedColorsModifier(
  value: string,
  modifyColor: (color: RGBAColor, theme: ThemeRecord) => string,
): CSSValueModifier<string> | null {
  const pieces: Array<string | ((theme: ThemeRecord) => string)> = [];
  let position = 0;
  for (const { text, offset } of getValueTokens(value)) {
    const color = parseColorToken(text);
    if (!color) continue;
    pieces.push(value.slice(position, offset), (theme) => modifyColor(color, theme));
    position = offset + text.length;
  }
  if (pieces.length === 0) return null;
  pieces.push(value.slice(position));
  return (theme) =>
    pieces.map((piece) => (typeof piece === 'string' ? piece : piece(theme))).join('');
}
