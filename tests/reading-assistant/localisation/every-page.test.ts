/*
 * Serves stored markup for each page of the site, with extra words put into names and stories, and
 * reads the result once the assistant has run. Three things must come out empty: English without a
 * listed reason, added words that were translated, and exceptions that went unused.
 */
import { expect, test } from 'vitest';
import { answer, openPage } from '../../harness/index.ts';
import { findEnglishTexts } from './english-texts.ts';
import { addedWord, addToNames, sitePages } from './site-pages.ts';
import { staysEnglish } from './stays-english.ts';

const LONG = 20;
/**
 * The lazy match ends at the first paragraph after the chapters begin; [^] also crosses line
 * breaks.
 */
const storyStart = /(<div id="chapters"[^]*?<p>)/;
const rendering = '无CP';
/**
 * Finds the rendering after a Latin letter, digit or bracket, as in "Asagiri 无CP", or before an
 * untranslated ", Works". The dot stops at line breaks, so each match is one line.
 */
const changedText = new RegExp(`.*(?:[\\w)] ${rendering}|${rendering}, Works).*`, 'g');

test('every page is in Chinese, with names and stories as people wrote them', async () => {
  const unused = new Set(Object.values(staysEnglish).flat());
  const beginnings = [...unused];
  const left: Record<string, string> = {};
  const changed: Record<string, string> = {};
  for (const loggedIn of [false, true]) {
    const page = await openPage('archiveofourown.org/', { loggedIn });
    for (const { path, markup } of sitePages.filter((row) => row.loggedIn === loggedIn)) {
      const body = addToNames(markup).replace(storyStart, `$1${addedWord}, Works `);
      answer(`archiveofourown.org${path}`, { body });
      await page.goto(`https://archiveofourown.org${path}`);
      await page.waitForFunction(() => window.yarrowen_running);
      for (const text of await findEnglishTexts(page)) {
        const beginning = beginnings.find(
          (known) => text === known || (known.length > LONG && text.startsWith(known)),
        );
        if (beginning) unused.delete(beginning);
        else left[text] = path;
      }
      const text = await page.$eval('body', ({ textContent }) => textContent);
      for (const line of text.match(changedText) ?? []) changed[line.trim()] = path;
    }
  }
  // Soft, so that one run reports all the lists.
  expect.soft(left).toEqual({});
  expect.soft(changed).toEqual({});
  expect(unused, 'These are in Chinese now: take them off the list').toEqual(new Set());
}, 300_000);
