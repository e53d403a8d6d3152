import type { ThemeRecord } from '../settings.ts';

/** Code, and icons that are drawn as letters of a font of their own. */
const excludedSelectors = [
  'pre',
  'pre *',
  'code',
  '[aria-hidden="true"]',
  '[class*="fa-"]',
  '.fa',
  '.fab',
  '.fad',
  '.fal',
  '.far',
  '.fas',
  '.fass',
  '.fasr',
  '.fat',
  '.icofont',
  '[style*="font-"]',
  '[class*="icon"]',
  '[class*="Icon"]',
  '[class*="symbol"]',
  '[class*="Symbol"]',
  '.glyphicon',
  '[class*="material-symbol"]',
  '[class*="material-icon"]',
  'mu',
  '[class*="mu-"]',
  '.typcn',
  '[class*="vjs-"]',
];

type TextSettings = Pick<ThemeRecord, 'useFont' | 'fontFamily' | 'textStroke'>;

/** The rule for the theme's font and text outline; empty when the theme sets neither. */
export function createTextStyle({ useFont, fontFamily, textStroke }: TextSettings): string {
  const lines = [`*:not(${excludedSelectors.join(', ')}) {`];
  const family = keepWithinDeclaration(fontFamily);
  if (useFont && family) lines.push(`  font-family: ${family} !important;`);
  if (textStroke > 0) {
    lines.push(`  -webkit-text-stroke: ${textStroke}px !important;`);
    lines.push(`  text-stroke: ${textStroke}px !important;`);
  }
  lines.push('}');
  return lines.join('\n');
}

/**
 * Settings can be imported, and this one goes into the CSS of every page: nothing in it may end the
 * declaration and begin another.
 */
function keepWithinDeclaration(value: string): string {
  return value.split(/[;{}([<@\\\n\r\f]|\/\*/, 1)[0]!.trim();
}
