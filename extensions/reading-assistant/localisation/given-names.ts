import { findWord } from './text-lookup.ts';

/** A person, a work, a series, a collection or a tag set itself, not one of its pages. */
const NAMED_ADDRESS =
  /^\/(?:users\/[^/]+(?:\/pseuds\/[^/]+)?|works\/\d+|series\/\d+|tag_sets\/\d+|collections\/[^/]+)$/;
const INTERFACE = '.navigation, .actions, .menu, .previous, .next';

/** Tells whether an element's text is a name that people gave: the heroine May is no month. */
export function isGivenName(element: Element, text: string): boolean {
  // "May (Guest)"
  if (element.nextElementSibling?.classList.contains('role')) return true;
  if (element.tagName !== 'A') return false;
  const name = text.trim();
  if (element.classList.contains('tag')) return !findWord(name);
  const address = element.getAttribute('href') ?? '';
  if (!NAMED_ADDRESS.test(address)) return false;
  return address.endsWith(`/${encodeURIComponent(name)}`) || !element.closest(INTERFACE);
}
