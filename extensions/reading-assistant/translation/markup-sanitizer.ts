/** Translations are markup from outside: what they bring into the page, the source must hold too. */
import { parseMarkup } from '../core/markup.ts';

/** Their content is no markup, or runs. */
const NEVER_KEPT = 'script, style, noscript';
/** Services translate what these say. */
const TEXT_ATTRIBUTES = new Set(['alt', 'aria-label', 'title']);

/** A comment, a whole tag, or a bracket that starts neither. */
const TAG_OR_BRACKET = /<!--[^]*?-->|<\/?([a-z][a-z\d]*)(?:\s(?:[^<>"]|"[^"]*")*)?\/?>|</gi;

const ESCAPED_TAG = /&lt;(\/?([a-z][a-z\d]*)(?:\s(?:(?!&[lg]t;)[^<>])*)?\/?)&gt;/gi;

/**
 * Reads a unit's translation and leaves no other elements and attributes in it than the unit has.
 * Its brackets have been through `escapeTextBrackets`.
 */
export function sanitizeMarkup(markup: string, source: Element): HTMLTemplateElement {
  const originals = groupByTag(source);
  const template = parseMarkup(markup);
  for (const part of template.content.querySelectorAll(NEVER_KEPT)) part.remove();
  for (const part of template.content.querySelectorAll('*')) {
    const isKnown = part instanceof HTMLElement && originals.has(part.localName);
    if (!isKnown) part.replaceWith(...part.childNodes);
  }
  for (const [tag, parts] of groupByTag(template.content)) {
    restoreAttributes(parts, originals.get(tag) ?? []);
  }
  return template;
}

/** Gives the inner markup of a unit that came back whole, its own tag included. */
export function getInnerMarkup(markup: string, source: Element): string {
  const parts = [source, ...source.querySelectorAll('*')];
  const { content } = parseMarkup(escapeTextBrackets(markup, source, parts));
  return content.firstElementChild?.innerHTML ?? '';
}

function groupByTag(root: ParentNode): Map<string, Element[]> {
  return Map.groupBy(root.querySelectorAll('*'), ({ localName }) => localName);
}

/** Services take brackets that are part of the text, as in "<Y/N>", out of their entities. */
export function escapeTextBrackets(
  markup: string,
  source: Element,
  parts = [...source.querySelectorAll('*')],
): string {
  const tags = new Set(parts.map(({ localName }) => localName));
  const isTag = (name: string) => tags.has(name) || isForeignTag(name, source);
  return markup.replace(TAG_OR_BRACKET, (found, name?: string) => {
    if (found.startsWith('<!--')) return '';
    return name && isTag(name.toLowerCase()) ? found : found.replaceAll('<', '&lt;');
  });
}

/** Models escape tags now and then. */
export function unescapeTags(markup: string, source: Element): string {
  return markup.replace(ESCAPED_TAG, (found, tag: string, name: string) =>
    isForeignTag(name.toLowerCase(), source) ? `<${tag.replaceAll('&quot;', '"')}>` : found,
  );
}

/** Whether it is a tag that the source's own text does not name. */
function isForeignTag(name: string, source: Element): boolean {
  return isElementName(name) && !new RegExp(`</?${name}`, 'i').test(source.textContent);
}

function isElementName(name: string): boolean {
  // Its end tag would end the template that the markup is read in.
  return name !== 'template' && !(document.createElement(name) instanceof HTMLUnknownElement);
}

/** Gives the parts of a translation the attributes of the source's parts with the same tag. */
function restoreAttributes(parts: Element[], originals: Element[]): void {
  if (![...parts, ...originals].some((part) => part.hasAttributes())) return;
  if (parts.length !== originals.length) {
    for (const part of parts) removeUnknownAttributes(part, originals);
    return;
  }
  const waiting = [...originals];
  // Another language may name things in another order: what came back unchanged tells its place.
  const changed = parts.filter((part) => {
    const attributes = describeAttributes(part);
    const index = waiting.findIndex((original) => describeAttributes(original) === attributes);
    if (index >= 0) copyAttributes(waiting.splice(index, 1)[0]!, part);
    return index < 0;
  });
  for (const [index, part] of changed.entries()) copyAttributes(waiting[index]!, part);
}

function removeUnknownAttributes(part: Element, originals: Element[]): void {
  for (const name of part.getAttributeNames()) {
    const value = part.getAttribute(name);
    const isKnown = originals.some((original) =>
      TEXT_ATTRIBUTES.has(name)
        ? original.hasAttribute(name)
        : original.getAttribute(name) === value,
    );
    if (!isKnown || isEventHandler(name)) part.removeAttribute(name);
  }
}

function describeAttributes(part: Element): string {
  return part
    .getAttributeNames()
    .filter((name) => !TEXT_ATTRIBUTES.has(name))
    .map((name) => `${name}=${part.getAttribute(name)}`)
    .join('\n');
}

function copyAttributes(original: Element, part: Element): void {
  const translated = new Map(
    part.getAttributeNames().map((name) => [name, part.getAttribute(name)]),
  );
  for (const name of translated.keys()) part.removeAttribute(name);
  for (const attribute of original.attributes) {
    if (isEventHandler(attribute.name)) continue;
    const copy = attribute.cloneNode() as Attr;
    if (TEXT_ATTRIBUTES.has(copy.name)) copy.value = translated.get(copy.name) ?? copy.value;
    part.setAttributeNode(copy);
  }
}

function isEventHandler(attribute: string): boolean {
  return attribute.startsWith('on');
}
