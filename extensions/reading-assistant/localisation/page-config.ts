import { escapePattern } from '../core/escape-pattern.ts';
import { detectPageType } from './detect-page-type.ts';
import { I18N } from './dictionary/index.ts';
import type { MarkupRule, PatternRule, SelectorRule } from './dictionary/types.ts';
import type { PageType } from './page-type.ts';

/** What the dictionary has for one type of page. */
export interface PageConfig {
  currentPageType?: PageType;
  /** Whole texts. */
  staticDict: Map<string, string>;
  regexpRules: PatternRule[];
  /** The longest pattern first: it knows most about what it matches. */
  innerHTMLRules: MarkupRule[];
  /** Those of them that only the regions of every page bind, as they are made for this one. */
  ownMarkupRules: Set<MarkupRule>;
  /** Words, replaced within longer texts too. */
  globalFlexibleDict: Map<string, string>;
  globalFlexibleRegex?: RegExp;
  pageFlexibleDict: Map<string, string>;
  pageFlexibleRegex?: RegExp;
  /** The regions to leave alone, as one selector. */
  ignoreSelectors: string;
  /** Those of them that every page has. */
  commonIgnoreSelectors: string;
  /** Whether changes of a text itself are followed. */
  characterData: boolean;
  tranSelectors: SelectorRule[];
}

type Texts = Record<string, string> | Map<string, string>;

/** The page shown. It has no entries until its type is known. */
export const pageConfig: PageConfig = {
  staticDict: new Map(),
  regexpRules: [],
  innerHTMLRules: [],
  ownMarkupRules: new Set(),
  globalFlexibleDict: new Map(),
  pageFlexibleDict: new Map(),
  ignoreSelectors: ':not(*)',
  commonIgnoreSelectors: ':not(*)',
  characterData: false,
  tranSelectors: [],
};

/**
 * What became of a text, `false` if it stays. Labels have a memory of their own, as words within them
 * are left alone.
 */
export const TranslationMemory = {
  labels: new Map<string, string | false>(),
  texts: new Map<string, string | false>(),
};

const parents: Partial<Record<PageType, PageType>> = {
  works_edit: 'works_new',
  works_edit_tags: 'works_new',
  chapters_new: 'works_new',
  chapters_edit: 'chapters_new',
  works_edit_multiple: 'works_new',
  skins_edit: 'skins',
};

/** Follows the page's type; while it stays the same, so does the configuration. */
export function updatePageConfig(): void {
  const type = detectPageType();
  if (type && type !== pageConfig.currentPageType) Object.assign(pageConfig, buildPageConfig(type));
}

export function buildPageConfig(type: PageType): PageConfig {
  TranslationMemory.labels.clear();
  TranslationMemory.texts.clear();

  const { 'zh-CN': language, conf } = I18N;
  const section = type === 'admin_posts_index' ? 'admin_posts_show' : type;
  const isNews = section === 'admin_posts_show';
  const { public: shared } = language;
  const page = language[section] ?? {};
  const parentType = parents[type];
  const parent = parentType && language[parentType] && buildPageConfig(parentType);

  const globalWords = toMap(isNews ? {} : language.flexible);
  const pageWords = toMap(
    parent?.globalFlexibleDict,
    parent?.pageFlexibleDict,
    isNews ? {} : page.flexible,
  );
  const commonRegions = conf.ignoreSelectorPage['*'] ?? [];
  const ownMarkupRules = [...(page.innerHTML_regexp ?? []), ...(parent?.ownMarkupRules ?? [])];
  const regexpRules = [
    // The parent's hold the shared ones too.
    ...new Set([...(page.regexp ?? []), ...(parent?.regexpRules ?? []), ...(shared.regexp ?? [])]),
  ];
  return {
    currentPageType: type,
    staticDict: toMap(
      shared.static,
      isPageOfUser(type) ? language.users_common.static : {},
      parent?.staticDict,
      page.static,
    ),
    regexpRules,
    innerHTMLRules: [...ownMarkupRules, ...(shared.innerHTML_regexp ?? [])].toSorted(
      ([, a], [, b]) => b.source.length - a.source.length,
    ),
    ownMarkupRules: new Set(ownMarkupRules),
    globalFlexibleDict: globalWords,
    globalFlexibleRegex: compileWords(globalWords),
    pageFlexibleDict: pageWords,
    pageFlexibleRegex: compileWords(pageWords),
    ignoreSelectors: [...commonRegions, ...(conf.ignoreSelectorPage[section] ?? [])].join(', '),
    commonIgnoreSelectors: commonRegions.join(', '),
    characterData: conf.characterDataPage.includes(type),
    tranSelectors: [
      ...(page.selector ?? []),
      ...(parent?.tranSelectors ?? []),
      ...(shared.selector ?? []),
    ],
  };
}

/** Of two texts for the same key the later one holds. */
function toMap(...sources: (Texts | undefined)[]): Map<string, string> {
  const texts = new Map<string, string>();
  for (const source of sources) {
    if (source instanceof Map) for (const [key, text] of source) texts.set(key, text);
    else for (const key in source) texts.set(key, source[key]!);
  }
  return texts;
}

function isPageOfUser(type: PageType): boolean {
  return type.startsWith('users_') || type === 'profile' || type === 'dashboard';
}

/** One pattern for all words. Plain words match as such, not within others. */
function compileWords(words: Map<string, string>): RegExp | undefined {
  if (words.size === 0) return undefined;
  const alternatives = [...words.keys()].map((word) => {
    const escaped = escapePattern(word);
    return /^[\w\s]+$/.test(word) ? String.raw`\b${escaped}\b` : escaped;
  });
  return new RegExp(`(${alternatives.join('|')})`, 'g');
}
