// A themed inline value goes into a custom property of the element, and a marker attribute switches
// on the rule that applies it. The page's own value stays where it is.
import {
  getGroundName,
  getGroundStyle,
  getOwnName,
  isPaint,
  ownBackgroundRule,
} from '../drawings/paints.ts';
import { OWN_LAYER, PROPERTY_PREFIX } from '../marks.ts';
import {
  getPropertiesWithColors,
  getPropertyRole,
  textLineShorthands,
} from '../values/property-roles.ts';

export interface InlineOverride {
  readonly cssProp: string;
  readonly customProp: string;
  readonly dataAttr: string;
}

/** What the marks of the most frequent properties are called; the others go by the property. */
const shortNames: ReadonlyMap<string, string> = new Map([
  ['background-color', 'bgcolor'],
  ['background-image', 'bgimage'],
  ['border-color', 'border'],
  ['border-bottom-color', 'border-bottom'],
  ['border-left-color', 'border-left'],
  ['border-right-color', 'border-right'],
  ['border-top-color', 'border-top'],
  ['box-shadow', 'boxshadow'],
  ['color', 'color'],
  ['fill', 'fill'],
  ['stroke', 'stroke'],
  ['outline-color', 'outline'],
  ['stop-color', 'stopcolor'],
  ['filter', 'filter'],
  ['mix-blend-mode', 'blend'],
  // Shorthands keep their value to themselves while it refers to a custom property.
  ['background', 'bg'],
  ['border', 'border-short'],
  ['border-bottom', 'border-bottom-short'],
  ['border-left', 'border-left-short'],
  ['border-right', 'border-right-short'],
  ['border-top', 'border-top-short'],
  ['outline', 'outline-short'],
]);

/** Images within an element stay as they are, and the browser takes the shorthands of text lines apart. */
const otherProperties = Array.from(getPropertiesWithColors()).filter(
  (property) => getPropertyRole(property) !== 'layers' && !textLineShorthands.has(property),
);

/** What attributes of old can set. */
const attributeTargets: readonly string[] = [
  'background-color',
  'background-image',
  'color',
  'fill',
  'stroke',
  'stop-color',
];

/** The value of a marker where the colour is that of an attribute, which gives way to every rule. */
export const WEAK_MARK = 'weak';

/** The same where the page's own value is important, and so wins over every rule. */
export const STRONG_MARK = 'strong';

const INLINE_PROPERTY_PREFIX = `${PROPERTY_PREFIX}inline-`;

/**
 * By CSS property, in the order of their rules. It is made without spreading: loops outside of functions
 * make the browser compile all of the script, in every frame.
 */
export const inlineOverrides: ReadonlyMap<string, InlineOverride> = new Map(
  Array.from(shortNames.keys())
    .concat(otherProperties)
    .map((cssProp) => {
      const customProp = `${INLINE_PROPERTY_PREFIX}${shortNames.get(cssProp) ?? cssProp}`;
      return [cssProp, { cssProp, customProp, dataAttr: `data-${customProp.slice(2)}` }];
    }),
);

/** Holds in a style what a mark writes into one of our own properties. */
export function getInlineName(name: string): string {
  return name.replace(PROPERTY_PREFIX, INLINE_PROPERTY_PREFIX);
}

/** By the custom property as well as by the marker attribute. */
export const overridesByMark: ReadonlyMap<string, InlineOverride> = new Map(
  Array.from(inlineOverrides.values()).flatMap((override) => [
    [override.customProp, override],
    [override.dataAttr, override],
  ]),
);

/** The rules behind the marker attributes. */
export function getInlineOverrideStyle(): string {
  const overrides = [...inlineOverrides.values()];
  return [
    ownBackgroundRule,
    ...overrides.map((override) => formatRule(override, '', ' !important')),
    // What is important there wins over all that is in no layer.
    `@layer ${OWN_LAYER} {`,
    ...overrides
      .filter(({ cssProp }) => attributeTargets.includes(cssProp))
      .map((override) => formatRule(override, WEAK_MARK)),
    ...overrides.map((override) => formatRule(override, STRONG_MARK, ' !important')),
    ...overrides.map(formatPlainPaint),
    getGroundStyle(),
    '}',
  ].join('\n');
}

/** A paint such as "none" or "currentColor" is not themed, and must not inherit the copies of another. */
function formatPlainPaint({ cssProp, dataAttr }: InlineOverride): string {
  if (!isPaint(cssProp)) return '';
  return `[${cssProp}]:not([${dataAttr}]) { ${getOwnName(cssProp)}: initial; ${getGroundName(cssProp)}: initial; }`;
}

/** Pages copy elements with their marks and clear the style of the copy, so a mark alone does nothing. */
function formatRule(
  { cssProp, customProp, dataAttr }: InlineOverride,
  mark: string,
  priority = '',
): string {
  const others = isPaint(cssProp)
    ? [getOwnName(cssProp), getGroundName(cssProp)]
        .map((name) => ` ${name}: var(${getInlineName(name)})${priority};`)
        .join('')
    : '';
  return `[${dataAttr}="${mark}"]:where([style]) { ${cssProp}: var(${customProp})${priority};${others} }`;
}
