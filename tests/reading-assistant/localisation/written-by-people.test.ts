import { expect, test } from 'vitest';
import { answer } from '../../harness/index.ts';
import { sitePages, visitSitePages } from './site-pages.ts';

/** Means "no relationships" on the site, and is a name in many places. */
const word = 'Gen';

const nameLink =
  /(<a [^>]*(?:rel="author"|class="tag"|href="\/(?:works|series)\/\d+")[^>]*>)([^<]+)(?=<\/a>)/g;
const paragraph = /(<div class="userstuff[^>]*>\s*(?:<h3[^>]*>.*?<\/h3>\s*)?<p>)/g;

test('names and stories stay as people wrote them', async () => {
  for (const { path, markup } of sitePages) {
    const body = markup.replace(nameLink, `$1$2 ${word}`).replace(paragraph, `$1${word}, Works `);
    answer(`archiveofourown.org${path}`, { body });
  }
  const changed: string[] = [];
  await visitSitePages(true, async (page, { path }) => {
    const texts = await page.$$eval(
      'a[rel="author"], a.tag, h4.heading a[href^="/works/"], .userstuff > p:first-of-type',
      (elements) => elements.map((element) => element.textContent),
    );
    changed.push(
      ...texts.filter((text) => text.includes('无CP')).map((text) => `${path}: ${text}`),
    );
  });
  expect(changed).toEqual([]);
}, 120_000);
