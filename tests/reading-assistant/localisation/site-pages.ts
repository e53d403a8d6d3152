// All stand-in pages of the reading site, apart from the texts of its help dialogs.
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Page } from 'puppeteer-core';
import { root } from '../../../tools/bundles.mjs';
import { openPage } from '../../harness/index.ts';

interface SitePage {
  path: string;
  markup: string;
  loggedIn: boolean;
}

const folder = join(root, 'stand-in-site/archiveofourown.org');
const read = (file: string) => readFileSync(join(folder, file), 'utf8');

export const sitePages: SitePage[] = ['reading.json', 'forms.json']
  .flatMap((list) => JSON.parse(read(list)) as (Omit<SitePage, 'markup'> & { file: string })[])
  .filter(({ file }) => !file.startsWith('pages/help/'))
  .map(({ path, file, loggedIn }) => ({ path, loggedIn, markup: read(file) }));

const NAME_LINK =
  /class="tag"|rel="author"|href="\/(works\/\d+|series\/\d+|tag_sets\/\d+|collections\/(?!new)\w+|users\/\w+\/pseuds\/(?!new)[^"/]+)"/;

/** Of tags, people, works, series and collections. */
const names = sitePages
  .flatMap(({ markup }) => [...markup.matchAll(/<a ([^>]*)>([^<]+)<\/a>/g)])
  .filter(([, attributes = '', text]) => {
    return NAME_LINK.test(attributes) || attributes.includes(`href="/users/${text}"`);
  })
  .map(([, , text = '']) => text.replaceAll('&amp;', '&').replaceAll('&#39;', "'").trim());

/** Matches a name anywhere in a text. */
export const namePattern = new RegExp(
  String.raw`(?<!\w)(?:${[...new Set(names)]
    // Some begin others.
    .toSorted((a, b) => b.length - a.length)
    .map((name) => name.replace(/[.*+?^${}()|[\]\\]/g, String.raw`\$&`))
    .join('|')})(?!\w)`,
  'g',
);

/** Shows the pages one after the other, each as soon as it is in Chinese. */
export async function visitSitePages(
  loggedIn: boolean,
  look: (page: Page, sitePage: SitePage) => Promise<void>,
): Promise<void> {
  const page = await openPage('archiveofourown.org/', { loggedIn });
  for (const sitePage of sitePages.filter((candidate) => candidate.loggedIn === loggedIn)) {
    await page.goto(`https://archiveofourown.org${sitePage.path}`);
    await page.waitForFunction(() => window.yarrowen_running);
    await look(page, sitePage);
  }
}
