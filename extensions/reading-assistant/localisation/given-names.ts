import { findWord } from './text-lookup.ts';

/** Some tags are words of the site. */
const TAGS = 'a.tag, .tag.home > .header > h2, li.fandom > .heading';
/** Where people and collections are named, most of them without a link to them. */
const NAMES = [
  '.byline > a',
  'a.byline',
  'span.byline',
  '.claims.listbox li',
  'select[name*="author_attributes"] > option',
  '.collection.home > .heading > .title',
].join();
/** A person, a work, a series, a collection or a tag set itself, not one of its pages. */
const NAMED_ADDRESS =
  /^(?:\/users\/[^/]+(?:\/pseuds\/[^/]+)?(?:\/gifts)?|(?:\/collections\/[^/]+)?\/(?:works|assignments)\/\d+|\/(?:series|tag_sets)\/\d+|\/collections\/[^/]+)$/;
const INTERFACE = '.navigation, .actions, .menu, .previous, .next';

/** Tells whether an element's text is a name that people gave: the heroine May is no month. */
export function isGivenName(element: Element, text: string): boolean {
  // "May (Guest)"
  if (element.nextElementSibling?.classList.contains('role')) return true;
  if (element.matches(NAMES)) return true;
  const name = text.trim();
  if (element.matches(TAGS)) return !findWord(name);
  if (element.tagName !== 'A') return false;
  const address = element.getAttribute('href')?.replace(location.origin, '') ?? '';
  if (!NAMED_ADDRESS.test(address)) return false;
  return address.endsWith(`/${encodeURIComponent(name)}`) || !element.closest(INTERFACE);
}
