import type { PageType } from '../page-type.ts';

/** "$1" in a text stands for what the first group has captured. */
export type Replacement = string | ((match: string, ...groups: string[]) => string);

export type PatternRule = [pattern: RegExp, replacement: Replacement];
/** The text becomes the whole content of every element that matches. */
export type SelectorRule = [selector: string, text: string];
/** For the markup of every element that matches. */
export type MarkupRule = [selector: string, pattern: RegExp, replacement: Replacement];

export interface PageDictionary {
  /** Whole texts. */
  static?: Record<string, string>;
  /** All that match are applied, in their order. */
  regexp?: PatternRule[];
  selector?: SelectorRule[];
  innerHTML_regexp?: MarkupRule[];
  /** Words, replaced wherever they occur in a longer text. */
  flexible?: Record<string, string>;
}

export interface LanguageSection extends Partial<Record<PageType, PageDictionary>> {
  /** For the document's title alone. */
  title: { static: Record<string, string>; regexp: PatternRule[] };
  /** On every page. */
  public: PageDictionary;
  /** On every page but the administrators' news. */
  flexible: Record<string, string>;
  /** On the pages of users. */
  users_common: { static: Record<string, string> };
}

export interface Dictionary {
  'conf': {
    /** Regions that stay as people wrote them, by page type; "*" holds everywhere. */
    ignoreSelectorPage: Partial<Record<PageType | '*', string[]>>;
    /** Where changes of a text itself are followed too. */
    characterDataPage: PageType[];
    /** The last way to tell a page's type: its sections are named by one or two leading segments. */
    rePagePath: RegExp;
  };
  'zh-CN': LanguageSection;
}
