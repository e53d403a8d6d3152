/** Reads what an entry of a list says of its work. */
import { monthMap } from '../../core/month-map.ts';
import { ORIGINALS } from '../../core/translation-marks.ts';
import { getSiteText } from '../../localisation/site-texts.ts';

export interface WorkData {
  /** Lists hold series, collections and people, too. */
  isWork: boolean;
  title: string;
  authors: string[];
  summary: string;
  wordCount: number;
  chapterInfo: ChapterInfo;
  monthsSinceUpdate: number;
  language: string;
  workId?: string;
  tags: string[];
  categorizedTags: { relationships: string[]; characters: string[] };
  fandomCount: number;
}

interface ChapterInfo {
  current: number;
  /** Unknown to the author, too, where the site shows "?". */
  total?: number;
}

const MONTH_MS = 30 * 24 * 60 * 60 * 1000;

export function extractWorkData(blurb: Element): WorkData {
  const titleLink = blurb.querySelector<HTMLAnchorElement>('.header .heading a:first-child');
  const { tags, ...categorizedTags } = getCategorizedTags(blurb);
  return {
    isWork: blurb.classList.contains('work'),
    title: textOf(titleLink),
    authors: readAuthors(blurb),
    summary: textOf(blurb.querySelector('blockquote.summary')),
    wordCount: Number.parseInt(
      textOf(blurb.querySelector('dd.words')).replaceAll(',', '') || '0',
      10,
    ),
    chapterInfo: parseChaptersStatus(textOf(blurb.querySelector('dd.chapters'))),
    monthsSinceUpdate: getMonthsSinceUpdate(textOf(blurb.querySelector('p.datetime'))),
    language: textOf(blurb.querySelector('dd.language')),
    workId: /\/works\/(\d+)/.exec(titleLink?.href ?? '')?.[1],
    tags,
    categorizedTags,
    fandomCount: blurb.querySelectorAll('h5.fandoms a.tag').length,
  };
}

function textOf(element: Element | null): string {
  return element?.textContent.trim() ?? '';
}

function readAuthors(blurb: Element): string[] {
  const authors = Array.from(blurb.querySelectorAll('a[rel="author"]'), textOf);
  if (authors.length > 0) return authors;
  // "The title by Anonymous for somebody, somebody else", where the title and people are links.
  const nodes = blurb.querySelector('.header .heading')?.childNodes ?? [];
  return readNames(...[...nodes].filter((node) => node instanceof Text))
    .map((text) => text.replace(/^by\s+/i, '').replace(/\s+for[\s,]*$/, ''))
    .filter((name) => name !== '');
}

export function getCategorizedTags(blurb: Element): {
  tags: string[];
  relationships: string[];
  characters: string[];
} {
  const tags: string[] = [];
  const relationships: string[] = [];
  const characters: string[] = [];
  for (const link of blurb.querySelectorAll('a.tag')) {
    const names = readTagNames(link);
    const category = link.closest('li')?.classList;
    tags.push(...names);
    if (category?.contains('relationships')) relationships.push(names[0]!);
    if (category?.contains('characters')) characters.push(names[0]!);
  }
  for (const element of blurb.querySelectorAll('.required-tags span.text')) {
    const names = readNames(element).flatMap((text) => text.split(/[,，]/));
    tags.push(...names.map((name) => name.trim()).filter((name) => name !== ''));
  }
  return { tags, relationships, characters };
}

/** What a tag is called, never its translation. */
export function readTagNames(link: Element): string[] {
  return readNames(link.querySelector(ORIGINALS) ?? link);
}

/**
 * Gives a text as the site wrote it, and then as the page shows it, if that is in Chinese: rules may
 * be written in either language.
 */
function readNames(...nodes: Node[]): string[] {
  const written = nodes.map(getSiteText).join('');
  const shown = nodes.map(({ textContent }) => textContent).join('');
  return [...new Set([written.trim(), shown.trim()])];
}

export function parseChaptersStatus(text: string): ChapterInfo {
  const [, current, total] = /(\d+)\s*\/\s*(\d+|\?)/.exec(text) ?? [];
  if (!current) return { current: 0, total: 0 };
  return { current: Number(current), total: total === '?' ? undefined : Number(total) };
}

/** Reads "12 Mar 2024" and "2024年3月12日". Any other text counts as just updated. */
export function getMonthsSinceUpdate(text: string): number {
  const english = /^(?<day>\d{1,2}) (?<month>[a-z]{3}) (?<year>\d{4})$/i.exec(text);
  const chinese = /^(?<year>\d{4})\s*年\s*(?<month>\d{1,2})\s*月\s*(?<day>\d{1,2})\s*日/.exec(text);
  const { year, month = '', day } = (english ?? chinese)?.groups ?? {};
  const date = new Date(Number(year), Number(monthMap[month] ?? month) - 1, Number(day));
  const age = Math.abs(Date.now() - date.getTime());
  return Number.isNaN(age) ? 0 : age / MONTH_MS;
}
