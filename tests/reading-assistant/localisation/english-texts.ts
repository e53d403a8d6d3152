// Finds the English that a page of the site still shows, or reads out, to its readers.
import type { Page } from 'puppeteer-core';
import { regions } from '../../../extensions/reading-assistant/localisation/dictionary/regions.ts';
import { namePattern, removeFromNames } from './site-pages.ts';

/** What people wrote, and the assistant's own menu. Rewritten parts are looked at. */
const SKIPPED = [
  ...(regions['*'] ?? []).filter((selector) => !selector.startsWith('[data-')),
  '.userstuff',
  '.notranslate',
  // Tags of the news
  '.news dd.tags',
  // Languages by their own names, time zones, encodings and the words of CSS
  ...['language_id', 'locale', 'time_zone', 'encoding', 'media', 'ie_condition'].map(
    (name) => `select[name*="${name}"]`,
  ),
].join(', ');

/** Names that the site has in Latin letters everywhere, and the little that its bylines say. */
const LATIN_WORDS =
  /\S+@\S+|\b(Archive of Our Own|Archive|AO3|OTW|DMCA|TIDA|RSS|URLs?|HTML|CSS|PNG|JPEG|GIF|AZW3|EPUB|MOBI|PDF|IE|UTC|GPL\S+|Ctrl|Cmd|Ray ID|ID|IP|CP|by|for)\b/g;

export async function findEnglishTexts(page: Page): Promise<string[]> {
  const texts = await page.evaluate((skipped) => {
    const found = new Set<string>();
    const walker = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT);
    while (walker.nextNode()) {
      const { parentElement: parent, data } = walker.currentNode as Text;
      if (!/[a-z]{2}/i.test(data) || parent?.closest(skipped)) continue;
      // A sentence counts as one text, whatever links it has.
      found.add(parent?.closest('p, li, dd, dt, label, td, h2, h3, h4, h5')?.textContent ?? data);
    }
    const labels = ['title', 'aria-label', 'placeholder', 'alt', 'data-confirm', 'value'];
    for (const element of document.querySelectorAll(
      '[title], [aria-label], [placeholder], [alt], [data-confirm], input[type=submit]',
    )) {
      if (element.matches('a.help, [type=hidden]') || element.parentElement?.closest(skipped))
        continue;
      for (const label of labels) {
        const isShown = label !== 'value' || element.matches('[type=submit], [type=button]');
        if (isShown) found.add(element.getAttribute(label) ?? '');
      }
    }
    return [...found];
  }, SKIPPED);
  return texts.map((text) => removeFromNames(text.replace(/\s+/g, ' ').trim())).filter(isEnglish);
}

function isEnglish(text: string): boolean {
  return /[a-z]{2}/i.test(text.replace(namePattern, '').replace(LATIN_WORDS, ''));
}
