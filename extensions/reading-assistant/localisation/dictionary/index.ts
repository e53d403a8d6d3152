/** Puts the files of texts together; each of them says what it is for. */
import * as account from './account.ts';
import * as bookmarks from './bookmarks.ts';
import * as collections from './collections.ts';
import { regions } from './regions.ts';
import { sharedNotices } from './shared-notices.ts';
import { markupPassages, passages } from './shared-passages.ts';
import { sharedMarkupPatterns, sharedSelectors, sharedTextPatterns } from './shared-patterns.ts';
import { sharedTexts } from './shared-texts.ts';
import { sharedWords } from './shared-words.ts';
import * as sitePages from './site-pages.ts';
import * as skins from './skins.ts';
import * as tags from './tags.ts';
import type { Dictionary, LanguageSection } from './types.ts';
import * as works from './works.ts';

/**
 * Spreading the modules turns each export into an entry under its own name. Should two modules
 * export the same name, the later one in this list would replace the earlier without any error.
 */
const pages = {
  ...works,
  ...account,
  ...skins,
  ...tags,
  ...bookmarks,
  ...collections,
  ...sitePages,
};
/** Texts under a name that is no page's would never show. */
type OtherNames = Exclude<keyof typeof pages, keyof LanguageSection>;

/**
 * The `satisfies` check guards the page names: with no stray name, `OtherNames` is empty and the
 * record demands nothing; a stray export would have to be `never`, which a dictionary is not, so
 * compiling fails. The keys after the spread win over pages of the same name, which is how
 * `users_common` is cut down to its static texts. `rePagePath` captures up to two segments:
 * `/works/123` gives `works` and `123`, `/works` leaves the second undefined, and `/` does not
 * match.
 */
export const I18N: Dictionary = {
  'conf': {
    ignoreSelectorPage: regions,
    characterDataPage: ['common', 'works_show'],
    rePagePath: /^\/([a-zA-Z0-9_-]+)(?:\/([a-zA-Z0-9_-]+))?/,
  },
  'zh-CN': {
    ...(pages satisfies Record<OtherNames, never>),
    title: { static: {}, regexp: [] },
    public: {
      static: sharedTexts,
      regexp: [...sharedTextPatterns, ...passages],
      selector: sharedSelectors,
      innerHTML_regexp: [...sharedMarkupPatterns, ...sharedNotices, ...markupPassages],
    },
    flexible: sharedWords,
    users_common: { static: account.users_common.static ?? {} },
  },
};
