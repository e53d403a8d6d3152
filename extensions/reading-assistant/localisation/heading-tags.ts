import { isLocalised, markLocalised } from './localised-mark.ts';
import { pageConfig } from './page-config.ts';

/** A tag in a heading is a name, or a word that the dictionary has as a whole. */
export function translateHeadingTags(): void {
  for (const link of document.querySelectorAll('h2.heading a.tag')) {
    if (isLocalised(link)) continue;
    const name = link.textContent.trim();
    const { staticDict, globalFlexibleDict, pageFlexibleDict } = pageConfig;
    const text = pageFlexibleDict.get(name) ?? globalFlexibleDict.get(name) ?? staticDict.get(name);
    if (text) link.textContent = text;
    markLocalised(link);
  }
}
