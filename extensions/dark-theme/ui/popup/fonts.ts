import { m } from '../tessaline/index.ts';
import type { Child } from '../tessaline/index.ts';

const genericFamilies = ['serif', 'sans-serif', 'monospace', 'cursive', 'fantasy', 'system-ui'];

interface FontSettings {
  getFontList: () => Promise<{ fontId: string }[]>;
}

/** Firefox doesn't tell which fonts are installed. */
export async function getFontList(): Promise<string[]> {
  const { fontSettings } = browser as { fontSettings?: FontSettings };
  if (!fontSettings) return genericFamilies;
  return (await fontSettings.getFontList()).map(({ fontId }) => fontId);
}

/** For a `Select`: each name in its own font. */
export function drawFontOptions(fonts: string[]): Record<string, Child> {
  return Object.fromEntries(
    fonts.map((font) => [font, m('span', { style: { 'font-family': font } }, font)]),
  );
}
