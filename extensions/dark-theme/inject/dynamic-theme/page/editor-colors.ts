// What a user edits gets no marks, so rules find its elements by the attributes that hold their
// colours. They stand in one sheet that the document and all shadow roots adopt.
import { getShownName, clearEditorGrounds } from '../drawings/editor-grounds.ts';
import { isPaint } from '../drawings/paints.ts';
import { PROPERTY_PREFIX } from '../marks.ts';
import { createOwnAdoptedSheet, writeOwnAdoptedSheet } from '../sheets/own-sheets.ts';
import { INLINE_STYLE_ATTRS } from './inline-colors.ts';
import { getInlineName, overridesByMark } from './inline-override-table.ts';

/** Somebody who tries many colours leaves many rules behind. */
const MAX_RULES = 1000;

const INLINE_PREFIX = getInlineName(PROPERTY_PREFIX);

export const editorColorsSheet = createOwnAdoptedSheet();

/** By selector, the oldest first. */
const rules = new Map<string, CSSStyleRule>();

/** Themes all elements that carry the same colours as this one; properties are those of the marks. */
export function writeEditorColors(element: Element, properties: ReadonlyMap<string, string>): void {
  const selector = getSelector(element);
  const text = Array.from(properties, formatDeclaration).join(' ');
  const rule = rules.get(selector) ?? (text ? addRule(selector) : null);
  if (rule && rule.style.cssText !== text) rule.style.cssText = text;
}

function formatDeclaration([name, value]: readonly [string, string]): string {
  const property = overridesByMark.get(name)?.cssProp;
  if (!property) return `${name.replace(INLINE_PREFIX, PROPERTY_PREFIX)}: ${value} !important;`;
  const color = isPaint(property) ? `var(${getShownName(property)}, ${value})` : value;
  return `${property}: ${color} !important;`;
}

function getSelector(element: Element): string {
  const attributes = INLINE_STYLE_ATTRS.flatMap((name) => {
    const value = element.getAttribute(name);
    return value === null ? [] : [`[${name}="${CSS.escape(value)}"]`];
  });
  return CSS.escape(element.localName) + attributes.join('');
}

function addRule(selector: string): CSSStyleRule {
  const [oldest] = rules.keys();
  // The first rule marks the sheet as ours.
  if (oldest !== undefined && rules.size >= MAX_RULES) {
    editorColorsSheet.deleteRule(1);
    rules.delete(oldest);
  }
  const index = editorColorsSheet.insertRule(`${selector} {}`, editorColorsSheet.cssRules.length);
  const rule = editorColorsSheet.cssRules[index] as CSSStyleRule;
  rules.set(selector, rule);
  return rule;
}

export function clearEditorColors(): void {
  clearEditorGrounds();
  if (rules.size === 0) return;
  rules.clear();
  writeOwnAdoptedSheet(editorColorsSheet, '');
}
