import { isLocalised, markLocalised } from './localised-mark.ts';
import { findWord } from './text-lookup.ts';

/** A tag in a heading is a name, or one of the site's own words. */
export function translateHeadingTags(): void {
  // A page can have thousands of tags, but few headings.
  const headings = [...document.querySelectorAll('h2.heading')];
  for (const link of headings.flatMap((heading) => [...heading.querySelectorAll('a.tag')])) {
    if (isLocalised(link)) continue;
    const text = findWord(link.textContent.trim());
    if (text) link.textContent = text;
    markLocalised(link);
  }
}
