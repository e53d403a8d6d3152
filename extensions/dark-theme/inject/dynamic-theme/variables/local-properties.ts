// Pages can register custom properties that elements don't inherit ("@property" with "inherits: false").
// Nor must an element inherit the themed companions of such a property.
import { INK_FILTER } from '../source/gradient-text.ts';
import { ICON_MARK } from '../source/icon-filters.ts';
import { BG_IMG_PREFIX, colorRoles } from './var-roles.ts';

const companionPrefixes = [...Object.values(colorRoles).map(({ prefix }) => prefix), BG_IMG_PREFIX];

/** Sheets are read once, so the names are kept when the theme leaves the page. */
const localProperties = new Set<string>();

let sheet: CSSStyleSheet | null = null;

export function addLocalProperty(name: string): void {
  if (localProperties.has(name)) return;
  localProperties.add(name);
  registerCompanions(name);
}

/** Registers all companions in `newSheet`, and in no other from now on. */
export function setLocalPropertiesSheet(newSheet: CSSStyleSheet | null): void {
  if (newSheet === sheet) return;
  sheet = newSheet;
  register(ICON_MARK);
  register(INK_FILTER);
  localProperties.forEach(registerCompanions);
}

function registerCompanions(name: string): void {
  for (const prefix of companionPrefixes) register(prefix + name);
}

function register(name: string): void {
  const rule = `@property ${name} { syntax: "*"; inherits: false; }`;
  sheet?.insertRule(rule, sheet.cssRules.length);
}
