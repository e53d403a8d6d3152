/*
 * Puts a word the assistant translates behind names and at the start of stories, then visits the
 * pages and gathers the lines where it was translated all the same.
 */
import { expect, test } from 'vitest';
import { answer } from '../../harness/index.ts';
import { namePattern, sitePages, visitSitePages } from './site-pages.ts';

/** Means "no relationships" on the site, and is a name in many places. */
const word = 'Gen';
const rendering = '无CP';

/**
 * Runs to the first paragraph after the chapters begin, across line breaks.
 */
const storyStart = /(<div id="chapters"[^]*?<p>)/;

function addWord(markup: string): string {
  return markup
    .replace(/>[^<]+(?=<)/g, (text) => text.replace(namePattern, `$& ${word}`))
    .replace(storyStart, `$1${word}, Works `);
}

test.each([false, true])(
  'names and stories stay as people wrote them, logged in: %s',
  async (loggedIn) => {
    for (const { path, markup } of sitePages.filter((page) => page.loggedIn === loggedIn)) {
      answer(`archiveofourown.org${path}`, { body: addWord(markup) });
    }
    const changed: string[] = [];
    await visitSitePages(loggedIn, async (page, { path }) => {
      const text = await page.$eval('body', ({ textContent }) => textContent);
      // The rendering counts only behind a name or before ", Works", so it may appear elsewhere.
      const found = text.match(new RegExp(`.*(?:[\\w)] ${rendering}|${rendering}, Works).*`, 'g'));
      changed.push(...(found ?? []).map((line) => `${path}: ${line.trim()}`));
    });
    expect(changed).toEqual([]);
  },
  300_000,
);
