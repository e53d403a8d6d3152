// One reading of a rule serves all who look for colours in it: asking the browser for values is most
// of the cost of theming a large sheet. So the rule's text is read first, and the browser is asked
// only for what a shorthand holds.
import { iterateCSSDeclarations, type StyleRule } from '../../dom/css-rules.ts';
import { getThemedProperties } from './declaration-modifier.ts';
import { iterateDeclarationTexts } from './declaration-text.ts';
import { lookForGradientText } from './gradient-text.ts';
import { findHiddenShorthands } from './hidden-shorthands.ts';
import { readLonghand, readPlainWords } from './plain-shorthands.ts';
import { getLonghands, getShorthands } from './shorthands.ts';

export interface ReadDeclaration {
  readonly property: string;
  readonly value: string;
  readonly important: boolean;
}

export interface RuleReading {
  readonly text: string;
  readonly selector: string;
  readonly hasNestedRules: boolean;
  /** Those that can matter to the theme. */
  readonly declarations: readonly ReadDeclaration[];
  /** The sheet's text, which may still come, can tell more. */
  readonly isGuess: boolean;
}

const hiddenLonghands = /(?<=^|; )(?!--)[a-z-]+(?=: (?: !important)?;)/g;

/**
 * Gives those of which the browser keeps the values to itself: once a script or a rule sets
 * `background-size` anew, a `background` with a custom property is "background-color: ; " and so on.
 */
export function findHiddenLonghands(text: string): readonly string[] {
  // Few texts have any empty value, and this is the quickest way to know.
  const hasEmptyValue = text.includes(': ;') || text.includes(':  !');
  return (hasEmptyValue && text.match(hiddenLonghands)) || [];
}

/** Whether they can matter to the theme. */
export function hasHiddenValues(text: string): boolean {
  return findHiddenLonghands(text).some((name) => /-(?:color|image)$/.test(name));
}

const setsAll = /(?:^|; )all: /;

export function readRule(rule: StyleRule, text: string): RuleReading {
  // The browser writes ".a { color: red; }", and a rule with others in it on several lines.
  const start = text.slice(0, text.indexOf(' {'));
  const selector = /["']/.test(start) ? rule.selectorText : start;
  const hasNestedRules = text.startsWith(' {\n', selector.length);
  const declarationText = hasNestedRules
    ? rule.style.cssText
    : text.slice(selector.length + ' { '.length, -' }'.length);
  lookForGradientText(declarationText);
  const hidesValues = hasHiddenValues(declarationText);
  // Whatever "all" takes away, the themed copies of other rules would bring back.
  const { declarations, isGuess } =
    hidesValues || setsAll.test(declarationText)
      ? readLonghands(rule, hidesValues)
      : { declarations: readDeclarations(rule, declarationText), isGuess: false };
  return { text, selector, hasNestedRules, declarations, isGuess };
}

function readLonghands(
  rule: StyleRule,
  hidesValues: boolean,
): Pick<RuleReading, 'declarations' | 'isGuess'> {
  const { style } = rule;
  const shorthands = hidesValues ? findHiddenShorthands(rule) : [];
  const declarations = [...(shorthands ?? guessBackground(style))];
  iterateCSSDeclarations(
    style,
    (property, value) => {
      if (shorthands?.some((shorthand) => shorthand.property === property)) return;
      declarations.push({ property, value, important: style.getPropertyPriority(property) !== '' });
    },
    isWanted,
  );
  return { declarations, isGuess: shorthands === null };
}

/** A dark ground is the safest: light text may stand on it. */
function guessBackground(style: CSSStyleDeclaration): ReadDeclaration[] {
  const hidden = findHiddenLonghands(style.cssText);
  if (!hidden.includes('background-color') && !hidden.includes('background-image')) return [];
  return [
    { property: 'background-color', value: '#ffffff', important: false },
    { property: 'background-image', value: 'none', important: false },
  ];
}

function readDeclarations(rule: StyleRule, text: string): ReadDeclaration[] {
  const declarations: ReadDeclaration[] = [];
  iterateDeclarationTexts(text, isWanted, (property, value, important) => {
    // Icon fonts have a letter for each of thousands of rules.
    if (property === 'content' && /^["']/.test(value)) return;
    const longhands = value.includes('var(') ? undefined : getLonghands(property, value);
    if (!longhands) {
      declarations.push({ property, value, important });
      return;
    }
    const words = readPlainWords(property, value);
    for (const longhand of longhands) {
      const longhandValue =
        (words && readLonghand(longhand, words)) ?? rule.style.getPropertyValue(longhand);
      declarations.push({ property: longhand, value: longhandValue, important });
    }
  });
  return declarations;
}

function isWanted(property: string): boolean {
  return property.startsWith('--') || getWantedProperties().names.has(property);
}

interface WantedProperties {
  names: ReadonlySet<string>;
  /** Finds one in the text of a rule. */
  pattern: RegExp;
}

let wantedProperties: WantedProperties | null = null;

/** Made by the first rule that is read: small frames have none. */
function getWantedProperties(): WantedProperties {
  if (!wantedProperties) {
    const names = new Set([...getThemedProperties(), ...getShorthands()]);
    const pattern = new RegExp(` (?:--|(?:all|${[...names].join('|')}): )`);
    wantedProperties = { names, pattern };
  }
  return wantedProperties;
}

/**
 * Whether a rule, or any nested in it, can matter to the theme. Two in three only place things, and one
 * look at their text is all that they cost.
 */
export function canHoldColors(ruleText: string): boolean {
  return getWantedProperties().pattern.test(ruleText);
}
