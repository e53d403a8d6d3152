// Once a longhand is set anew, the browser no longer tells what a shorthand holds that refers to a
// custom property:
//
//   background: var(--brand); background-size: cover   ->   background-color: ; background-size: cover;
//
// So those shorthands come from the text of the sheet, which is searched once for all its rules, and from
// what the page's scripts have written into it.
import { type StyleRule, visitCSSRule } from '../../dom/css-rules.ts';
import { askPageWorld } from '../../dom/page-world.ts';
import { removeCSSComments } from '../../../shared/css-text.ts';
import { PageEvent } from '../marks.ts';
import { iterateDeclarationTexts } from './declaration-text.ts';
import { getPreludes } from './group-preludes.ts';
import { hidesDeclarations } from './hiding-rules.ts';
import type { ReadDeclaration } from './rule-declarations.ts';
import { getSheetText } from './sheet-texts.ts';
import { isShorthand } from './shorthands.ts';

/** By selector and declarations, as the browser writes them. */
type ShorthandIndex = Map<string, readonly ReadDeclaration[]>;

const indexes = new WeakMap<CSSStyleSheet, ShorthandIndex>();
const loads = new Set<Promise<void>>();

/** Gives them in their order; nothing when the text does not have the rule, or not yet. */
export function findHiddenShorthands(rule: StyleRule): readonly ReadDeclaration[] | null {
  const { parentStyleSheet: sheet } = rule;
  if (!sheet) return null;
  const index = indexes.get(sheet) ?? createIndex(sheet);
  addGivenRules(sheet, index);
  return index.get(getKey(rule)) ?? null;
}

/** Settles once all texts are there that were missing until now, if any. */
export function getTextLoads(): Promise<unknown> | null {
  return loads.size > 0 ? Promise.all(loads) : null;
}

function createIndex(sheet: CSSStyleSheet): ShorthandIndex {
  const text = getSheetText(sheet);
  const index: ShorthandIndex = new Map();
  indexes.set(sheet, index);
  if (typeof text === 'string') {
    addShorthands(index, text);
  } else {
    const load = text
      .then((loaded) => addShorthands(index, loaded))
      // Without its text the sheet is themed by what the browser tells.
      .catch(() => {})
      .finally(() => loads.delete(load));
    loads.add(load);
  }
  return index;
}

/** With what stands around the rule: on wider screens, or in another layer, the same can hold other values. */
function getKey({ selectorText, style, parentRule }: StyleRule): string {
  let key = `${selectorText}{${style.cssText}`;
  for (let outer = parentRule; outer; outer = outer.parentRule) {
    key = `${getPreludes(outer).join('')}{${key}`;
  }
  return key;
}

/** A sheet is asked for once in a task, however many of its rules hide something. */
const askedSheets = new Set<CSSStyleSheet>();

function addGivenRules(sheet: CSSStyleSheet, index: ShorthandIndex): void {
  if (askedSheets.has(sheet)) return;
  if (askedSheets.size === 0) queueMicrotask(() => askedSheets.clear());
  askedSheets.add(sheet);
  const text = askPageWorld(PageEvent.takeGivenTexts, PageEvent.givenTexts, sheet);
  if (typeof text === 'string') addShorthands(index, text);
}

function addShorthands(index: ShorthandIndex, text: string): void {
  const sheet = new CSSStyleSheet();
  for (const { preludes, body } of findRules(text)) {
    const rule = parseRule(sheet, preludes, body);
    if (rule) index.set(getKey(rule), readShorthands(body));
  }
}

/** The browser itself says how it writes a rule. */
function parseRule(
  sheet: CSSStyleSheet,
  preludes: readonly string[],
  body: string,
): StyleRule | null {
  try {
    sheet.insertRule(`${preludes.join('{')}{${body}${'}'.repeat(preludes.length)}`);
  } catch {
    // It names a name space of its sheet, for one.
    return null;
  }
  let innermost: StyleRule | null = null;
  visitCSSRule(sheet.cssRules[0]!, {
    onStyleRule(rule) {
      innermost = rule;
      return true;
    },
  });
  return innermost;
}

function readShorthands(body: string): ReadDeclaration[] {
  const shorthands: ReadDeclaration[] = [];
  iterateDeclarationTexts(removeCSSComments(body), isShorthand, (property, text, isImportant) => {
    if (!text.includes('var(')) return;
    const value = text.replace(/!\s*important$/i, '').trimEnd();
    shorthands.push({ property, value, important: isImportant || value !== text });
  });
  return shorthands;
}

interface RuleText {
  /** What stands before the braces of the rule and of all around it, the outermost first. */
  preludes: readonly string[];
  /** Declarations without a nested rule among them. */
  body: string;
}

/** Braces in strings, comments and escaped names open nothing. */
const braces = /\\[^]|\/\*[^]*?(?:\*\/|$)|(["'])(?:\\[^]|[^\\\n])*?\1|[{}]/g;

/** Finds the rules in which the browser hides something. */
function findRules(text: string): RuleText[] {
  const rules: RuleText[] = [];
  const preludes: string[] = [];
  let start = 0;
  for (const { 0: token, index: end } of text.matchAll(braces)) {
    if (token !== '{' && token !== '}') continue;
    const stretch = text.slice(start, end);
    start = end + 1;
    if (preludes.length > 0) {
      const body = token === '{' ? stretch.slice(0, stretch.lastIndexOf(';') + 1) : stretch;
      if (hidesDeclarations(body)) rules.push({ preludes: preludes.map(readPrelude), body });
    }
    if (token === '{') preludes.push(stretch);
    else preludes.pop();
  }
  return rules;
}

/** Declarations, imports and comments can stand before it. */
function readPrelude(text: string): string {
  return removeCSSComments(text).replace(/^[^]*;/, '');
}
