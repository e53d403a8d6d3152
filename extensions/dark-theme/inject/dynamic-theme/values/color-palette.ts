// The page side of the colour registry (`shared/colors/registry.ts`): every registered colour can be a
// custom property of the root element, so that new colour settings need no rule to be written again.
// Until then the rules' own fallbacks show, since each new property makes the browser restyle the page.
import {
  modifyBackgroundColor,
  modifyBorderColor,
  modifyForegroundColor,
} from '../../../shared/colors/modify.ts';
import {
  clearColorPalette,
  getColorPalette,
  setVariableWriter,
} from '../../../shared/colors/registry.ts';
import type { ThemeRecord } from '../../../shared/settings.ts';
import { isStyleRule } from '../../dom/css-rules.ts';
import { getColorFormulas, writeLiveColor } from './color-formulas.ts';
import type { ColorRole } from '../types.ts';

let recoloredTheme: ThemeRecord | null = null;

let variablesSheet: CSSStyleSheet | null = null;

/** Whose formulas the page has. Most pages need none. */
let formulaTheme: ThemeRecord | null = null;

/** Takes the sheet whose first rule holds the palette, and restores there what it needs. */
export function registerVariablesSheet(sheet: CSSStyleSheet): void {
  variablesSheet = sheet;
  if (recoloredTheme) writePalette();
  if (formulaTheme) writeFormulas(formulaTheme);
}

/** Writes what is registered, and whatever joins it later. */
function writePalette(): void {
  const style = getVariablesStyle();
  setVariableWriter(style && ((variable, value) => style.setProperty(variable, value)));
}

function getVariablesStyle(): CSSStyleDeclaration | null {
  const rule = variablesSheet?.cssRules[0];
  return isStyleRule(rule) ? rule.style : null;
}

/** Themes a colour that only the browser knows, since it refers to custom properties. */
export function modifyLiveColor(color: string, role: ColorRole, theme: ThemeRecord): string {
  const latest = getLatestColors(theme);
  if (formulaTheme !== latest) writeFormulas(latest);
  return writeLiveColor(color, role);
}

function writeFormulas(theme: ThemeRecord): void {
  formulaTheme = theme;
  const style = getVariablesStyle();
  for (const [name, formula] of getColorFormulas(theme)) style?.setProperty(name, formula);
}

export function releaseVariablesSheet(): void {
  variablesSheet = null;
  formulaTheme = null;
  setVariableWriter(null);
  clearPalette();
}

/** A registered colour keeps its value, so a theme that is written in full begins without any. */
export function clearPalette(): void {
  clearColorPalette();
  recoloredTheme = null;
}

/** Gives every colour of the page its value under a theme of the same mode; no rule is rebuilt. */
export function recolorPalette(theme: ThemeRecord): void {
  const { background, text, border } = getColorPalette();
  clearColorPalette();
  recoloredTheme = theme;
  writePalette();
  if (formulaTheme) writeFormulas(theme);
  for (const color of background) modifyBackgroundColor(color, theme);
  for (const color of text) modifyForegroundColor(color, theme);
  for (const color of border) modifyBorderColor(color, theme);
}

/** For values that are worked out long after their rule was rendered under `theme`. */
export function getLatestColors(theme: ThemeRecord): ThemeRecord {
  return recoloredTheme ?? theme;
}
