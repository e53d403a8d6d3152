import { parseColorWithCache } from '../../../shared/colors/parse.ts';
import type { ThemeRecord } from '../../../shared/settings.ts';
import { getModifiableCSSDeclaration } from '../source/declaration-modifier.ts';
import type { DeclarationSource, RenderContext } from '../types.ts';
import { variablesStore } from '../variables/custom-properties.ts';
import { getGroundName, getOwnName, type Paint } from './paints.ts';
import { getTone } from './tones.ts';

interface PaintCopy {
  property: string;
  value: string;
}

/** Gives what has to stand beside a themed paint. */
export function getPaintCopies(
  paint: Paint,
  value: string,
  rule: DeclarationSource,
  context: RenderContext,
  theme: ThemeRecord,
): PaintCopy[] {
  const ground = getModifiableCSSDeclaration(
    paint === 'stroke' && isPaleBlue(value) ? 'color' : 'background-color',
    value,
    rule,
    variablesStore,
    context,
  );
  const themed = typeof ground?.value === 'function' ? ground.value(theme) : ground?.value;
  return [
    { property: getOwnName(paint), value },
    { property: getGroundName(paint), value: typeof themed === 'string' ? themed : 'initial' },
  ];
}

/** Grids are nearly grey. */
const SMALLEST_TINT = 40;

/** A line of a chart would turn grey as a ground, and could hardly be seen. */
function isPaleBlue(value: string): boolean {
  const color = parseColorWithCache(value);
  if (!color || getTone(color) !== 'light') return false;
  return color.b - Math.min(color.r, color.g) >= SMALLEST_TINT;
}
