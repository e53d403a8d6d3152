// All stand-in pages of the reading site, apart from the texts of its help dialogs.
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { sharedTexts } from '../../../extensions/reading-assistant/localisation/dictionary/shared-texts.ts';
import { sharedWords } from '../../../extensions/reading-assistant/localisation/dictionary/shared-words.ts';
import { root } from '../../../tools/bundles.mjs';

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

/** Links to works that don't say their names. */
const WORDING = /^here$|^&#8592;|&#8594;$/;

/** Of tags, people, works, series and collections. */
const names = sitePages
  .flatMap(({ markup }) => [...markup.matchAll(/<a ([^>]*)>([^<]+)<\/a>/g)])
  .filter(([, attributes = '', text]) => {
    return NAME_LINK.test(attributes) || attributes.includes(`href="/users/${text}"`);
  })
  .map(([, , text = '']) => text.replaceAll('&amp;', '&').replaceAll('&#39;', "'").trim())
  .filter((text) => !(text in sharedTexts) && !(text in sharedWords) && !WORDING.test(text));

/** Matches a name anywhere in a text. */
export const namePattern = new RegExp(
  String.raw`(?<!\w)(?:${[...new Set(names)]
    // Some begin others.
    .toSorted((a, b) => b.length - a.length)
    .map((name) => name.replace(/[.*+?^${}()|[\]\\]/g, String.raw`\$&`))
    .join('|')})(?!\w)`,
  'g',
);

/** Means "no relationships" on the site: the test of all pages sets it behind every name. */
export const addedWord = 'Gen';

const nameWithWord = new RegExp(`(${namePattern.source}) ${addedWord}`, 'g');

export function addToNames(markup: string): string {
  return markup.replace(/>[^<]+(?=<)/g, (text) => text.replace(namePattern, `$& ${addedWord}`));
}

export function removeFromNames(text: string): string {
  return text.replace(nameWithWord, '$1');
}
