// One reading of a rule serves all who look for colours in it: asking the browser for values is most
// of the cost of theming a large sheet. So the rule's text is read first, and the browser is asked
// only for what a shorthand holds.
import { iterateCSSDeclarations, type StyleRule } from '../../dom/css-rules.ts';
import { isThemedProperty, lineShorthands } from '../values/declaration-modifier.ts';
import { iterateDeclarationTexts } from './declaration-text.ts';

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
}

const borderColors = ['top', 'right', 'bottom', 'left'].map((side) => `border-${side}-color`);

/** What the theme may change of each shorthand. */
const longhandsOfShorthands = new Map<string, readonly string[]>([
  [
    'background',
    [
      'background-color',
      'background-image',
      'background-repeat',
      'background-size',
      'background-clip',
    ],
  ],
  ...lineShorthands.map((line): [string, string[]] => [
    line,
    [`${line}-width`, `${line}-style`, `${line}-color`],
  ]),
  ['border-color', borderColors],
  ['border-block-color', ['border-block-start-color', 'border-block-end-color']],
  ['border-inline-color', ['border-inline-start-color', 'border-inline-end-color']],
  ['column-rule', ['column-rule-color']],
  ['list-style', ['list-style-image']],
  ['text-decoration', ['text-decoration-color']],
  ['text-emphasis', ['text-emphasis-color']],
  ['-webkit-text-stroke', ['-webkit-text-stroke-color']],
]);

/** What a `background` sets besides, which nobody sees unless it has an image. */
const imageLonghands = ['background-attachment', 'background-origin', 'background-position'];

function getLonghands(property: string, value: string): readonly string[] | undefined {
  const longhands = longhandsOfShorthands.get(property);
  const hasImage = property === 'background' && /url\(|gradient\(/.test(value);
  return longhands && hasImage ? [...longhands, ...imageLonghands] : longhands;
}

/** A shorthand of which longhands are set anew is listed with empty values; `all` stands for many. */
const hiddenValues = /(?:^|; )(?:all: |[a-z][a-z-]*-(?:color|image): ;)/;

export function readRule(rule: StyleRule, text: string): RuleReading {
  // The browser writes ".a { color: red; }", and a rule with others in it on several lines.
  const start = text.slice(0, text.indexOf(' {'));
  const selector = /["']/.test(start) ? rule.selectorText : start;
  const hasNestedRules = text.startsWith(' {\n', selector.length);
  const declarationText = hasNestedRules
    ? rule.style.cssText
    : text.slice(selector.length + ' { '.length, -' }'.length);
  return { text, selector, hasNestedRules, declarations: readDeclarations(rule, declarationText) };
}

function readDeclarations(rule: StyleRule, text: string): ReadDeclaration[] {
  const declarations: ReadDeclaration[] = [];
  // Such a rule asks for the look that elements have without any style.
  if (text.includes('all: revert') && rule.style.getPropertyValue('all') === 'revert') {
    return declarations;
  }
  if (hiddenValues.test(text)) {
    const { style } = rule;
    iterateCSSDeclarations(
      style,
      (property, value) => {
        const important = style.getPropertyPriority(property) !== '';
        declarations.push({ property, value, important });
      },
      isThemedProperty,
    );
    return declarations;
  }
  iterateDeclarationTexts(text, isWanted, (property, value, important) => {
    const longhands = value.includes('var(') ? undefined : getLonghands(property, value);
    if (!longhands) {
      declarations.push({ property, value, important });
      return;
    }
    for (const longhand of longhands) {
      const longhandValue = rule.style.getPropertyValue(longhand);
      declarations.push({ property: longhand, value: longhandValue, important });
    }
  });
  return declarations;
}

function isWanted(property: string): boolean {
  return isThemedProperty(property) || longhandsOfShorthands.has(property);
}
