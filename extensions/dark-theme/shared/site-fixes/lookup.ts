import { pdfPreviewHosts } from '../build-constants.ts';
import { getURLMatchesFromIndexedList, indexURLTemplateList } from '../site-index.ts';
import type { URLTemplateIndex } from '../site-index.ts';
import { isURLInList } from '../url-patterns.ts';
import { commandPattern, parseArray, separatorPattern } from './format.ts';
import type {
  DetectorHintRecord,
  DynamicThemeFixRecord,
  InversionFixRecord,
  SiteFixRecord,
} from './records.ts';
import { parseDetectorHints, parseDynamicThemeFixes, parseInversionFixes } from './vocabularies.ts';

/** Where a block lies in the text of its file, and the sites that it is for. */
interface SiteFixBlock {
  url: string[];
  start: number;
  end: number;
}

/** Leads from an address to the blocks of one text, which the lookups need beside it. */
export type SiteFixesIndex = URLTemplateIndex<SiteFixBlock>;

/** What a block reads as, for as long as its index is in use. Callers must not change the records. */
const siteFixesCache = new WeakMap<SiteFixBlock, SiteFixRecord[]>();

const PDF_RULE = 'embed[type="application/pdf"] { filter: invert(100%) contrast(90%); }';
const PDF_PREVIEW_SELECTOR = 'div[role="dialog"] div[role="document"]';

/** The text must have plain line feeds: the blocks' places point into it as it stands. */
export function indexSitesFixesConfig(text: string): SiteFixesIndex {
  const entries = extractURLsFromSiteFixesConfig(text).flatMap((block) =>
    block.url.map((template) => ({ template, block })),
  );
  return indexURLTemplateList(
    entries.map(({ template }) => template),
    (_template, index) => entries[index]!.block,
  );
}

/** Finds the blocks that hold a command, without reading more of them than their patterns. */
export function extractURLsFromSiteFixesConfig(text: string): SiteFixBlock[] {
  const blocks: SiteFixBlock[] = [];
  const addBlock = (start: number, end: number) => {
    const block = text.slice(start, end);
    const firstCommand = block.search(commandPattern);
    if (firstCommand < 0) return;
    blocks.push({ url: parseArray(block.slice(0, firstCommand)), start, end });
  };

  let start = 0;
  for (const separator of text.matchAll(separatorPattern)) {
    addBlock(start, separator.index);
    start = separator.index + separator[0].length;
  }
  addBlock(start, text.length);
  return blocks;
}

/** The records of every block that matches, the common one first. */
export function getSitesFixesFor<T extends SiteFixRecord>(
  url: string,
  text: string,
  index: SiteFixesIndex,
  parse: (text: string) => T[],
): T[] {
  const fixes = getURLMatchesFromIndexedList(url, index).flatMap((block) => {
    const cached = siteFixesCache.get(block) as T[] | undefined;
    if (cached) return cached;
    const records = parse(text.slice(block.start, block.end));
    siteFixesCache.set(block, records);
    return records;
  });
  const commonFix = fixes.find(isCommonFix);
  return commonFix ? [commonFix, ...fixes.filter((fix) => fix !== commonFix)] : fixes;
}

function isCommonFix({ url }: SiteFixRecord): boolean {
  return url[0] === '*';
}

/** None without a common fix: the content script builds on it. */
export function getDynamicThemeFixesFor(
  url: string,
  text: string,
  index: SiteFixesIndex,
  enabledForPDF: boolean,
): DynamicThemeFixRecord[] | null {
  const [commonFix, ...siteFixes] = getSitesFixesFor(url, text, index, parseDynamicThemeFixes);
  if (!commonFix || !isCommonFix(commonFix)) return null;
  return [enabledForPDF ? withPDFFixes(commonFix, url) : commonFix, ...siteFixes];
}

function withPDFFixes(fix: DynamicThemeFixRecord, url: string): DynamicThemeFixRecord {
  const { css = '', invert = [] } = fix;
  const isPreviewHost = pdfPreviewHosts.includes(getDomain(url));
  return {
    ...fix,
    css: css.endsWith(PDF_RULE) ? css : `${css}\n${PDF_RULE}`,
    invert: isPreviewHost ? [...invert, PDF_PREVIEW_SELECTOR] : invert,
  };
}

/** One fix: the common one joined with that of the site block whose pattern says most. */
export function getInversionFixesFor(
  url: string,
  text: string,
  index: SiteFixesIndex,
): Required<InversionFixRecord> {
  const [commonFix, ...siteFixes] = getSitesFixesFor(url, text, index, parseInversionFixes);
  const common = { url: [], invert: [], noinvert: [], removebg: [], css: '', ...commonFix };
  const [siteFix] = siteFixes
    .filter((fix) => isURLInList(url, fix.url))
    .toSorted((a, b) => getPatternLength(b) - getPatternLength(a));
  if (!siteFix) return common;

  const { invert = [], noinvert = [], removebg = [], css = '' } = siteFix;
  return {
    url: siteFix.url,
    invert: [...common.invert, ...invert],
    noinvert: [...common.noinvert, ...noinvert],
    removebg: [...common.removebg, ...removebg],
    css: [common.css, css].filter(Boolean).join('\n'),
  };
}

function getPatternLength({ url }: SiteFixRecord): number {
  return url[0]?.length ?? 0;
}

export function getDetectorHintsFor(
  url: string,
  text: string,
  index: SiteFixesIndex,
): DetectorHintRecord[] | null {
  const hints = getSitesFixesFor(url, text, index, parseDetectorHints);
  return hints.length > 0 ? hints : null;
}

function getDomain(url: string): string {
  const host = URL.canParse(url) ? new URL(url).hostname : (url.split('/')[0] ?? '');
  return host.toLowerCase();
}
