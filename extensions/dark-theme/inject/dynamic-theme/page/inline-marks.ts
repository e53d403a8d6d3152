// Writes themed values beside the page's own, and takes them out again.
import { iterateShadowHosts } from '../../dom/shadow-hosts.ts';
import { setPageAttribute, setPageProperty } from '../../dom/page-world.ts';
import { GROUND_ATTRIBUTE, PROPERTY_PREFIX } from '../marks.ts';
import { readStyle } from './hidden-colors.ts';
import { isStyledElement, type StyledElement } from './inline-colors.ts';
import {
  inlineOverrides,
  overridesByMark,
  STRONG_MARK,
  WEAK_MARK,
} from './inline-override-table.ts';
import { canBeSetAgain, canLoadFiles } from './plain-styles.ts';

/**
 * Writes custom properties of ours, and switches on the rules that apply them. Of a weak target, by its
 * CSS property, the page's rules win over the value.
 */
export function writeMarks(
  element: StyledElement,
  properties: ReadonlyMap<string, string>,
  weakTargets: ReadonlySet<string>,
): void {
  const strongTargets = writeStyle(element, properties);
  // Elements have few marks, and there are many kinds.
  for (const name of element.getAttributeNames()) {
    const override = overridesByMark.get(name);
    if (override && !properties.has(override.customProp)) element.removeAttribute(name);
  }
  for (const name of properties.keys()) {
    const override = overridesByMark.get(name);
    if (!override) continue;
    const { cssProp, dataAttr } = override;
    const strength = strongTargets.includes(cssProp) ? STRONG_MARK : '';
    const mark = weakTargets.has(cssProp) ? WEAK_MARK : strength;
    if (element.getAttribute(dataAttr) !== mark) element.setAttribute(dataAttr, mark);
  }
}

/** Gives the CSS properties whose marks have to be strong. */
function writeStyle(
  element: StyledElement,
  properties: ReadonlyMap<string, string>,
): readonly string[] {
  const text = element.getAttribute('style') ?? '';
  if (properties.size === 0 && !text.includes(PROPERTY_PREFIX)) return [];
  if (!text.includes('important')) {
    writeOwnProperties(element, properties);
    return [];
  }
  const weakened = weakenDeclarations(element, properties);
  const list = [...weakened.values()].join('|');
  writeOwnProperties(element, list ? new Map(properties).set(WEAKENED, list) : properties);
  return [...weakened.keys()];
}

/** Lists what is important without the theme, such as "color red|fill blue". */
const WEAKENED = `${PROPERTY_PREFIX}inline-important`;

/**
 * No rule wins over what is important in a style. So it is important only while it has no mark. Gives the
 * weakened declarations, by their CSS properties.
 */
function weakenDeclarations(
  element: StyledElement,
  properties: ReadonlyMap<string, string>,
): Map<string, string> {
  const { style } = element;
  const readableStyle = readStyle(element);
  // What a script has set anew is as important as the script says.
  const known = style.getPropertyValue(WEAKENED).split('|');
  const weakened = new Map<string, string>();
  for (const { cssProp, customProp } of inlineOverrides.values()) {
    const isMarked = properties.has(customProp);
    if (!isMarked && !known.some((text) => text.startsWith(`${cssProp} `))) continue;
    const value = readableStyle.getPropertyValue(cssProp);
    const declaration = `${cssProp} ${value}`;
    const isImportant = style.getPropertyPriority(cssProp) !== '';
    if (!value || !(isImportant || known.includes(declaration))) continue;
    if (isMarked === isImportant) {
      setPageProperty(style, cssProp, value, isMarked ? '' : 'important');
    }
    if (isMarked) weakened.set(cssProp, declaration);
  }
  return weakened;
}

function writeOwnProperties(element: StyledElement, properties: ReadonlyMap<string, string>): void {
  const text = element.getAttribute('style') ?? '';
  const pageText = getPageText(text);
  const canLoad = canLoadFiles(pageText);
  // A policy can leave styles to scripts, and forbid a text that is set again. What a script has set reads as
  // the browser writes it, and stays the same when the browser adds to it.
  const isFromScript = canLoad && element.style.cssText === text;
  if (!pageText || (canBeSetAgain(pageText) && !isFromScript)) {
    const newText = appendProperties(pageText, properties);
    if (!newText) element.removeAttribute('style');
    else if (newText === text) return;
    else if (canLoad) setPageAttribute(element, 'style', newText);
    else element.setAttribute('style', newText);
    return;
  }
  const { style } = element;
  for (const name of Array.from(style)) {
    if (name.startsWith(PROPERTY_PREFIX) && !properties.has(name)) style.removeProperty(name);
  }
  properties.forEach((value, name) => {
    if (style.getPropertyValue(name) !== value) style.setProperty(name, value);
  });
  if (style.length === 0) element.removeAttribute('style');
}

/** A semicolon within a string or an address ends nothing. */
const ownDeclarations = new RegExp(
  `(?<![^;\\s])${PROPERTY_PREFIX}[^\\s:;,()]+:(?:"[^"]*"|'[^']*'|url\\([^"')]*|[^"';])*;?\\s*`,
  'g',
);

/** Gives a style attribute without what is ours. */
export function getPageText(text: string): string {
  const rest = text.replace(ownDeclarations, '');
  // What follows a semicolon at once was added with it.
  const isAdded = rest.endsWith(';') && text.startsWith(PROPERTY_PREFIX, rest.length);
  return isAdded ? rest.slice(0, -1) : rest.trimEnd();
}

/** Rules of pages, and of ad blockers, look for how a style begins. */
function appendProperties(text: string, properties: ReadonlyMap<string, string>): string {
  const ownText = Array.from(properties, ([name, value]) => `${name}: ${value}`).join('; ');
  if (!text || !ownText) return text || ownText;
  return text.endsWith(';') ? `${text} ${ownText}` : `${text};${ownText}`;
}

/** Takes every override out of the page, also those of an earlier copy of this script. */
export function removeInlineOverrides(): void {
  const markers = [
    GROUND_ATTRIBUTE,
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
    if (isStyledElement(element)) writeStyle(element, new Map());
  }
}
