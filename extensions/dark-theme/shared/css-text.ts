// Reads just enough CSS to lay it out afresh: rules by their braces, declarations by their colons.
import { getTokenExclusionRanges, getTokensExcluding, splitExcluding } from './text-search.ts';

export interface ParsedDeclaration {
  property: string;
  value: string;
  important: boolean;
}

export interface ParsedStyleRule {
  selectors: string[];
  declarations: ParsedDeclaration[];
}

export interface ParsedAtRule {
  /** Such as "@media". */
  type: string;
  query: string;
  rules: ParsedRule[];
}

export type ParsedRule = ParsedStyleRule | ParsedAtRule;

export function isParsedStyleRule(rule: ParsedRule): rule is ParsedStyleRule {
  return 'selectors' in rule;
}

/** Leaves out statements without a block, such as imports, and whatever is never closed. */
export function parseCSS(cssText: string): ParsedRule[] {
  const text = removeCSSComments(cssText);
  const sheet: ParsedRule[] = [];
  const openAtRules: ParsedAtRule[] = [];
  const addRule = (rule: ParsedRule): void => {
    (openAtRules.at(-1)?.rules ?? sheet).push(rule);
  };
  /** Braces that are open since a style rule began; more than one where a value holds some. */
  let openBraces = 0;
  let prelude = '';
  let start = 0;

  for (const { text: token, offset } of getTokensExcluding(
    text,
    /[{};]/g,
    getTokenExclusionRanges(text),
  )) {
    if (openBraces > 0) {
      if (token === ';') continue;
      openBraces += token === '{' ? 1 : -1;
      if (openBraces > 0) continue;
      const declarations = parseDeclarations(text.slice(start, offset));
      addRule({ selectors: parseSelectors(prelude), declarations });
    } else if (token === '{') {
      prelude = text.slice(start, offset).trim();
      if (prelude.startsWith('@')) openAtRules.push(parseAtRulePrelude(prelude));
      else openBraces = 1;
    } else if (token === '}') {
      const atRule = openAtRules.pop();
      if (!atRule) continue;
      addRule(atRule);
    }
    start = offset + 1;
  }
  return sheet;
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

function parseAtRulePrelude(prelude: string): ParsedAtRule {
  const typeEnd = prelude.search(/[\s(]/);
  if (typeEnd < 0) return { type: prelude, query: '', rules: [] };
  return { type: prelude.slice(0, typeEnd), query: prelude.slice(typeEnd).trim(), rules: [] };
}

export function parseSelectors(selectorText: string): string[] {
  return splitExcluding(selectorText, ',', getTokenExclusionRanges(selectorText));
}

const IMPORTANT = '!important';

function parseDeclarations(cssText: string): ParsedDeclaration[] {
  const declarations: ParsedDeclaration[] = [];
  for (const part of splitExcluding(cssText, ';', getTokenExclusionRanges(cssText))) {
    const colon = part.indexOf(':');
    if (colon <= 0) continue;
    const importantStart = part.indexOf(IMPORTANT, 1);
    const important = importantStart >= 0;
    declarations.push({
      property: part.slice(0, colon).trim(),
      value: part.slice(colon + 1, important ? importantStart : undefined).trim(),
      important,
    });
  }
  return declarations;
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

function writeRule(rule: ParsedRule, indent: string, lines: string[]): void {
  if (isParsedStyleRule(rule)) {
    lines.push(`${indent}${rule.selectors.join(`,\n${indent}`)} {`);
    for (const { property, value, important } of sortDeclarations(rule.declarations)) {
      lines.push(`${indent}${INDENT}${property}: ${value}${important ? ` ${IMPORTANT}` : ''};`);
    }
  } else {
    lines.push(`${indent}${rule.type} ${rule.query} {`);
    rule.rules.forEach((nested) => writeRule(nested, indent + INDENT, lines));
  }
  lines.push(`${indent}}`);
}

const collator = new Intl.Collator();

/** By property, with vendor-prefixed forms behind the plain one. */
function sortDeclarations(declarations: readonly ParsedDeclaration[]): ParsedDeclaration[] {
  return declarations
    .map((declaration) => {
      const prefix = /^-[a-z]+-/.exec(declaration.property)?.[0] ?? '';
      return { declaration, prefix, name: declaration.property.slice(prefix.length) };
    })
    .toSorted((a, b) => collator.compare(a.name, b.name) || collator.compare(a.prefix, b.prefix))
    .map(({ declaration }) => declaration);
}

function clearEmptyRules(rules: ParsedRule[]): void {
  const kept = rules.filter((rule) => {
    if (isParsedStyleRule(rule)) return rule.declarations.length > 0;
    clearEmptyRules(rule.rules);
    return rule.rules.length > 0;
  });
  rules.length = 0;
  for (const rule of kept) rules.push(rule);
}
