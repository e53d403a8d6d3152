// Colours that custom properties have where nothing sets them ("@property" with "initial-value"). No rule
// defines their themed companions.
import type { RGBAColor } from '../../../shared/colors/parse.ts';
import { parseColorToken } from '../values/contained-colors.ts';

/** Sheets are read once, so they are kept when the theme leaves the page. */
const initialColors = new Map<string, RGBAColor>();

export function addInitialValue(name: string, value: string | null): void {
  const color = value && parseColorToken(value.trim());
  if (color) initialColors.set(name, color);
}

export function getInitialColor(name: string): RGBAColor | undefined {
  return initialColors.get(name);
}
