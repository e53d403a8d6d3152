// Once a longhand is set anew, the browser no longer tells what a shorthand holds that refers to a
// custom property:
//
//   background: var(--brand); background-size: cover   ->   background-color: ; background-size: cover;
//
// So those shorthands come from the text of the sheet, which is searched once for all its rules.
import { isStyleRule, type StyleRule } from '../../dom/css-rules.ts';
import { removeCSSComments } from '../../../shared/css-text.ts';
import { iterateDeclarationTexts } from './declaration-text.ts';
import type { ReadDeclaration } from './rule-declarations.ts';
import { getSheetText } from './sheet-texts.ts';
import { isShorthand } from './shorthands.ts';

/** By selector and declarations, as the browser writes them. */
type ShorthandIndex = ReadonlyMap<string, readonly ReadDeclaration[]>;

const indexes = new WeakMap<CSSStyleSheet, ShorthandIndex>();
const noShorthands: ShorthandIndex = new Map();
const loads = new Set<Promise<void>>();

/** Gives them in their order; nothing when the text does not have the rule, or not yet. */
export function findHiddenShorthands(rule: StyleRule): readonly ReadDeclaration[] | null {
  const { parentStyleSheet: sheet } = rule;
  if (!sheet) return null;
  const index = indexes.get(sheet) ?? createIndex(sheet);
  return index.get(getKey(rule)) ?? null;
}

/** Settles once all texts are there that were missing until now, if any. */
export function getTextLoads(): Promise<unknown> | null {
  return loads.size > 0 ? Promise.all(loads) : null;
}

function createIndex(sheet: CSSStyleSheet): ShorthandIndex {
  const text = getSheetText(sheet);
  const index = typeof text === 'string' ? indexShorthands(text) : noShorthands;
  indexes.set(sheet, index);
  if (typeof text !== 'string') {
    const load = text
      .then((loaded) => void indexes.set(sheet, indexShorthands(loaded)))
      // Without its text the sheet is themed by what the browser tells.
      .catch(() => {})
      .finally(() => loads.delete(load));
    loads.add(load);
  }
  return index;
}

/** The browser writes the sign into every nested selector, and the page mostly does not. */
const nestingSign = /(^|, )& /g;

function getKey(rule: Pick<StyleRule, 'selectorText' | 'style' | 'parentRule'>): string {
  return `${getOwnSelector(rule).replace(nestingSign, '$1')}{${rule.style.cssText}`;
}

/** Declarations in a group within a rule are those of the rule. */
function getOwnSelector({
  selectorText,
  parentRule,
}: Pick<StyleRule, 'selectorText' | 'parentRule'>): string {
  if (selectorText !== '&') return selectorText;
  let owner = parentRule;
  while (owner && !isStyleRule(owner)) owner = owner.parentRule;
  return owner?.selectorText ?? selectorText;
}

function indexShorthands(text: string): ShorthandIndex {
  const index = new Map<string, readonly ReadDeclaration[]>();
  // The browser itself says how it writes a rule.
  const sheet = new CSSStyleSheet();
  for (const { selector, body } of findRules(text)) {
    try {
      sheet.insertRule(`${selector}{${body}}`);
    } catch {
      // It names a name space of its sheet, for one.
      continue;
    }
    const rule = sheet.cssRules[0];
    if (isStyleRule(rule)) index.set(getKey(rule), readShorthands(body));
  }
  return index;
}

function readShorthands(body: string): ReadDeclaration[] {
  const shorthands: ReadDeclaration[] = [];
  iterateDeclarationTexts(removeCSSComments(body), isShorthand, (property, text) => {
    if (!text.includes('var(')) return;
    const value = text.replace(/\s*!\s*important$/i, '');
    shorthands.push({ property, value, important: value !== text });
  });
  return shorthands;
}

/** A shorthand with a reference, and a longhand behind it. */
const hidingDeclarations =
  /(?:^|[;\s/])(background|border|outline|column-rule|list-style|text-decoration|text-emphasis|-webkit-text-stroke)[-a-z]*\s*:(?=[^;]*?var\()[^;]*;[^]*?\b\1-(?!radius)[-a-z]+\s*:/;

/** No real rule without an image in it is as long, and the search would take the square of its length. */
const MAX_BODY_LENGTH = 10_000;

interface RuleText {
  selector: string;
  /** Declarations without a nested rule among them. */
  body: string;
}

/** Finds the rules in which the browser hides something. Braces in strings make it miss one at most. */
function findRules(text: string): RuleText[] {
  const rules: RuleText[] = [];
  /** What stands before the braces that are open. */
  const preludes: string[] = [];
  let start = 0;
  let open = text.indexOf('{');
  let close = text.indexOf('}');
  while (close >= 0) {
    const isOpening = open >= 0 && open < close;
    const end = isOpening ? open : close;
    const stretch = text.slice(start, end);
    if (preludes.length > 0 && stretch.length <= MAX_BODY_LENGTH) {
      const body = isOpening ? stretch.slice(0, stretch.lastIndexOf(';') + 1) : stretch;
      if (hidingDeclarations.test(body)) rules.push({ selector: findSelector(preludes), body });
    }
    if (isOpening) {
      preludes.push(stretch);
      open = text.indexOf('{', end + 1);
    } else {
      preludes.pop();
      close = text.indexOf('}', end + 1);
    }
    start = end + 1;
  }
  return rules;
}

/** The innermost one: a group such as "@media" can stand within a rule. */
function findSelector(preludes: readonly string[]): string {
  for (let i = preludes.length - 1; i >= 0; i--) {
    const selector = readSelector(preludes[i]!);
    if (!/^(?:@|&$)/.test(selector)) return selector;
  }
  return '';
}

/** Declarations, imports, comments and ends of groups can stand before it. */
function readSelector(text: string): string {
  const selector = removeCSSComments(text)
    .replace(/^[^]*(?:[;}]|\*\/)/, '')
    .trim();
  return /^[>+~]/.test(selector) ? `& ${selector}` : selector;
}
