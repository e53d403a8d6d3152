/** Reads the open work as the reader sees it, translations included. */
import { generalSettings } from '../../core/general-settings.ts';
import { getOriginalText } from '../../core/original-text.ts';
import {
  ORIGINALS,
  PLAYERS,
  toSelector,
  TranslationClass,
  TRANSLATIONS,
} from '../../core/translation-marks.ts';
import { unwrapUnit } from '../../translation/page/clean-up.ts';
import { escapeXML } from './escape-xml.ts';

/** `title`, `summary` and `notes` are markup; everything else is text. */
export interface ExportMetadata {
  title: string;
  author: string;
  rawMetadata: RawMetadata;
  summary: string;
  notes: string;
  language: string;
}

/** The work's facts in the order in which the imprint lists them; "N/A" where the page has none. */
export interface RawMetadata {
  url: string;
  rating: string;
  warnings: string;
  category: string;
  fandoms: string;
  relationships: string;
  characters: string;
  additionalTags: string;
  series: string;
  collections: string;
  language: string;
  published: string;
  updated: string;
  words: string;
  chapters: string;
}

/** All of it is markup, and empty where the page has none. */
export interface ExportChapter {
  title: string;
  summary: string;
  startNotes: string;
  content: string;
  endNotes: string;
}

export const NOT_AVAILABLE = 'N/A';

const WORK_TITLE = '.preface.group h2.title.heading';
const USER_TEXT = 'blockquote.userstuff';

const { original, originalTitle, translated, translatedTitle, titleUnit } = TranslationClass;

/** Controls of the assistant and of the site, which are no part of the work. */
const CONTROLS = [
  toSelector(
    TranslationClass.translateButton,
    TranslationClass.retryButton,
    TranslationClass.regionError,
    TranslationClass.lineStart,
    titleUnit,
  ),
  'a.bookmark_form_placement_open',
  'form.button_to',
  '.work.navigation.actions',
  '.landmark.heading',
].join();
const WORKING_MARK = /^data-(translation|detected|dom|br|indent)-/;

/** How the site writes characters that an address of a tag cannot hold. */
const TAG_CHARACTERS = { '*a*': '&', '*s*': '/', '*d*': '.', '*h*': '#', '*q*': '?' };

export const AO3DOMParser = {
  extractMetadata(): ExportMetadata {
    const authors = document.querySelectorAll('.preface.group h3.byline.heading a[rel="author"]');
    const { origin, pathname } = location;
    return {
      title: this.getCleanTitle(document.querySelector(WORK_TITLE)) || 'Unknown Title',
      author: Array.from(authors, getSourceText).join(', ') || 'Unknown Author',
      rawMetadata: {
        url: origin + pathname,
        rating: this.safeExtractText('dd.rating.tags a.tag'),
        warnings: this.safeExtractText('dd.warning.tags a.tag'),
        category: this.safeExtractText('dd.category.tags a.tag'),
        fandoms: this.safeExtractText('dd.fandom.tags a.tag'),
        relationships: this.safeExtractText('dd.relationship.tags a.tag'),
        characters: this.safeExtractText('dd.character.tags a.tag'),
        additionalTags: this.safeExtractText('dd.freeform.tags a.tag'),
        series: readSeries(),
        collections: this.safeExtractText('dd.collections a'),
        language: readStatistic('language'),
        published: readStatistic('published'),
        updated: readStatistic(document.querySelector('dd.status') ? 'status' : 'published'),
        words: readStatistic('words'),
        chapters: readStatistic('chapters'),
      },
      summary: readRegion(document, `.preface.group .summary ${USER_TEXT}`),
      notes: readRegion(document, `.preface.group .notes:not(.end) ${USER_TEXT}`),
      language: 'zh-CN',
    };
  },

  /** What the page shows: all chapters, or a single one. */
  extractChapters(): ExportChapter[] {
    const chapters = [...document.querySelectorAll('#chapters > .chapter')];
    // The work's own notes follow its last chapter.
    const workEndNotes = readRegion(document, `#work_endnotes ${USER_TEXT}`);
    if (chapters.length === 0) {
      const content = readRegion(document, '#chapters > .userstuff');
      return [{ title: '', summary: '', startNotes: '', content, endNotes: workEndNotes }];
    }
    return chapters.map((chapter, index) => {
      const preface = chapter.querySelector('.chapter.preface.group');
      const title = this.getCleanTitle(chapter.querySelector('.chapter.preface.group h3.title'));
      const endNotes = readRegion(chapter, `.end.notes.module ${USER_TEXT}`);
      const isLast = index === chapters.length - 1;
      return {
        title: title || `Chapter ${index + 1}`,
        summary: readRegion(chapter, `.chapter.preface.group .summary ${USER_TEXT}`),
        startNotes: readRegion(preface, `.notes.module:not(.end) ${USER_TEXT}`),
        content: readRegion(chapter, '.userstuff.module[role="article"]'),
        endNotes: [endNotes, isLast && workEndNotes].filter(Boolean).join('<br>'),
      };
    });
  },

  /** Lists the elements' texts; a tag is named as the site names it, whatever its link shows. */
  safeExtractText(selector: string, context: ParentNode = document): string {
    const names = Array.from(
      context.querySelectorAll(selector),
      (element) => readTagName(element) ?? getSourceText(element),
    );
    return names.length > 0 ? names.join(', ') : NOT_AVAILABLE;
  },

  /** Gives a title as markup. */
  getCleanTitle(title: Element | null): string {
    if (!title) return '';
    const source = title.querySelector(`.${originalTitle}`);
    const translation = title.querySelector(`.${translatedTitle}`);
    if (!source || !translation) return escapeXML(getTitleText(title));
    const translatedText = escapeXML(translation.textContent.trim());
    if (showsTranslationsOnly()) return translatedText;
    const sourceText = escapeXML(source.textContent.trim());
    return (
      `<span class="${original}">${sourceText}</span>` +
      `<span class="${translated}">${translatedText}</span>`
    );
  },

  /** Copies a part of the page as the work's own text, in the languages that the reader sees. */
  cleanDOM(node: Element): Element {
    // In a document without a window, the copy loads no images.
    const copy = document.implementation.createHTMLDocument().importNode(node, true);
    // What could not be translated stays as it was written.
    for (const failure of copy.querySelectorAll(`.${TranslationClass.error}`)) {
      unwrapUnit(failure.parentElement!);
    }
    if (showsTranslationsOnly()) {
      keepTranslations(copy);
    } else {
      removeRepeatedPictures(copy);
      closeTranslatedLines(copy);
    }
    for (const control of copy.querySelectorAll(CONTROLS)) control.remove();
    for (const element of [copy, ...copy.querySelectorAll('*')]) {
      for (const name of element.getAttributeNames()) {
        if (WORKING_MARK.test(name)) element.removeAttribute(name);
      }
      makeAddressesAbsolute(element);
    }
    return copy;
  },
};

/** False on lists and forms, and where the site asks or refuses instead of showing the work. */
export function hasOpenWork(): boolean {
  return document.querySelector('#chapters') !== null;
}

/** The source title, without anything that the assistant has put beside it. */
export function readSourceTitle(): string {
  const title = document.querySelector(WORK_TITLE);
  if (!title) return 'Unknown Title';
  const source = title.querySelector(`.${originalTitle}`);
  return source ? source.textContent.trim() : getTitleText(title, `.${translatedTitle}`);
}

function showsTranslationsOnly(): boolean {
  return generalSettings.displayMode.read() === 'translation_only';
}

function readRegion(context: ParentNode | null, selector: string): string {
  const region = context?.querySelector(selector);
  return region ? AO3DOMParser.cleanDOM(region).innerHTML.trim() : '';
}

function getTitleText(title: Element, alsoWithout = ''): string {
  const copy = title.cloneNode(true) as Element;
  const leftOut = [`.${titleUnit}`, alsoWithout].filter(Boolean).join();
  for (const part of copy.querySelectorAll(leftOut)) part.remove();
  return copy.textContent.trim();
}

function readTagName(element: Element): string | undefined {
  const segment = element.getAttribute('href')?.split('/tags/')[1]?.split('/')[0];
  if (!segment) return undefined;
  try {
    return Object.entries(TAG_CHARACTERS).reduce(
      (name, [code, character]) => name.replaceAll(code, character),
      decodeURIComponent(segment),
    );
  } catch {
    // Not percent-encoded as the site does it: what the link shows will do.
    return undefined;
  }
}

function readStatistic(name: string): string {
  const value = document.querySelector(`dd.${name}`);
  return value ? getSourceText(value) : NOT_AVAILABLE;
}

/** The first series that the work belongs to, such as "Part 2 of Saltwater Sums". */
function readSeries(): string {
  const position = document.querySelector('dd.series span.position');
  if (!position) return NOT_AVAILABLE;
  const link = position.querySelector('a');
  if (!link) return position.textContent.trim();
  const name = getSourceText(link);
  const number = /\d+/.exec(position.textContent.replace(link.textContent, ''));
  return number ? `Part ${number[0]} of ${name}` : name;
}

/** The site's own text of a name or label, never its translation. */
function getSourceText(element: Element): string {
  return getOriginalText(element).trim();
}

function keepTranslations(copy: Element): void {
  for (const source of copy.querySelectorAll(ORIGINALS)) source.replaceWith(...getPlayers(source));
  for (const translation of copy.querySelectorAll(TRANSLATIONS)) {
    translation.replaceWith(...translation.childNodes);
  }
}

/** Translations have none of their own. Each gets a line, as on the page. */
function getPlayers(source: Element): Element[] {
  const players = [...source.querySelectorAll(PLAYERS)];
  // Some hold another one for browsers that cannot show them.
  return players
    .filter((player) => !player.parentElement?.closest(PLAYERS))
    .flatMap((player) => [player, document.createElement('br')]);
}

/** They stand in the original already; the page hides them in the translation. */
function removeRepeatedPictures(copy: Element): void {
  for (const picture of copy.querySelectorAll(`.${translated} img`)) picture.remove();
}

/** Pairs of lines stand apart by a margin: the breaks between the source's lines would add to it. */
function closeTranslatedLines(copy: Element): void {
  for (const block of copy.querySelectorAll(`.${TranslationClass.textBlock}`)) {
    const translation = block.querySelector<HTMLElement>(`.${translated}`);
    if (!translation) continue;
    let count = 0;
    while (block.nextSibling?.nodeName === 'BR') {
      block.nextSibling.remove();
      count++;
    }
    if (count > 0) translation.style.marginBottom = count === 1 ? '1.5em' : '0';
  }
}

/** A saved file has no site around it. Links within the text stay as they are. */
function makeAddressesAbsolute(element: Element): void {
  for (const name of ['href', 'src', 'data', 'poster']) {
    const address = element.getAttribute(name);
    if (!address || address.startsWith('#')) continue;
    const absolute = URL.parse(address, document.baseURI);
    if (absolute) element.setAttribute(name, absolute.href);
  }
}
