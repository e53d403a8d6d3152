// Writes themed values beside the page's own, and takes them out again.
import { iterateShadowHosts } from '../../dom/shadow-hosts.ts';
import { INLINE_INVERT_ATTRIBUTE, PROPERTY_PREFIX } from '../marks.ts';
import { isStyledElement, type StyledElement } from './inline-colors.ts';
import { inlineOverrides, WEAK_MARK } from './inline-override-table.ts';
import { isPlainStyle } from './plain-styles.ts';

/**
 * Writes custom properties of ours, and switches on the rules that apply them. Of a weak target, by its
 * CSS property, the page's rules win over the value.
 */
export function writeMarks(
  element: StyledElement,
  properties: ReadonlyMap<string, string>,
  weakTargets: ReadonlySet<string>,
): void {
  writeOwnProperties(element, properties);
  for (const { cssProp, customProp, dataAttr } of inlineOverrides.values()) {
    const mark = weakTargets.has(cssProp) ? WEAK_MARK : '';
    if (!properties.has(customProp)) element.removeAttribute(dataAttr);
    else if (element.getAttribute(dataAttr) !== mark) element.setAttribute(dataAttr, mark);
  }
}

function writeOwnProperties(element: StyledElement, properties: ReadonlyMap<string, string>): void {
  const text = element.getAttribute('style') ?? '';
  if (isPlainStyle(text)) {
    if (properties.size > 0) element.setAttribute('style', appendProperties(text, properties));
    return;
  }
  const { style } = element;
  removeOwnProperties(element, (name) => !properties.has(name));
  properties.forEach((value, name) => {
    if (style.getPropertyValue(name) !== value) style.setProperty(name, value);
  });
}

/** Rules of pages, and of ad blockers, look for how a style begins. */
function appendProperties(text: string, properties: ReadonlyMap<string, string>): string {
  const ownTexts = Array.from(properties, ([name, value]) => `${name}: ${value}`);
  return [text.replace(/;?\s*$/, ''), ...ownTexts].filter(Boolean).join('; ');
}

function removeOwnProperties(element: StyledElement, isUnwanted: (name: string) => boolean): void {
  const { style } = element;
  const names = Array.from(style).filter(
    (name) => name.startsWith(PROPERTY_PREFIX) && isUnwanted(name),
  );
  for (const name of names) style.removeProperty(name);
  if (names.length > 0 && style.length === 0) element.removeAttribute('style');
}

/** Takes every override out of the page, also those of an earlier copy of this script. */
export function removeInlineOverrides(): void {
  const markers = [
    INLINE_INVERT_ATTRIBUTE,
    ...Array.from(inlineOverrides.values(), ({ dataAttr }) => dataAttr),
  ];
  removeOverridesWithin(document, markers);
  iterateShadowHosts(document, ({ shadowRoot }) => removeOverridesWithin(shadowRoot, markers));
}

function removeOverridesWithin(root: Document | ShadowRoot, markers: readonly string[]): void {
  const selectors = markers.map((name) => `[${name}]`);
  const elements = root.querySelectorAll([`[style*="${PROPERTY_PREFIX}"]`, ...selectors].join());
  for (const element of elements) {
    for (const name of markers) element.removeAttribute(name);
    if (isStyledElement(element)) removeOwnProperties(element, () => true);
  }
}
