/*
 * Gathers the colours and images that an element carries in its own attributes, and pairs each
 * with the property it sets and the property by whose rules it is themed. Presentation attributes
 * and the style attribute are read by separate functions, so a caller that wants everything has to
 * combine both lists. Attribute values in legacy notation are first turned into ones that CSS
 * reads alike. The style is taken from its text where that is plain enough, and otherwise from the
 * parsed style, a path on which `readStyle` can take the theme's marks off the element.
 */
import { iterateCSSDeclarations } from '../../dom/css-rules.ts';
import { getAbsoluteURL } from '../../dom/urls.ts';
import { writeURL } from '../resources/css-urls.ts';
import { readStyle } from './hidden-colors.ts';
import { inlineOverrides } from './inline-override-table.ts';
import { PROPERTY_PREFIX } from '../marks.ts';
import { parseColorWithCache } from '../../../shared/colors/parse.ts';
import { getTone } from '../drawings/tones.ts';
import { isPartOfLogo } from './logo-colors.ts';
import { readPlainColors } from './plain-styles.ts';

export type StyledElement = HTMLElement | SVGElement | MathMLElement;

/** A colour or image that an element carries itself. */
export interface InlineColor {
  /** The CSS property that it sets. */
  target: string;
  /** The CSS property by whose rules it is themed. */
  role: string;
  value: string;
}

/** Attributes that can hold such a colour. */
export const INLINE_STYLE_ATTRS = [
  'style',
  'fill',
  'stop-color',
  'stroke',
  'bgcolor',
  'color',
  'mathcolor',
  'background',
];

const SVG_NAMESPACE = 'http://www.w3.org/2000/svg';

/**
 * An element without a namespace gives null, which is not in the set, so it counts as not styled.
 */
const styledNamespaces: ReadonlySet<string | null> = new Set([
  'http://www.w3.org/1999/xhtml',
  SVG_NAMESPACE,
  'http://www.w3.org/1998/Math/MathML',
]);

/** To ask for an element's class takes several times as long. */
export function isStyledElement(element: Element): element is StyledElement {
  return styledNamespaces.has(element.namespaceURI);
}

export function isSVGElement(element: Element): element is SVGElement {
  return element.namespaceURI === SVG_NAMESPACE;
}

/** Leaves out the style, which wins over them. */
export function getAttributeColors(element: StyledElement): InlineColor[] {
  const colors: InlineColor[] = [];
  const bgcolor = element.getAttribute('bgcolor');
  if (bgcolor) {
    const property = 'background-color';
    colors.push({ target: property, role: property, value: readLegacyColor(bgcolor) });
  }
  const background = element.getAttribute('background');
  if (background && isPageGround(element)) {
    const property = 'background-image';
    const value = writeURL(getAbsoluteURL(document.baseURI, background));
    colors.push({ target: property, role: property, value });
  }
  // An empty "color" still keeps "mathcolor" from being read, since only a missing attribute falls
  // through.
  const color = element.getAttribute('color') ?? element.getAttribute('mathcolor');
  // The colour of a pinned tab's icon is none of the page's.
  if (color && element.getAttribute('rel') !== 'mask-icon') {
    colors.push({ target: 'color', role: 'color', value: readLegacyColor(color) });
  }
  const stroke = element.getAttribute('stroke');
  if (stroke) {
    const isLine = element instanceof SVGLineElement || element instanceof SVGTextElement;
    colors.push({ target: 'stroke', role: isLine ? 'border-color' : 'color', value: stroke });
  }
  if (isSVGElement(element)) colors.push(...getSVGAttributeColors(element));
  return colors;
}

/** The browser reads colour attributes without "#", and fills up short ones. */
function readLegacyColor(color: string): string {
  // "f00" becomes "#f00", and "#abcd" becomes "#abcd00", as CSS would take its fourth digit for
  // opacity. Names such as "red" don't match and come back unchanged.
  const digits = /^#?([\da-f]+)$/i.exec(color)?.[1];
  if (digits?.length === 4) return `#${digits}00`;
  return digits?.length === 3 || digits?.length === 6 ? `#${digits}` : color;
}

function getSVGAttributeColors(element: SVGElement): InlineColor[] {
  const colors: InlineColor[] = [];
  const fill = getFill(element);
  if (fill) colors.push({ target: 'fill', role: 'color', value: fill });
  const stopColor = element.getAttribute('stop-color');
  if (stopColor) {
    const color = parseColorWithCache(stopColor);
    // A dark stop in a gradient that strokes something is themed like text, as a background's
    // rules could leave the line dark on dark. The document is searched only for dark stops.
    const isInk =
      isPartOfLogo(element) ||
      (color && getTone(color) === 'dark' && isGradientOfLine(element.parentElement));
    const role = isInk ? 'color' : 'background-color';
    colors.push({ target: 'stop-color', role, value: stopColor });
  }
  return colors;
}

function isGradientOfLine(gradient: Element | null): boolean {
  if (!gradient?.id) return false;
  // An id may hold quotes or backslashes, which would end the string in the selector early.
  const id = CSS.escape(gradient.id);
  return gradient.closest('svg')?.querySelector(`[stroke="url(#${id})"]`) !== null;
}

function getFill(element: SVGElement): string | null {
  const fill = element.getAttribute('fill');
  // "none" paints nothing, and "currentcolor" follows the text colour, which is themed by itself.
  return fill === 'none' || fill?.toLowerCase() === 'currentcolor' ? null : fill;
}

function isSVGText(element: Element): boolean {
  return element instanceof SVGTextContentElement;
}

export function getStyleColors(element: StyledElement): InlineColor[] {
  const text = element.getAttribute('style');
  if (!text) return [];
  const colors: InlineColor[] = [];
  const add = (property: string, value: string): void => {
    // Our own properties stand in the same attribute. Without this, themed values would be themed
    // again.
    if (property.startsWith(PROPERTY_PREFIX)) return;
    const isImage = property === 'background-image' && value.includes('url(');
    if (isImage && !isPageGround(element)) return;
    // Custom properties pass whatever their name; others need an entry in the table, or no mark
    // could apply the result.
    if (!property.startsWith('--') && !inlineOverrides.has(property)) return;
    const role = property === 'fill' && isSVGText(element) ? 'color' : property;
    colors.push({ target: property, role, value });
  };
  const plainColors = readPlainColors(text);
  if (plainColors) plainColors.forEach(([property, value]) => add(property, value));
  else iterateCSSDeclarations(readStyle(element), add);
  return colors;
}

export function isPageGround(element: Element): boolean {
  return element === document.documentElement || element === document.body;
}
