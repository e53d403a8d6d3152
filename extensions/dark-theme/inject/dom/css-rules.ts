/** Media whose styles no screen shows. */
export const ignoredMedia = [
  'aural',
  'braille',
  'embossed',
  'handheld',
  'print',
  'projection',
  'speech',
  'tty',
  'tv',
];

/** Shorthands whose longhands are empty while they hold a reference to a custom property. */
const shorthandVarDependantProperties = [
  'background',
  'border',
  'border-color',
  'border-bottom',
  'border-left',
  'border-right',
  'border-top',
  'border-block',
  'border-block-color',
  'border-block-start',
  'border-block-end',
  'border-inline',
  'border-inline-color',
  'border-inline-start',
  'border-inline-end',
  'outline',
  'outline-color',
];

/** A style rule, or what stands for one: declarations that follow a rule nested in it. */
export interface StyleRule {
  readonly selectorText: string;
  readonly cssText: string;
  readonly style: CSSStyleDeclaration;
  readonly parentRule: CSSRule | null;
  readonly parentStyleSheet: CSSStyleSheet | null;
}

export interface CSSRuleVisitor {
  /** Called in order, nested and imported rules too. Says whether to look for rules within this one. */
  onStyleRule: (rule: StyleRule) => boolean;
  onPropertyRule?: (rule: CSSPropertyRule) => void;
  onImportError?: () => void;
}

/** Visits the rules that can apply on this screen. */
export function iterateCSSRules(rules: ArrayLike<CSSRule>, visitor: CSSRuleVisitor): void {
  const { length } = rules;
  // An iterator takes several times as long, and there can be tens of thousands of rules.
  for (let i = 0; i < length; i++) visitCSSRule(rules[i]!, visitor);
}

/** Visits a rule, and those within. */
export function visitCSSRule(rule: CSSRule, visitor: CSSRuleVisitor): void {
  if (isStyleRule(rule)) {
    if (visitor.onStyleRule(rule)) iterateCSSRules(rule.cssRules, visitor);
  } else if (isImportRule(rule)) {
    const importedRules = readImportedRules(rule);
    if (importedRules) iterateCSSRules(importedRules, visitor);
    else visitor.onImportError?.();
  } else if (isMediaRule(rule)) {
    if (isScreenMedia(rule.media)) iterateCSSRules(rule.cssRules, visitor);
  } else if (isSupportsRule(rule)) {
    if (CSS.supports(rule.conditionText)) iterateCSSRules(rule.cssRules, visitor);
  } else if (isLayerRule(rule) || isContainerRule(rule) || isScopeRule(rule)) {
    iterateCSSRules(rule.cssRules, visitor);
  } else if (isNestedDeclarations(rule)) {
    visitor.onStyleRule(getStyleRuleOfNestedDeclarations(rule));
  } else if (isPropertyRule(rule)) {
    visitor.onPropertyRule?.(rule);
  }
}

/** Gives nothing for a sheet that has not loaded or belongs to another origin. */
function readImportedRules(rule: CSSImportRule): CSSRuleList | null {
  try {
    return rule.styleSheet?.cssRules ?? null;
  } catch {
    return null;
  }
}

function isScreenMedia({ mediaText }: MediaList): boolean {
  return screenQuery.test(mediaText) || !ignoredQuery.test(mediaText);
}

const screenQuery = /(?:^|, )(?:screen|all|\()/;
const ignoredQuery = new RegExp(`(?:^|, )(?:${ignoredMedia.join('|')})`);

interface NestedDeclarationsRule extends CSSRule {
  readonly style: CSSStyleDeclaration;
  readonly parentRule: CSSRule;
}

const nestedStyleRules = new WeakMap<CSSRule, StyleRule>();

/** The same rule gives the same object, so that callers can remember what they read. */
function getStyleRuleOfNestedDeclarations(rule: NestedDeclarationsRule): StyleRule {
  const known = nestedStyleRules.get(rule);
  if (known) return known;
  const { parentStyleSheet, style } = rule;
  let { parentRule } = rule;
  // "&" stands for no pseudo-element, and a condition that holds changes nothing.
  while (isSupportsRule(parentRule) && parentRule.parentRule) parentRule = parentRule.parentRule;
  const owner = isStyleRule(parentRule) ? parentRule : null;
  const styleRule: StyleRule = {
    get selectorText() {
      return owner?.selectorText ?? '&';
    },
    get cssText() {
      return `${this.selectorText} { ${style.cssText} }`;
    },
    style,
    parentRule: owner ? owner.parentRule : parentRule,
    parentStyleSheet,
  };
  nestedStyleRules.set(rule, styleRule);
  return styleRule;
}

const tokensWithNesting = /\\[^]|"(?:\\[^]|[^"\\])*"|&/g;

/** No real one comes near it, and each level can multiply the length by the number of its signs. */
const MAX_SELECTOR_LENGTH = 10_000;

/**
 * Gives a rule's selector in a form that means the same outside the rules that the rule is nested in. One
 * that would be endless selects nothing.
 */
export function getFullSelector({
  selectorText = '',
  parentRule = null,
}: {
  readonly selectorText?: string;
  readonly parentRule?: CSSRule | null;
}): string {
  // The browser writes the sign into every nested selector.
  if (!selectorText.includes('&')) return selectorText;
  let parent = parentRule;
  while (parent && !isStyleRule(parent)) parent = parent.parentRule;
  if (!parent) return selectorText;
  const fullParentSelector = getFullSelector(parent);
  const parentSelector =
    fullParentSelector.length > MAX_SELECTOR_LENGTH ? ':not(*)' : `:is(${fullParentSelector})`;
  return selectorText.replace(tokensWithNesting, (token) =>
    token === '&' ? parentSelector : token,
  );
}

type RuleTest<Rule extends CSSRule> = (rule: CSSRule | null | undefined) => rule is Rule;

/** The number of a rule's kind is the quickest thing to ask for by far. */
function createTypeTest<Rule extends CSSRule>(type: number): RuleTest<Rule> {
  return (rule): rule is Rule => rule?.type === type;
}

/** Newer kinds have no number. */
function createNameTest<Rule extends CSSRule>(name: string): RuleTest<Rule> {
  return (rule): rule is Rule => rule?.type === 0 && rule.constructor.name === name;
}

export const isStyleRule = createTypeTest<CSSStyleRule>(1);
export const isImportRule = createTypeTest<CSSImportRule>(3);
export const isMediaRule = createTypeTest<CSSMediaRule>(4);
const isSupportsRule = createTypeTest<CSSSupportsRule>(12);
export const isLayerRule = createNameTest<CSSLayerBlockRule>('CSSLayerBlockRule');
export const isContainerRule = createNameTest<CSSContainerRule>('CSSContainerRule');
export const isScopeRule = createNameTest<CSSScopeRule>('CSSScopeRule');
const isPropertyRule = createNameTest<CSSPropertyRule>('CSSPropertyRule');
const isNestedDeclarations = createNameTest<NestedDeclarationsRule>('CSSNestedDeclarations');

/**
 * Visits declarations; shorthands that hide their longhands' values come first. Asking for a value
 * is the slow part, so callers that need few of the properties name them.
 */
export function iterateCSSDeclarations(
  style: CSSStyleDeclaration,
  iterate: (property: string, value: string) => void,
  isWanted: (property: string) => boolean = () => true,
): void {
  const { cssText } = style;
  if (cssText.includes('var(')) {
    for (const property of shorthandVarDependantProperties) {
      if (!cssText.includes(`${property}:`)) continue;
      const value = style.getPropertyValue(property);
      if (value.includes('var(')) iterate(property, value);
    }
  }
  for (const property of style) {
    if (!isWanted(property)) continue;
    const value = style.getPropertyValue(property).trim();
    // An empty custom property undoes what refers to it.
    if (value || property.startsWith('--')) iterate(property, value);
  }
}

const sheetScopes = new WeakMap<CSSStyleSheet, Document | ShadowRoot>();

/** Gives the document or shadow root whose elements a sheet styles; none for a constructed sheet. */
export function getSheetScope(sheet: CSSStyleSheet): Document | ShadowRoot | null {
  if (!sheet.ownerNode) return null;
  const known = sheetScopes.get(sheet);
  if (known) return known;
  const root = sheet.ownerNode.getRootNode();
  if (!(root instanceof Document || root instanceof ShadowRoot)) return null;
  sheetScopes.set(sheet, root);
  return root;
}
