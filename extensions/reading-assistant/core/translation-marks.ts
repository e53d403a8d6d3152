/** The marks that translation leaves in the site's pages. */

export const TranslationAttribute = {
  state: 'data-translation-state',
  /** The place of a unit among those that an engine was given. */
  domIndex: 'data-dom-index',
  detectedLanguage: 'data-detected-lang',
  /** The rule by which a region is translated, as JSON text. */
  rule: 'data-translation-rule',
  /** The region has its translate button. */
  handled: 'data-translation-handled',
  /** The paragraph has been looked through for line breaks. */
  lineBreaksSplit: 'data-br-split',
  indentCleaned: 'data-indent-cleaned',
} as const;

/** Without any, an element was never handed to an engine, or is as the site made it again. */
export const TranslationState = {
  queued: 'queued',
  translating: 'translating',
  translated: 'translated',
  translatedTitle: 'translated-title',
  error: 'error',
  /** Never to be translated. */
  skipped: 'skipped',
  /** The language of the region is being detected. */
  processing: 'processing',
} as const;

export type TranslationState = (typeof TranslationState)[keyof typeof TranslationState];

export const TranslationClass = {
  /** A piece of a paragraph between line breaks. */
  textBlock: 'ao3-text-block',
  original: 'ao3-original-content',
  /** Beside `original`: it holds a player or what links lead to, and has its place in any display. */
  kept: 'ao3-kept-original',
  translated: 'ao3-translated-content',
  /** The break before a translation that has lines of its own. */
  lineStart: 'ao3-line-start',
  /** In a translation: what a skin places beside the text, such as the time of a message. */
  repeated: 'ao3-repeated-part',
  /** Beside `translated`: the text says what went wrong. */
  error: 'ao3-translation-error',
  retryButton: 'retry-translation-button',
  /** The failure of a whole region or title. */
  regionError: 'translated-by-yarrowen-error',
  translateButton: 'translate-me-ao3-wrapper',
  originalTitle: 'ao3-original-title',
  translatedTitle: 'ao3-translated-title',
  /** Holds a title's text while it is translated. */
  titleUnit: 'ao3-title-translatable-temp',
  originalTag: 'ao3-tag-original',
  translatedTag: 'ao3-tag-translation',
  translatedTags: 'translated-tags-container',
} as const;

/** Selects what has any of the classes. */
export function toSelector(...classNames: string[]): string {
  return classNames.map((name) => `.${name}`).join();
}

/** Whatever translation writes into the page, and what it puts around the site's texts. */
export const TRANSLATION_MARKS = toSelector(...Object.values(TranslationClass));

/** Translations have none: another one would load, and play, beside that of the original. */
export const PLAYERS = 'audio, embed, iframe, object, video';

/** What the site has written, where a translation stands beside it. */
export const ORIGINALS = toSelector(
  TranslationClass.original,
  TranslationClass.originalTitle,
  TranslationClass.originalTag,
);
export const TRANSLATIONS = toSelector(
  TranslationClass.translated,
  TranslationClass.translatedTitle,
  TranslationClass.translatedTag,
);

/** Cached translations are found by what the page says without these. */
export const ADDED_PARTS = [
  TRANSLATIONS,
  toSelector(
    TranslationClass.translateButton,
    TranslationClass.translatedTags,
    TranslationClass.regionError,
  ),
].join();
/** Nothing in these is the site's. */
export const OWN_PARTS = `${ADDED_PARTS}, ${toSelector(TranslationClass.titleUnit)}`;
