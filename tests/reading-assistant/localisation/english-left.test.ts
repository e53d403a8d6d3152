/*
 * Visits the site's pages logged out and then logged in, and gathers the English found on them.
 * Texts on the list of exceptions are let through, and exceptions that no page needed fail the
 * test too.
 */
import { expect, test } from 'vitest';
import { findEnglishTexts } from './english-texts.ts';
import { visitSitePages } from './site-pages.ts';
import { staysEnglish } from './stays-english.ts';

/**
 * An exception of up to 20 characters must equal the whole text; a longer one may also be just its
 * beginning.
 */
const LONG = 20;

test('no page of the site has English left, but for a reason', async () => {
  const unused = new Set(Object.values(staysEnglish).flat());
  const beginnings = [...unused];
  const left: Record<string, string> = {};
  for (const loggedIn of [false, true]) {
    await visitSitePages(loggedIn, async (page, { path }) => {
      for (const text of await findEnglishTexts(page)) {
        const beginning = beginnings.find(
          (known) => text === known || (known.length > LONG && text.startsWith(known)),
        );
        if (beginning) unused.delete(beginning);
        else left[text] = path;
      }
    });
  }
  expect.soft(left).toEqual({});
  expect(unused, 'These are in Chinese now: take them off the list').toEqual(new Set());
}, 300_000);
