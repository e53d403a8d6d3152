/**
 * Turns the entries of all enabled glossaries into rules. Of two entries for the same term the
 * earlier one counts, so the order in which entries are read matters.
 */
import { Logger } from '../../core/logger.ts';
import { smartUnquote, tokenizeQuoteAware } from '../../core/quote-aware-tokenizer.ts';
import { WORD_SEPARATORS } from '../word-separators.ts';
import { getFileName } from './addresses.ts';
import { createRule } from './create-rule.ts';
import type { GlossaryEntries, TermMap } from './glossary-file.ts';
import type { GlossaryRule } from './glossary-rules.ts';
import {
  CUSTOM_GLOSSARIES_KEY,
  IMPORTED_GLOSSARY_KEY,
  isGlossaryEnabled,
  type LocalGlossary,
  ONLINE_GLOSSARY_ORDER_KEY,
  readMetadata,
} from './stores.ts';
import {
  isQuoted,
  parseGlossaryKeyValuePair,
  sanitizeTranslation,
  smartSplit,
  TRANSLATION_SEPARATOR,
} from './term-lists.ts';

/** Gives the rules of all enabled glossaries, the most important first. */
export function buildPrioritizedGlossaryMaps(): GlossaryRule[] {
  // One compiler serves all glossaries because the terms already claimed are remembered across
  // them. Local glossaries are added first, so they get the lower indexes and win over online ones
  // for the same term.
  const compiler = new GlossaryCompiler();
  for (const glossary of readLocalGlossaries()) compiler.addLocalGlossary(glossary);
  for (const [address, entries] of readOnlineGlossaries()) {
    compiler.addOnlineGlossary(getFileName(address), entries);
  }
  return compiler.finish();
}

function readLocalGlossaries(): LocalGlossary[] {
  return (GM_getValue<LocalGlossary[] | null>(CUSTOM_GLOSSARIES_KEY, null) ?? []).filter(
    isGlossaryEnabled,
  );
}

function readOnlineGlossaries(): [string, Partial<GlossaryEntries>][] {
  const stored = GM_getValue<Record<string, GlossaryEntries> | null>(IMPORTED_GLOSSARY_KEY, null);
  const glossaries = new Map(Object.entries(stored ?? {}));
  const metadata = readMetadata();
  const order = GM_getValue<string[] | null>(ONLINE_GLOSSARY_ORDER_KEY, null) ?? [];
  // A set keeps the first place of each address, so the stored order leads and glossaries it does
  // not name follow. With the order [b, x] and a and b stored, the list is b, x, a; x is then
  // dropped because it has no entries. A glossary without metadata counts as enabled.
  return [...new Set([...order, ...glossaries.keys()])]
    .filter((address) => glossaries.has(address) && isGlossaryEnabled(metadata[address]))
    .map((address) => [address, glossaries.get(address) ?? {}]);
}

/** How the entries of one list are meant. */
interface ListKind {
  isSensitive: boolean;
  isForbidden?: boolean;
}

interface TermKind extends ListKind {
  isRegex?: boolean;
  isUnordered?: boolean;
}

const SENSITIVE: ListKind = { isSensitive: true };
const GENERAL: ListKind = { isSensitive: false };
/**
 * Being sensitive, a forbidden term claims only its exact spelling; a general entry for the same
 * word is still added.
 */
const FORBIDDEN: ListKind = { isSensitive: true, isForbidden: true };

/**
 * Collects rules glossary by glossary. `#startGlossary` has to run before any entry is added,
 * since it sets the index and name that rules and error messages take; `finish` sorts what has
 * been gathered.
 */
class GlossaryCompiler {
  #rules: GlossaryRule[] = [];
  #sensitiveTerms = new Set<string>();
  /** In lower case. */
  #generalTerms = new Set<string>();
  #errorCount = 0;
  /**
   * Raised before each glossary is read, so the first one gets 0.
   */
  #glossaryIndex = -1;
  #source = '';

  addLocalGlossary({ name, forbidden, sensitive, insensitive }: LocalGlossary): void {
    this.#startGlossary(name);
    // Forbidden terms go first: a sensitive entry with the same spelling in this glossary then
    // comes too late and is dropped.
    this.processStringRules(forbidden, FORBIDDEN);
    this.processStringRules(sensitive, SENSITIVE);
    this.processStringRules(insensitive, GENERAL);
  }

  addOnlineGlossary(name: string, entries: Partial<GlossaryEntries>): void {
    this.#startGlossary(name);
    for (const term of entries.forbiddenTerms ?? []) this.tryAddRule(term, '', FORBIDDEN);
    this.#addTerms(entries.terms, entries.multiPartTerms, SENSITIVE);
    this.#addTerms(entries.generalTerms, entries.multiPartGeneralTerms, GENERAL);
    for (const { pattern, replacement } of entries.regexTerms ?? []) {
      this.tryAddRule(pattern, replacement, { isSensitive: true, isRegex: true });
    }
  }

  finish(): GlossaryRule[] {
    if (this.#errorCount > 0) {
      const text = `术语表解析完成，发现 ${this.#errorCount} 处错误，请前往“调试模式与日志”查看详情。`;
      GM_notification(text, 'Yarrowen');
    }
    // Each comparison counts only where those before it give 0. Within a glossary, forbidden rules
    // lead, then longer terms, so that "Harry Potter" comes before "Harry"; at equal length the
    // sensitive rule precedes the general one. The sort is stable, so remaining ties keep the
    // order of reading.
    return this.#rules.toSorted(
      (a, b) =>
        a.glossaryIndex - b.glossaryIndex ||
        Number(b.type === 'forbidden') - Number(a.type === 'forbidden') ||
        b.sortLength - a.sortLength ||
        Number(b.isSensitive) - Number(a.isSensitive),
    );
  }

  /** Reads a list as users type it. */
  processStringRules(list: string | undefined, kind: ListKind): void {
    for (const { value: entry } of tokenizeQuoteAware(list ?? '', [',', '，'])) {
      // A trailing or doubled comma leaves an empty entry, which is not reported as an error.
      if (entry === '') continue;
      // Forbidden entries have no translation, so a colon or equals sign in them stays part of the
      // term.
      const pair = kind.isForbidden ? null : parseGlossaryKeyValuePair(entry);
      if (kind.isForbidden) this.tryAddRule(entry, '', kind);
      else if (pair?.separator === ':') this.tryAddRule(pair.key, pair.value, kind);
      else if (pair) this.processEqualsSyntax(pair.key, pair.value, kind);
      else this.#report('warn', `中发现格式错误的词条: "${entry}"，请检查是否缺少冒号或等号。`);
    }
  }

  /** Adds the words in any order and, where both sides have as many, each word by itself. */
  processEqualsSyntax(term: string, translation: string, kind: ListKind): void {
    // "Harry Potter=哈利·波特" gives three rules: the pair in either order, "Harry" as 哈利 and "Potter"
    // as 波特. With 哈利波特 the right side is one word against two, so only the first rule is made.
    this.tryAddRule(term, translation, { ...kind, isUnordered: true });
    // Quotes around the whole term keep it one phrase, so its words get no rules of their own.
    if (isQuoted(term)) return;
    const words = smartSplit(term, WORD_SEPARATORS);
    const translations = smartSplit(translation, TRANSLATION_SEPARATOR);
    if (words.length < 2 || words.length !== translations.length) return;
    for (const [index, word] of words.entries()) this.tryAddRule(word, translations[index]!, kind);
  }

  tryAddRule(term: string, translation: string, kind: TermKind): void {
    const { isSensitive, isForbidden, isRegex, isUnordered = false } = kind;
    const text = smartUnquote(term).trim();
    // `#isKnown` also claims the term, so it may be called only once for an entry, and only when
    // the text is not empty.
    if (text === '' || this.#isKnown(text, isSensitive)) return;
    // A term counts as literal if unquoting changed it, or if it has several words in a fixed
    // order. So "Harry Potter:…" gets the strategy 'regex', while "Harry Potter=…" and a single
    // unquoted word get 'dom'.
    const isLiteral =
      text !== term.trim() || (!isUnordered && smartSplit(text, WORD_SEPARATORS).length > 1);
    if (isRegex && !this.#isUsablePattern(text)) return;
    const rule = createRule({
      type: isRegex ? 'regex' : isForbidden ? 'forbidden' : 'term',
      matchStrategy: isRegex || isLiteral ? 'regex' : 'dom',
      text,
      translation: isRegex ? translation : sanitizeTranslation(translation, text),
      isSensitive,
      isUnordered,
      glossaryIndex: this.#glossaryIndex,
      source: this.#source,
    });
    this.#rules.push(rule);
  }

  #startGlossary(name: string): void {
    this.#glossaryIndex++;
    this.#source = name;
  }

  #addTerms(single: TermMap = {}, multiPart: TermMap = {}, kind: ListKind): void {
    for (const [term, translation] of Object.entries(single)) {
      this.tryAddRule(term, translation, kind);
    }
    for (const [term, translation] of Object.entries(multiPart)) {
      this.processEqualsSyntax(term, translation, kind);
    }
  }

  /** A general term also stands for every way to write it in an entry that comes later. */
  #isKnown(text: string, isSensitive: boolean): boolean {
    // The reverse does not hold: after a sensitive "Cat", a general "cat" is still added, because
    // it also covers spellings such as "CAT". Two sensitive entries collide only when spelled
    // alike.
    const lowerCase = text.toLowerCase();
    if (this.#generalTerms.has(lowerCase)) return true;
    if (isSensitive && this.#sensitiveTerms.has(text)) return true;
    if (isSensitive) this.#sensitiveTerms.add(text);
    else this.#generalTerms.add(lowerCase);
    return false;
  }

  #isUsablePattern(pattern: string): boolean {
    try {
      // A pattern such as "a*" matches the empty string and is refused. An invalid one makes the
      // constructor throw, so it is reported below and the remaining entries are still read.
      if (!new RegExp(pattern).test('')) return true;
      this.#report('error', `中的正则 "${pattern}" 匹配空字符串，已跳过以防止死循环。`);
    } catch (error) {
      this.#report('error', `中的正则 "${pattern}" 非法: ${(error as Error).message}`);
    }
    return false;
  }

  #report(level: 'warn' | 'error', problem: string): void {
    this.#errorCount++;
    Logger[level]('Data', `术语表 "${this.#source}" ${problem}`);
  }
}
