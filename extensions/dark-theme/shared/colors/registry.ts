// The colours that a page shows in a themed form, each under a custom property. A theme that changes
// only its colours rewrites those properties and leaves the page's rules alone.
import { rgbToHexString, toHexPair } from './format.ts';
import { parseColorWithCache } from './parse.ts';
import type { RGBAColor, RGBColor } from './parse.ts';

export type ColorRole = 'background' | 'text' | 'border';

interface RegisteredVariable {
  /** Such as "--noctilumen-background-ffffff". */
  variable: string;
  value: string;
}

interface RegisteredColor extends Partial<Record<ColorRole, RegisteredVariable>> {
  parsed: RGBAColor;
}

export type ColorPalette = Record<ColorRole, RGBAColor[]>;

export type VariableWriter = (variable: string, value: string) => void;

const roles: readonly ColorRole[] = ['background', 'text', 'border'];
const registeredColors = new Map<string, RegisteredColor>();
let writeVariable: VariableWriter | null = null;

/** `writer` gets every registered property at once, and later ones as they come. */
export function setVariableWriter(writer: VariableWriter | null): void {
  writeVariable = writer;
  if (!writer) return;
  for (const color of registeredColors.values()) {
    for (const role of roles) {
      const registered = color[role];
      if (registered) writer(registered.variable, registered.value);
    }
  }
}

/** The text that refers to the colour's property, whatever theme gave its value. */
export function getRegisteredColor(role: ColorRole, color: RGBColor): string | null {
  const registered = registeredColors.get(getKey(color))?.[role];
  return registered ? getReference(registered) : null;
}

export function registerColor(role: ColorRole, color: RGBColor, value: string): string {
  const key = getKey(color);
  let entry = registeredColors.get(key);
  if (!entry) {
    entry = { parsed: parseColorWithCache(key)! };
    registeredColors.set(key, entry);
  }
  const registered = { variable: `--noctilumen-${role}-${key.slice(1)}`, value };
  entry[role] = registered;
  writeVariable?.(registered.variable, value);
  return getReference(registered);
}

/** The page's own colours by the role in which they were registered. */
export function getColorPalette(): ColorPalette {
  const palette: ColorPalette = { background: [], text: [], border: [] };
  for (const color of registeredColors.values()) {
    for (const role of roles) {
      if (color[role]) palette[role].push(color.parsed);
    }
  }
  return palette;
}

/** Properties that were written already stay in their sheet. */
export function clearColorPalette(): void {
  registeredColors.clear();
}

/** Alpha counts, or a translucent layer and an opaque one of the same colour would share a value. */
function getKey(color: RGBColor): string {
  const alpha = Math.round((color.a ?? 1) * 255);
  return alpha < 255 ? rgbToHexString(color) + toHexPair(alpha) : rgbToHexString(color);
}

function getReference({ variable, value }: RegisteredVariable): string {
  return `var(${variable}, ${value})`;
}
