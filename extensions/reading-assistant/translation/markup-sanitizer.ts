/** Translations are markup from outside: what they bring into the page, the source must hold too. */
import { parseMarkup } from './markup.ts';

/** Their content is no markup, or runs. */
const NEVER_KEPT = 'script, style, noscript';
/** Services translate what these say. */
const TEXT_ATTRIBUTES = new Set(['alt', 'aria-label', 'title']);

/** A comment, a whole tag, or a bracket that starts neither. */
const TAG_OR_BRACKET = /<!--[^]*?-->|<\/?([a-z][a-z\d]*)(?:\s(?:[^<>"]|"[^"]*")*)?\/?>|</gi;

/**
 * Gives a unit's translation with no other elements and attributes than the unit has. Brackets that
 * are part of the text, as in "<Y/N>", stay text.
 */
export function sanitizeMarkup(markup: string, source: Element): string {
  const sourceParts = [...source.querySelectorAll('*')];
  const tags = getTags(sourceParts);
  const attributes = collectAttributes(sourceParts);
  const template = parseMarkup(escapeTextBrackets(markup, tags, source.textContent));
  for (const part of template.content.querySelectorAll(NEVER_KEPT)) part.remove();
  for (const part of template.content.querySelectorAll('*')) {
    if (part instanceof HTMLElement && tags.has(part.localName))
      restoreAttributes(part, attributes);
    else part.replaceWith(...part.childNodes);
  }
  return template.innerHTML;
}

/** Gives the inner markup of a unit that came back whole, its own tag included. */
export function getInnerMarkup(markup: string, source: Element): string {
  const tags = getTags([source, ...source.querySelectorAll('*')]);
  const { content } = parseMarkup(escapeTextBrackets(markup, tags, source.textContent));
  return content.firstElementChild?.innerHTML ?? '';
}

function getTags(elements: Element[]): Set<string> {
  return new Set(elements.map(({ localName }) => localName));
}

function escapeTextBrackets(markup: string, tags: Set<string>, sourceText: string): string {
  const lowerCasedText = sourceText.toLowerCase();
  const isTag = (name: string) =>
    tags.has(name) || (isElementName(name) && !lowerCasedText.includes(`<${name}`));
  return markup.replace(TAG_OR_BRACKET, (found, name?: string) => {
    if (found.startsWith('<!--')) return '';
    return name && isTag(name.toLowerCase()) ? found : found.replaceAll('<', '&lt;');
  });
}

function isElementName(name: string): boolean {
  // Its end tag would end the template that the markup is read in.
  return name !== 'template' && !(document.createElement(name) instanceof HTMLUnknownElement);
}

/** The source's attributes, found by element, name and value. */
function collectAttributes(parts: Element[]): Map<string, string> {
  const attributes = new Map<string, string>();
  for (const { localName, attributes: own } of parts) {
    for (const { name, value } of own) attributes.set(describe(localName, name, value), value);
  }
  return attributes;
}

function describe(tag: string, name: string, value: string): string {
  // Cleaning a translation may have moved blanks.
  return `${tag} ${name} ${TEXT_ATTRIBUTES.has(name) ? '' : value.replace(/\s+/g, '')}`;
}

function restoreAttributes(part: Element, allowed: Map<string, string>): void {
  for (const name of part.getAttributeNames()) {
    const value = part.getAttribute(name) ?? '';
    const original = allowed.get(describe(part.localName, name, value));
    if (original === undefined || name.startsWith('on')) part.removeAttribute(name);
    else if (!TEXT_ATTRIBUTES.has(name)) part.setAttribute(name, original);
  }
}
