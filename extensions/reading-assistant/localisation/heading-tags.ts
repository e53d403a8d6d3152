import { isLocalised, markLocalised } from './localised-mark.ts';
import { findWord } from './text-lookup.ts';

/** A tag in a heading is a name, or one of the site's own words. */
export function translateHeadingTags(): void {
  for (const link of document.querySelectorAll('h2.heading a.tag')) {
    if (isLocalised(link)) continue;
    const text = findWord(link.textContent.trim());
    if (text) link.textContent = text;
    markLocalised(link);
  }
}
