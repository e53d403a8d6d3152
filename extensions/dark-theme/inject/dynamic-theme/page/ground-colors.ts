// To ask the browser for the page's own colours, all of ours have to go for a moment, which makes it
// restyle the whole page three times. Mostly the rules that the theme has read tell enough.
import { getSRGBLightness, parseColorWithCache } from '../../../shared/colors/parse.ts';
import { isSystemDarkModeEnabled } from '../../../shared/system-color-scheme.ts';
import { getFullSelector } from '../../dom/css-rules.ts';
import { MODE_ATTRIBUTE } from '../marks.ts';
import { readRules } from '../sheets/css-loader.ts';
import { isOwnAdoptedSheet, isOwnSheet } from '../sheets/own-sheets.ts';
import { WEB_FONTS_ORIGIN } from '../sheets/style-source.ts';
import type { SourceRule } from '../source/source-rules.ts';
import { getKnownRules } from '../source/source-sheet.ts';
import { isCopiedKeyword } from '../values/color-modifiers.ts';

const INLINE_COLORS_SELECTOR = '[bgcolor], [style*="background"], [style*="color"]';

/** Says no only where the page surely gives neither its root nor its body the colours of a dark one. */
export function canGroundBeDark(): boolean {
  const { documentElement: root } = document;
  const grounds = Array.from(document.querySelectorAll(':root, :root > body'));
  // Other engines read no rules.
  if (root.getAttribute(MODE_ATTRIBUTE) !== 'dynamic') return true;
  if (grounds.some((element) => element.matches(INLINE_COLORS_SELECTOR))) return true;
  if (getComputedStyle(root).filter.includes('invert(')) return true;
  const sheets = [
    ...Array.from(document.styleSheets).filter((sheet) => !isOwnSheet(sheet)),
    ...document.adoptedStyleSheets.filter((sheet) => !isOwnAdoptedSheet(sheet)),
  ].filter(({ disabled, media }) => !disabled && matchMedia(media.mediaText).matches);
  return sheets.some((sheet) => {
    if (sheet.href?.startsWith(WEB_FONTS_ORIGIN)) return false;
    const list = readRules(sheet);
    const rules = list && getKnownRules(list);
    return !rules || rules.some((rule) => grounds.some((element) => darkens(rule, element)));
  });
}

function darkens(rule: SourceRule, element: Element): boolean {
  const suspects = rule.reading.declarations.filter(({ property, value }) =>
    isDark(property, value),
  );
  return (
    suspects.length > 0 &&
    element.matches(`:is(${getFullSelector(rule)})`) &&
    rule.groups.every(isMet) &&
    suspects.some(({ property, value }) => isDark(property, resolveVariable(value, element)))
  );
}

function isMet(group: string): boolean {
  return !group.startsWith('@media ') || matchMedia(group.slice('@media '.length)).matches;
}

/** Custom properties of the page are what they were without the theme. */
function resolveVariable(value: string, element: Element): string {
  const name = /^var\((--[^,()]+)\)$/.exec(value)?.[1];
  return name ? getComputedStyle(element).getPropertyValue(name).trim() : value;
}

/** Whether a dark page can have such a ground or text, as one can with whatever is no plain colour. */
function isDark(property: string, value: string): boolean {
  if (property === 'color-scheme') {
    return value.includes('dark') && (!value.includes('light') || isSystemDarkModeEnabled());
  }
  const isText = property === 'color';
  if (!isText && property !== 'background-color' && property !== 'background') return false;
  if (isCopiedKeyword(value)) return false;
  const color = parseColorWithCache(value);
  if (!color) return true;
  const isLight = getSRGBLightness(color.r, color.g, color.b) > 0.5;
  return isText ? isLight : !isLight && color.a > 0;
}
