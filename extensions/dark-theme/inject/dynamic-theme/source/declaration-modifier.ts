// Decides which declarations of a page need a themed counterpart, and which module builds it.
import { getBgImageModifier, resolveImages } from '../images/background-images.ts';
import { requestFilter } from '../images/text-beside-images.ts';
import {
  getColorModifier,
  getColorSchemeModifier,
  getScrollbarColorModifier,
  getShadowModifier,
} from '../values/color-modifiers.ts';
import type {
  CSSValueModifier,
  DeclarationSource,
  FilterType,
  ModifiableCSSDeclaration,
  RenderContext,
  VariableModifiers,
} from '../types.ts';

interface Declaration {
  property: string;
  value: string;
  rule: DeclarationSource;
  context: RenderContext;
}

/** A text is written unchanged; an empty one, like null, leaves the page's declaration alone. */
type ThemedValue = string | CSSValueModifier | null;

interface PropertyKind {
  includes: (property: string) => boolean;
  getThemedValue: (declaration: Declaration) => ThemedValue;
}

const otherColorProperties = new Set(['fill', 'stroke', 'stop-color']);

/** Each sets a width, a style and a colour. */
export const lineShorthands: readonly string[] = [
  'border',
  'border-top',
  'border-right',
  'border-bottom',
  'border-left',
  'border-block',
  'border-block-start',
  'border-block-end',
  'border-inline',
  'border-inline-start',
  'border-inline-end',
  'outline',
];

/** Lines drawn with the text. They are themed as a whole, whatever they hold. */
export const textLineShorthands: ReadonlySet<string> = new Set([
  'column-rule',
  'text-decoration',
  'text-emphasis',
  '-webkit-text-stroke',
]);

/**
 * They have no colours, but a themed shorthand that refers to a custom property sets them too. So all
 * rules set them again, and the last one holds, as in the page.
 */
const copiedProperties = new Set(
  [
    'background-attachment',
    'background-clip',
    'background-origin',
    'background-position',
    'background-position-x',
    'background-position-y',
    'background-repeat',
    'background-size',
    'border-image',
    'border-image-outset',
    'border-image-repeat',
    'border-image-slice',
    'border-image-source',
    'border-image-width',
    'column-rule-style',
    'column-rule-width',
    'text-decoration-line',
    'text-decoration-style',
    'text-decoration-thickness',
    'text-emphasis-style',
    '-webkit-text-stroke-width',
  ].concat(lineShorthands.flatMap((line) => [`${line}-width`, `${line}-style`])),
);

/** The first kind that includes a property holds. */
const propertyKinds: readonly PropertyKind[] = [
  {
    includes: (property) => property === 'color-scheme',
    getThemedValue: getColorSchemeModifier,
  },
  {
    includes: (property) => property === 'scrollbar-color',
    getThemedValue: ({ value }) => getScrollbarColorModifier(value),
  },
  {
    includes: (property) =>
      (property.includes('color') && property !== '-webkit-print-color-adjust') ||
      otherColorProperties.has(property),
    getThemedValue: ({ property, value, rule }) => getColorModifier(property, value, rule),
  },
  {
    includes: (property) => property === 'background-image' || property === 'list-style-image',
    getThemedValue: getThemedImage,
  },
  {
    includes: (property) => property.includes('shadow'),
    getThemedValue: ({ value }) => getShadowModifier(value),
  },
  {
    includes: (property) => copiedProperties.has(property),
    getThemedValue: ({ value, rule }) => resolveImages(value, rule),
  },
];

/** As in "color-mix(in srgb, currentcolor 50%, transparent)". */
const mixedTextColor = /\(.*currentcolor/i;

/** Gives nothing for a declaration that can stay as the page wrote it. */
export function getModifiableCSSDeclaration(
  property: string,
  value: string,
  rule: DeclarationSource,
  variablesStore: VariableModifiers,
  context: RenderContext,
  important = false,
): ModifiableCSSDeclaration | null {
  const build = (themedValue: ThemedValue): ModifiableCSSDeclaration | null =>
    themedValue ? { property, value: themedValue, important, sourceValue: value } : null;

  if (property.startsWith('--')) {
    const definition = { varName: property, sourceValue: value, rule, context };
    return build(variablesStore.getModifierForVariable(definition));
  }
  const isPutTogether = value.includes('var(') && !copiedProperties.has(property);
  if (isPutTogether || textLineShorthands.has(property)) {
    return build(variablesStore.getModifierForVarDependant(property, value, rule));
  }
  const themedValue = getKind(property)?.getThemedValue({ property, value, rule, context }) ?? null;
  // Like the value of a variable, that colour differs from element to element.
  if (themedValue === null && mixedTextColor.test(value)) {
    return build(variablesStore.getModifierForVarDependant(property, value, rule));
  }
  return build(themedValue);
}

const kindsByProperty = new Map<string, PropertyKind | null>();

function getKind(property: string): PropertyKind | null {
  let kind = kindsByProperty.get(property);
  if (kind === undefined) {
    kind = propertyKinds.find(({ includes }) => includes(property)) ?? null;
    kindsByProperty.set(property, kind);
  }
  return kind;
}

/** Whether any value of the property can need a counterpart. */
export function isThemedProperty(property: string): boolean {
  return property.startsWith('--') || getKind(property) !== null;
}

function getThemedImage({ value, rule, context }: Declaration): ThemedValue {
  const request = (type: FilterType): boolean => requestFilter(rule, type);
  return getBgImageModifier(value, rule, context, rule.selectorText ? request : undefined);
}
