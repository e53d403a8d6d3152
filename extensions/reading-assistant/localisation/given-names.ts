import { findWord } from './text-lookup.ts';

/** Some tags are words of the site. */
const TAGS = [
  'a.tag',
  '.tag.home > .header > h2',
  'li.fandom > .heading',
  'ol.tags.index > li',
  // A person's fandoms. The links between pages of their works name more than the fandom.
  'a[href*="?fandom_id="]:not([href*="&"])',
].join();
/** What stands directly in these is often a name: "Asagiri Gen" has no word to replace. */
const LABELS = 'a, option, label > span, h2, h3.title';
/** A person, a work, a series, a collection or a tag set itself, not one of its pages. */
const NAMED_ADDRESS =
  /^(?:\/users\/[^/]+(?:\/pseuds\/[^/]+)?(?:\/gifts)?|(?:\/collections\/[^/]+)?\/(?:works|assignments)\/\d+|\/(?:series|tag_sets)\/\d+|\/collections\/[^/]+)$/;
const INTERFACE = '.navigation, .actions, .menu, .previous, .next';

/**
 * Tells whether an element's text is a name that people gave: the heroine May is no month. What is
 * always one stands among the dictionary's regions.
 */
export function isGivenName(element: Element, text: string): boolean {
  // "May (Guest)"
  if (element.nextElementSibling?.classList.contains('role')) return true;
  const name = text.trim();
  if (element.matches(TAGS)) return !findWord(name);
  if (element.tagName !== 'A') return false;
  const address = element.getAttribute('href')?.replace(location.origin, '') ?? '';
  if (!NAMED_ADDRESS.test(address)) return false;
  return address.endsWith(`/${encodeURIComponent(name)}`) || !element.closest(INTERFACE);
}

/** Tells whether a text here counts only as a whole, as words within it may belong to a name. */
export function isLabel(element: Element): boolean {
  return element.matches(LABELS);
}
