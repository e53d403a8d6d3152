/** Builds the pages of an exported work as markup. The templates style their classes. */
import { REPOSITORY_URL } from '../../core/project-addresses.ts';
import { TranslationClass } from '../../core/translation-marks.ts';
import { parseMarkup } from '../../core/markup.ts';
import { escapeXML } from './escape-xml.ts';
import {
  NOT_AVAILABLE,
  type ExportChapter,
  type ExportMetadata,
  type RawMetadata,
} from './work-page-reader.ts';

const PAGE_BREAK = '<div class="page-break"></div>';

/**
 * The order here is the order of the facts in the imprint. The type asks for a label for each
 * field of the metadata but `url`, which buildImprint writes on a line of its own.
 */
const FACT_LABELS: Record<Exclude<keyof RawMetadata, 'url'>, string> = {
  rating: 'Rating',
  warnings: 'Archive Warning',
  category: 'Category',
  fandoms: 'Fandoms',
  relationships: 'Relationships',
  characters: 'Characters',
  additionalTags: 'Additional Tags',
  series: 'Series',
  collections: 'Collections',
  language: 'Language',
  published: 'Published',
  updated: 'Updated',
  words: 'Words',
  chapters: 'Chapters',
};

/** The site's own number before a chapter's title, in English or as localised. */
const CHAPTER_NUMBER = /^(?:Chapter\s*(\d+)|第\s*(\d+)\s*章)\s*[:：]?\s*/i;
/** The templates indent paragraphs, and many writers in Chinese type an indent as well. */
const TYPED_INDENT = /(<p\b[^>]*>(?:<[a-z][^>]*>)*)\s*\u3000\s*/g;
/**
 * Global and not bound to the start, since a title is markup: tags can stand before the number,
 * and a second language can repeat it.
 */
const COLON_AFTER_NUMBER = /(Chapter\s*\d+|第\s*\d+\s*章)\s*[:：]\s*/gi;

export const DocumentBuilder = {
  escapeXML,

  /** Mends what of an HTML fragment most often offends readers of XHTML. */
  fixXHTML(markup: string | null | undefined): string {
    // Each step has to pass over what it has mended, so that markup can come through twice:
    // `<br/>` is rewritten as itself, an image that ends in a slash is kept, and the "&" of
    // "&amp;" is followed by a name and a semicolon. "a & b" lacks those and becomes "a &amp; b".
    // Null gives an empty string.
    return (markup ?? '')
      .replace(/<(br|hr)\s*\/?>/gi, (_tag, name: string) => `<${name.toLowerCase()}/>`)
      .replace(/<img\b([^>]*)>/gi, (tag, attributes: string) =>
        attributes.trim().endsWith('/') ? tag : `<img ${attributes.trim()} />`,
      )
      .replace(/&(?!(?:[a-z]+|#\d+|#x[\da-f]+);)/gi, '&amp;');
  },

  /** Enlarges the first letter of the first paragraph, with any quotation mark before it. */
  applyManualDropCap(markup: string): string {
    const template = parseMarkup(markup);
    const paragraph = template.content.querySelector('p');
    // Markup without a paragraph goes back as it came, without a round trip through the parser's
    // tree.
    if (!paragraph) return markup;
    const text = findFirstText(paragraph);
    // Blanks that don't collapse would be as large as the letter.
    const letters = text?.data.trimStart() ?? '';
    // Takes blanks, punctuation and symbols up to and including the first other character: “Hello
    // gives “H. A text of nothing but marks has no match and gets no drop cap. The `u` flag keeps
    // a character of two code units whole, and `start.length` counts both, as splitText expects.
    const [start] = /^[\s\p{P}\p{S}]*[^\s\p{P}\p{S}]/u.exec(letters) ?? [];
    if (text && start) {
      // The trimmed text has to be written back before the cut, because `start` was measured on
      // it. splitText leaves `text` with the start and puts the rest behind it as a new node;
      // append then moves `text` into the span: “Hello becomes “H inside the span and "ello" after
      // it.
      text.data = letters;
      const dropCap = text.ownerDocument.createElement('span');
      dropCap.className = 'drop-cap';
      text.before(dropCap);
      text.splitText(start.length);
      dropCap.append(text);
    }
    return template.innerHTML;
  },

  /** The whole document but for what encloses it. */
  buildFullHTML(metadata: ExportMetadata, chapters: ExportChapter[]): string {
    // A missing foreword or table of contents is an empty string and has to go before the join, or
    // two page breaks would follow each other. Links and chapter ids both count from 1, so
    // "#chapter-2" finds the second chapter.
    const pages = [
      buildTitlePage(metadata),
      buildImprint(metadata),
      buildForeword(metadata),
      buildContents(chapters, (number) => `#chapter-${number}`),
      ...chapters.map((_chapter, index) => buildChapter(chapters, index, `chapter-${index + 1}`)),
    ].filter(Boolean);
    // The end mark follows the last chapter without a page break; the page about the program gets
    // one.
    return [
      pages.join(PAGE_BREAK),
      '<div class="the-end text-center"><h2>THE END</h2>',
      '<hr style="width: 50%; margin: 2em auto; border: 0; border-top: 1px solid #ddd"/></div>',
      PAGE_BREAK,
      '<div class="about-page text-center" id="about-page"><h3>About Yarrowen</h3>',
      buildAboutText(),
      '</div>',
    ].join('');
  },
};

/**
 * The title is markup, which can hold two languages, and goes in as it is. The author is plain
 * text and must be escaped.
 */
export function buildTitlePage({ title, author }: ExportMetadata): string {
  return `<div class="title-page text-center"><h1>${title}</h1><h2>by ${escapeXML(author)}</h2></div>`;
}

export function buildImprint({ author, rawMetadata }: ExportMetadata): string {
  const facts = Object.entries(FACT_LABELS).map(([name, label]) => {
    const value = rawMetadata[name as keyof typeof FACT_LABELS];
    // A fact without a value becomes an empty string, which leaves no trace in the joined page.
    return value && value !== NOT_AVAILABLE ? buildFact(`${label}:`, escapeXML(value)) : '';
  });
  const version = escapeXML(GM_info?.script.version ?? 'Unknown');
  const date = new Date().toLocaleDateString('en-US', { dateStyle: 'long' });
  return [
    '<div class="imprint-page"><h2 class="text-center">Imprint</h2>',
    buildFact('Original Copyright ©', `<strong>${escapeXML(author)}</strong>`),
    '<p>Original Work published on Archive of Our Own.</p>',
    buildFact('Source:', escapeXML(rawMetadata.url)),
    '<br/>',
    ...facts,
    `<br/><p>Exported by Yarrowen v${version} on ${date}.</p></div>`,
  ].join('');
}

/**
 * Both arguments go in as markup, so callers escape plain text first.
 */
function buildFact(label: string, value: string): string {
  return `<p><span class="meta-label">${label}</span> ${value}</p>`;
}

/** Empty for a work without summary and notes. */
export function buildForeword({ summary, notes }: ExportMetadata): string {
  const sections = [
    ['Summary', summary],
    ['Notes', notes],
  ].map(
    ([heading, text]) =>
      text &&
      `<div class="foreword-section"><h3>${heading}</h3>` +
        `<div>${DocumentBuilder.fixXHTML(text)}</div></div>`,
  );
  // With neither summary nor notes this is an empty string, which is returned in place of the
  // page; callers test for that to leave the page out.
  const content = sections.filter(Boolean).join('<br/>');
  return (
    content && `<div class="foreword-page"><h2 class="text-center">Foreword</h2>${content}</div>`
  );
}

/** Empty for a single chapter. */
export function buildContents(
  chapters: ExportChapter[],
  getAddress: (number: number) => string,
): string {
  if (chapters.length < 2) return '';
  // The address comes from the caller because the single document links to anchors and the book to
  // files. Numbers start at 1.
  const items = chapters.map((chapter, index) => {
    const label = escapeXML(getChapterLabel(chapter, index));
    return `<li class="toc-item"><a href="${getAddress(index + 1)}">${label}</a></li>`;
  });
  return (
    '<div class="toc-page"><h2 class="text-center">Table of Contents</h2>' +
    `<ul class="toc-list">${items.join('')}</ul></div>`
  );
}

/**
 * Takes the whole list, as a chapter without a title is numbered just when there are several: the
 * second of three is headed "第 2 章", a lone one has no heading. A title of its own wins, and
 * "Chapter 3: Dawn" is shown as "Chapter 3 Dawn".
 */
export function buildChapter(chapters: ExportChapter[], index: number, id?: string): string {
  const { title, summary, startNotes, content, endNotes } = chapters[index]!;
  const number = chapters.length > 1 ? `第 ${index + 1} 章` : '';
  const heading = title.replace(COLON_AFTER_NUMBER, '$1 ') || number;
  const meta = [buildAside('Summary', summary), buildAside('Notes', startNotes)].filter(Boolean);
  // `$1` puts back the paragraph's tag and any tags opened right behind it, so `<p><em>` stays
  // while the wide blanks after it go.
  const paragraphs = DocumentBuilder.fixXHTML(content).replace(TYPED_INDENT, '$1');
  const text = DocumentBuilder.applyManualDropCap(paragraphs);
  return [
    `<div class="chapter-page"${id ? ` id="${id}"` : ''}>`,
    heading && `<h2 class="text-center">${heading}</h2>`,
    meta.length > 0 && `<div class="chapter-meta">${meta.join('<br/>')}</div>`,
    `<div class="chapter-text">${text}</div>`,
    endNotes &&
      `<div class="chapter-meta chapter-end-notes">${buildAside('End Notes', endNotes)}</div>`,
    '</div>',
  ]
    .filter(Boolean)
    .join('');
}

function buildAside(heading: string, text: string): string {
  return (
    text &&
    `<div><div class="meta-heading">${heading}</div>` +
      `<div>${DocumentBuilder.fixXHTML(text)}</div></div>`
  );
}

/** What lists call a chapter: its number, and its name if it has one, in the source's language. */
export function getChapterLabel({ title }: ExportChapter, index: number): string {
  // Titles are markup. Where one holds source and translation, the source alone is read, or the
  // label would run both together.
  const { content } = parseMarkup(title);
  const source = content.querySelector(`.${TranslationClass.original}`) ?? content;
  const text = source.textContent!.trim();
  // A page can show the seventh chapter alone.
  const [prefix = '', ...numbers] = CHAPTER_NUMBER.exec(text) ?? [];
  // One group is for the English form and one for the Chinese; the one that didn't match is
  // undefined. "Chapter 7: Dawn" as the first entry gives "第 7 章 Dawn". An untitled third entry
  // falls back on its place and gives "第 3 章".
  const number = numbers.find(Boolean) ?? index + 1;
  return `第 ${number} 章 ${text.slice(prefix.length)}`.trim();
}

export function buildAboutText(): string {
  return [
    'This document was generated using Yarrowen, an open-source user script designed to enhance the reading experience on Archive of Our Own.',
    'For more information, updates, or to report issues, please visit our GitHub repository:',
    REPOSITORY_URL,
  ]
    .map((text) => `<p>${text}</p>`)
    .join('');
}

/**
 * Goes through nested elements in reading order, so a letter inside `<em>` is found, too. Blank
 * texts between tags are passed over; a paragraph with just an image gives undefined.
 */
function findFirstText(paragraph: Element): Text | undefined {
  const walker = document.createTreeWalker(paragraph, NodeFilter.SHOW_TEXT);
  while (walker.nextNode()) {
    const text = walker.currentNode as Text;
    if (text.data.trim()) return text;
  }
  return undefined;
}
