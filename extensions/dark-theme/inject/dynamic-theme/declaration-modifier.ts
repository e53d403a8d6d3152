// Decides which declarations of a page need a themed counterpart, and which module builds it.
import { getFullSelector } from '../dom/css-rules.ts';
import { getBgImageModifier } from './background-images.ts';
import {
  getColorModifier,
  getColorSchemeModifier,
  getScrollbarColorModifier,
} from './color-modifiers.ts';
import type { VariablesStore } from './custom-properties.ts';
import { pushFilterSelector } from './filter-requests.ts';
import { getShadowModifier } from './shadows.ts';
import type {
  CSSValueModifier,
  DeclarationSource,
  FilterType,
  ModifiableCSSDeclaration,
  RenderContext,
} from './types.ts';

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

/** They do nothing by themselves, but a themed `background` shorthand would reset them. */
const copiedProperties = new Set([
  'background-attachment',
  'background-clip',
  'background-origin',
  'background-position',
  'background-position-x',
  'background-position-y',
  'background-repeat',
  'background-size',
]);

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
    getThemedValue: ({ value }) => (value === 'initial' ? null : value),
  },
];

/** Gives nothing for a declaration that can stay as the page wrote it. */
export function getModifiableCSSDeclaration(
  property: string,
  value: string,
  rule: DeclarationSource,
  variablesStore: VariablesStore,
  context: RenderContext,
  important = rule.style.getPropertyPriority(property) !== '',
): ModifiableCSSDeclaration | null {
  const build = (
    themedValue: ThemedValue,
    themedProperty = property,
  ): ModifiableCSSDeclaration | null =>
    themedValue
      ? { property: themedProperty, value: themedValue, important, sourceValue: value }
      : null;

  if (property.startsWith('--')) {
    const definition = { varName: property, sourceValue: value, rule, context };
    return build(variablesStore.getModifierForVariable(definition));
  }
  if (value.includes('var(') && !copiedProperties.has(property)) {
    return build(variablesStore.getModifierForVarDependant(property, value, rule));
  }
  if (isDefaultBorderColor(property, value)) {
    const border = getBorderSide(property, value, rule.style);
    return build(border.value, border.property);
  }
  return build(getKind(property)?.getThemedValue({ property, value, rule, context }) ?? null);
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
  const pushFilter = rule.selectorText
    ? (type: FilterType) => pushFilterSelector(getFullSelector(rule), type)
    : undefined;
  return getBgImageModifier(value, rule, context, pushFilter);
}

function isDefaultBorderColor(property: string, value: string): boolean {
  return (
    (value === 'initial' || value === 'currentcolor') &&
    property.startsWith('border') &&
    property.endsWith('-color') &&
    property !== 'border-color'
  );
}

/**
 * The browser lists a colour also for `border-top: 0`. Copied alone, it would not take away a border
 * that an earlier themed rule has drawn, so the whole side is copied.
 */
function getBorderSide(
  property: string,
  value: string,
  style: CSSStyleDeclaration,
): { property: string; value: string } {
  const side = property.slice(0, -'-color'.length);
  const sideValue = style.getPropertyValue(side);
  const isHidden =
    sideValue.startsWith('0px') ||
    sideValue === 'none' ||
    style.getPropertyValue('border-style') === 'none';
  return isHidden ? { property: side, value: sideValue } : { property, value };
}
