// Decides which declarations of a page need a themed counterpart, and which module builds it.
import { getBgImageModifier, resolveImages } from '../images/background-images.ts';
import { requestFilter } from '../images/text-beside-images.ts';
import {
  getColorModifier,
  getColorSchemeModifier,
  getScrollbarColorModifier,
  getShadowModifier,
} from '../values/color-modifiers.ts';
import {
  getPropertiesWithColors,
  getPropertyRole,
  lineShorthands,
  textLineShorthands,
} from '../values/property-roles.ts';
import type { PropertyRole } from '../values/property-roles.ts';
import { INK_FILTER } from './gradient-text.ts';
import { getFilterModifier, invertsIcons } from './icon-filters.ts';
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

type GetThemedValue = (declaration: Declaration) => ThemedValue;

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

const getThemedColor: GetThemedValue = ({ property, value, rule }) =>
  getColorModifier(property, value, rule);

const valuesByRole: Record<PropertyRole, GetThemedValue> = {
  background: getThemedColor,
  text: getThemedColor,
  border: getThemedColor,
  line: getThemedColor,
  shadow: ({ value, rule }) => getShadowModifier(value, rule),
  layers: getThemedImage,
  scrollbar: ({ value }) => getScrollbarColorModifier(value),
};

const otherValues: ReadonlyMap<string, GetThemedValue> = new Map<string, GetThemedValue>([
  ['color-scheme', getColorSchemeModifier],
  ['filter', getThemedFilter],
  ['mix-blend-mode', getThemedBlendMode],
]);

/** As in "color-mix(in srgb, currentcolor 50%, transparent)". */
const mixedTextColor = /^[^(]*\(.*currentcolor/is;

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
  const themedValue = findGetter(property)?.({ property, value, rule, context }) ?? null;
  // Like the value of a variable, that colour differs from element to element.
  if (themedValue === null && mixedTextColor.test(value)) {
    return build(variablesStore.getModifierForVarDependant(property, value, rule));
  }
  return build(themedValue);
}

function findGetter(property: string): GetThemedValue | undefined {
  const role = getPropertyRole(property);
  if (role) return valuesByRole[role];
  return copiedProperties.has(property) ? copyValue : otherValues.get(property);
}

function copyValue({ value, rule }: Declaration): string {
  return resolveImages(value, rule);
}

/** Gives all of which some value needs a counterpart, but for the custom ones. */
export function getThemedProperties(): string[] {
  return [...getPropertiesWithColors(), ...copiedProperties, ...otherValues.keys()];
}

/** Only inversions change, but without a copy the next rule's filter would give way to them. */
function getThemedFilter(declaration: Declaration): ThemedValue {
  const { value, rule } = declaration;
  if (invertsIcons(value)) return getFilterModifier(value);
  // An element's style wins anyway.
  if (!rule.selectorText) return null;
  if (value === 'none') return `var(${INK_FILTER}, none)`;
  const copy = copyValue(declaration);
  return value.includes('(') ? `${copy} var(${INK_FILTER},)` : copy;
}

/** On a dark ground they leave nothing of a photo. */
const darkeningModes = new Set(['multiply', 'darken', 'color-burn']);
/** With a colour of its own the element rather tints a photo behind it, and would cover that. */
const ownGround = /background(?:-color|-image)?:(?! ?url)/;

function getThemedBlendMode({ value, rule }: Declaration): ThemedValue {
  if (!darkeningModes.has(value) || ownGround.test(rule.text ?? '')) return value;
  return (theme) => (theme.mode === 1 ? 'normal' : value);
}

function getThemedImage({ property, value, rule, context }: Declaration): ThemedValue {
  const request = (type: FilterType): void => requestFilter(rule, type);
  return getBgImageModifier(value, rule, context, {
    canPaint: () => property.startsWith('background'),
    requestFilter: rule.selectorText ? request : undefined,
  });
}
