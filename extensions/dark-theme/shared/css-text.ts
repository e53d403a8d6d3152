// Reads just enough CSS to lay it out afresh: rules by their braces, declarations by their colons.
import { getTokenExclusionRanges, getTokensExcluding, splitExcluding } from './text-search.ts';

export interface ParsedDeclaration {
  property: string;
  value: string;
  important: boolean;
}

export interface ParsedStyleRule {
  /** Has none where it stands for declarations that follow a nested rule: those count from there. */
  selectors: string[];
  /**
   * In source order; sorting happens only when they are written out.
   */
  declarations: ParsedDeclaration[];
  rules: ParsedRule[];
}

export interface ParsedAtRule {
  /** Such as "@media". */
  type: string;
  /**
   * Everything between the type and the brace, trimmed; empty when there is nothing.
   */
  query: string;
  rules: ParsedRule[];
}

export type ParsedRule = ParsedStyleRule | ParsedAtRule;

/**
 * Tells the two kinds apart by the presence of `selectors`, so even an empty list makes a style
 * rule.
 */
export function isParsedStyleRule(rule: ParsedRule): rule is ParsedStyleRule {
  return 'selectors' in rule;
}

/** A custom property can hold blocks, and a site fix colour templates. */
const startOfBlockInValue = /^\s*--[^:]*:|\$$/;

/** Leaves out statements without a block, such as imports, and whatever is never closed. */
export function parseCSS(cssText: string): ParsedRule[] {
  const text = removeCSSComments(cssText);
  const sheet: ParsedRule[] = [];
  // A stack with the innermost rule last. A rule joins its parent or the sheet only when its brace
  // closes, which is why unclosed ones vanish.
  const openRules: ParsedRule[] = [];
  /** Declarations count only within one, be it in a group there. */
  let openStyleRules = 0;
  let openBracesInValue = 0;
  let start = 0;

  for (const { text: token, offset } of getTokensExcluding(
    text,
    /[{};]/g,
    getTokenExclusionRanges(text),
  )) {
    // `start` stays put in here, so the whole block remains part of the value. In `--icon:{a:b};`
    // the count goes from 1 to 0 at the brace, and the semicolon then ends the declaration
    // `--icon:{a:b}`.
    if (openBracesInValue > 0) {
      if (token !== ';') openBracesInValue += token === '{' ? 1 : -1;
      continue;
    }
    const part = text.slice(start, offset);
    if (token === '{') {
      // Outside a style rule there are no declarations, so there a brace opens a rule whatever
      // precedes it.
      if (openStyleRules > 0 && startOfBlockInValue.test(part)) {
        openBracesInValue = 1;
        continue;
      }
      const rule = parsePrelude(part.trim());
      if (isParsedStyleRule(rule)) openStyleRules++;
      openRules.push(rule);
    } else {
      const rule = openRules.at(-1);
      const declaration = rule && openStyleRules > 0 ? parseDeclaration(part) : null;
      // A closing brace ends a declaration too, so the last one needs no semicolon. It must be
      // stored before the rule leaves the stack.
      if (rule && declaration) getDeclarationsAtEnd(rule).push(declaration);
      if (rule && token === '}') {
        openRules.pop();
        if (isParsedStyleRule(rule)) openStyleRules--;
        // Nested rules are attached as they close, so declarations that come later find them
        // already in the list.
        (openRules.at(-1)?.rules ?? sheet).push(rule);
      }
    }
    // Each token is one character long. Semicolons outside any rule get here too, which drops an
    // import from the next prelude.
    start = offset + 1;
  }
  return sheet;
}

function getDeclarationsAtEnd(rule: ParsedRule): ParsedDeclaration[] {
  if (isParsedStyleRule(rule) && rule.rules.length === 0) return rule.declarations;
  const last = rule.rules.at(-1);
  if (last && isParsedStyleRule(last) && last.selectors.length === 0) return last.declarations;
  const declarations: ParsedDeclaration[] = [];
  rule.rules.push({ selectors: [], declarations, rules: [] });
  return declarations;
}

/** Comment marks inside strings count too; a comment that never ends stays. */
export function removeCSSComments(cssText: string): string {
  let text = '';
  let position = 0;
  let start = cssText.indexOf('/*');
  while (start >= 0) {
    const end = cssText.indexOf('*/', start + 2);
    if (end < 0) break;
    text += cssText.slice(position, start);
    position = end + 2;
    start = cssText.indexOf('/*', position);
  }
  return text + cssText.slice(position);
}

function parsePrelude(prelude: string): ParsedRule {
  if (!prelude.startsWith('@')) {
    return { selectors: parseSelectors(prelude), declarations: [], rules: [] };
  }
  const typeEnd = prelude.search(/[\s(]/);
  if (typeEnd < 0) return { type: prelude, query: '', rules: [] };
  return { type: prelude.slice(0, typeEnd), query: prelude.slice(typeEnd).trim(), rules: [] };
}

/**
 * Commas in brackets or strings and escaped ones don't split, so `:not(.flat, .b)` stays in one
 * piece.
 */
export function parseSelectors(selectorText: string): string[] {
  return splitExcluding(selectorText, ',', getTokenExclusionRanges(selectorText));
}

const IMPORTANT = '!important';

function parseDeclaration(cssText: string): ParsedDeclaration | null {
  const text = cssText.trim();
  const colon = text.indexOf(':');
  // Without a colon, or with nothing before it, this is no declaration. Later colons belong to the
  // value, as in `url("data:,")`.
  if (colon <= 0) return null;
  // The value ends where the mark starts, with or without a space: `none!important` gives `none`.
  const importantStart = text.indexOf(IMPORTANT, 1);
  const important = importantStart >= 0;
  return {
    property: text.slice(0, colon).trim(),
    value: text.slice(colon + 1, important ? importantStart : undefined).trim(),
    important,
  };
}

export function formatCSS(cssText: string): string {
  return formatParsedCSS(parseCSS(cssText));
}

const INDENT = '    ';

/** Removes the empty rules from the list that it is given. */
function formatParsedCSS(rules: ParsedRule[]): string {
  clearEmptyRules(rules);
  const lines: string[] = [];
  rules.forEach((rule) => writeRule(rule, '', lines));
  return lines.join('\n');
}

/**
 * Adds the lines of a rule and, one step further in, of those nested in it. The closing brace
 * comes last.
 */
function writeRule(rule: ParsedRule, indent: string, lines: string[]): void {
  if (!isParsedStyleRule(rule)) {
    lines.push(`${indent}${rule.type} ${rule.query} {`);
  } else if (rule.selectors.length > 0) {
    lines.push(`${indent}${rule.selectors.join(`,\n${indent}`)} {`);
    writeDeclarations(rule.declarations, indent + INDENT, lines);
  } else {
    // The caller has already indented for its contents, so these line up with the parent's other
    // declarations and need no braces.
    writeDeclarations(rule.declarations, indent, lines);
    return;
  }
  rule.rules.forEach((nested) => writeRule(nested, indent + INDENT, lines));
  lines.push(`${indent}}`);
}

function writeDeclarations(
  declarations: readonly ParsedDeclaration[],
  indent: string,
  lines: string[],
): void {
  for (const { property, value, important } of sortDeclarations(declarations)) {
    lines.push(`${indent}${property}: ${value}${important ? ` ${IMPORTANT}` : ''};`);
  }
}

let collator: Intl.Collator | undefined;

/** By property, with vendor-prefixed forms behind the plain one. */
function sortDeclarations(declarations: readonly ParsedDeclaration[]): ParsedDeclaration[] {
  // `compare` is bound to its collator, so it works when taken out of it.
  const { compare } = (collator ??= new Intl.Collator());
  return declarations
    .map((declaration) => {
      // `-webkit-box-shadow` splits into `-webkit-` and `box-shadow`, and the empty prefix of the
      // plain form sorts first. `--icon` has no prefix, as a letter must follow the first dash.
      // The sort is stable, so repeated properties keep their order and the last still wins.
      const prefix = /^-[a-z]+-/.exec(declaration.property)?.[0] ?? '';
      return { declaration, prefix, name: declaration.property.slice(prefix.length) };
    })
    .toSorted((a, b) => compare(a.name, b.name) || compare(a.prefix, b.prefix))
    .map(({ declaration }) => declaration);
}

/**
 * Goes through the children first, so a group that held only empty rules is empty itself by the
 * time it is judged.
 */
function clearEmptyRules(rules: ParsedRule[]): void {
  const kept = rules.filter((rule) => {
    clearEmptyRules(rule.rules);
    return rule.rules.length > 0 || (isParsedStyleRule(rule) && rule.declarations.length > 0);
  });
  // The list is refilled in place because the parent rule, or the caller, holds this very array.
  rules.length = 0;
  for (const rule of kept) rules.push(rule);
}
