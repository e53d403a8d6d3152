/** Reads the text files that maintainers write by hand and publish. */

/** What a file says of itself before its first section. */
export interface GlossaryFileHeader {
  maintainer?: string;
  version?: string;
  last_updated?: string;
  /** False keeps the file's text from being shown. */
  visibility?: boolean;
  /** An address of any kind, or free text. */
  feedback?: string;
}

/** Source text to translation. Quotes, dashes and inner spaces are kept: they carry a meaning. */
export type TermMap = Record<string, string>;

export interface GlossaryEntries {
  terms: TermMap;
  /** Like all general terms, they ignore case. */
  generalTerms: TermMap;
  multiPartTerms: TermMap;
  multiPartGeneralTerms: TermMap;
  /** They stay untranslated. */
  forbiddenTerms: string[];
  regexTerms: { pattern: string; replacement: string }[];
}

export interface ParsedGlossary extends GlossaryEntries {
  metadata: GlossaryFileHeader;
}

type LineReader = (line: string) => void;

/** Throws an error with a message for the user when the text is no glossary. */
export function parseCustomGlossaryFormat(text: string): ParsedGlossary {
  const metadata = readGlossaryHeader(text);
  const terms = createTermReader();
  const generalTerms = createTermReader();
  const forbiddenTerms: string[] = [];
  const regexTerms: GlossaryEntries['regexTerms'] = [];

  const readers: Record<Section, LineReader> = {
    terms: terms.read,
    generalTerms: generalTerms.read,
    forbiddenTerms: (line) => {
      const term = dropComma(line);
      if (term !== '') forbiddenTerms.push(term);
    },
    regexTerms: (line) => {
      const [, pattern, replacement = ''] = /^([^:：]+)[:：](.*)$/s.exec(line) ?? [];
      const trimmed = pattern?.trim();
      if (trimmed) regexTerms.push({ pattern: trimmed, replacement: dropComma(replacement) });
    },
  };

  let readLine: LineReader | undefined;
  for (const line of text.split('\n').map((untrimmed) => untrimmed.trim())) {
    const section = findSection(line);
    if (section) readLine = readers[section];
    else if (line !== '' && !line.startsWith('//')) readLine?.(line);
  }

  const glossary: ParsedGlossary = {
    metadata,
    terms: Object.fromEntries(terms.single),
    generalTerms: Object.fromEntries(generalTerms.single),
    multiPartTerms: Object.fromEntries(terms.multiPart),
    multiPartGeneralTerms: Object.fromEntries(generalTerms.multiPart),
    forbiddenTerms,
    regexTerms,
  };
  assertUsable(glossary);
  return glossary;
}

/** Takes a fraction of the time that the terms take. */
export function readGlossaryHeader(text: string): GlossaryFileHeader {
  const header: GlossaryFileHeader = {};
  for (const untrimmed of text.split('\n')) {
    const line = untrimmed.trim();
    if (findSection(line)) break;
    if (!line.startsWith('//')) Object.assign(header, readHeaderLine(line));
  }
  return header;
}

type Section = 'terms' | 'generalTerms' | 'forbiddenTerms' | 'regexTerms';

const sections = new Map<string, Section>([
  ['terms', 'terms'],
  ['词条', 'terms'],
  ['general terms', 'generalTerms'],
  ['通用词条', 'generalTerms'],
  ['forbidden terms', 'forbiddenTerms'],
  ['禁翻词条', 'forbiddenTerms'],
  ['regex', 'regexTerms'],
  ['正则表达式', 'regexTerms'],
]);

function findSection(line: string): Section | undefined {
  return sections.get(line.toLowerCase().replace(/[\s:：]+$/, ''));
}

const headerFields = new Map<string, keyof GlossaryFileHeader>([
  ['maintainer', 'maintainer'],
  ['维护者', 'maintainer'],
  ['version', 'version'],
  ['版本号', 'version'],
  ['last_updated', 'last_updated'],
  ['更新时间', 'last_updated'],
  ['visibility', 'visibility'],
  ['可见性', 'visibility'],
  ['feedback', 'feedback'],
  ['contact', 'feedback'],
  ['反馈方式', 'feedback'],
  ['联系方式', 'feedback'],
]);

/** Titles, comments and notes may stand between the fields. */
function readHeaderLine(line: string): GlossaryFileHeader {
  const [, key = '', rest = ''] = /^([^:：]+)[:：](.*)$/s.exec(line) ?? [];
  const field = headerFields.get(key.trim().toLowerCase());
  if (!field) return {};
  const value = dropComma(rest);
  if (field !== 'visibility') return { [field]: value };
  return { visibility: !['否', 'no', 'false', '0'].includes(value.toLowerCase()) };
}

/** "source: translation", or "source words = translation words". */
function createTermReader() {
  const single = new Map<string, string>();
  const multiPart = new Map<string, string>();
  const read: LineReader = (line) => {
    const isMultiPart = /[=＝]/.test(line);
    const [source = '', translation = ''] = line.split(isMultiPart ? /[=＝]/ : /[:：]/);
    const [key, value] = [source.trim(), dropComma(translation)];
    if (key !== '' && value !== '') (isMultiPart ? multiPart : single).set(key, value);
  };
  return { single, multiPart, read };
}

/** Many maintainers end their lines as in a list. */
function dropComma(text: string): string {
  return text.trim().replace(/\s*[,，]$/, '');
}

function assertUsable({ metadata, ...entries }: ParsedGlossary): void {
  if (!metadata.version) {
    throw new Error('文件格式错误：必须在文件头部包含 "版本号" 或 "version" 字段。');
  }
  if (Object.values(entries).every((collection) => Object.keys(collection).length === 0)) {
    throw new Error(
      '文件格式错误：必须包含至少一个有效词条区域 (词条, 通用词条, 禁翻词条, 正则表达式)。',
    );
  }
}
