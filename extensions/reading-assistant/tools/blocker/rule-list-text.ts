/** Changes lists of rules as people write them, without changing what is read from them. */
import { smartUnquote, tokenizeQuoteAware } from '../../core/quote-aware-tokenizer.ts';
import { normalizeBlockerInput } from './rule-grammar.ts';

/** Cuts a list into entries that keep their meaning wherever they stand. */
type Splitter = (list: string) => string[];

/** Names, ids and words. */
export const splitList: Splitter = (list) =>
  tokenizeQuoteAware(normalizeBlockerInput(list), [','])
    .map(({ value }) => closeQuote(value))
    .filter((entry) => entry !== '');

/** Tag rules, each with its conditions: 'Hurt' + 'Comfort'. */
const splitRules: Splitter = (list) => {
  const rules: string[] = [];
  for (const { op, value } of tokenizeQuoteAware(normalizeBlockerInput(list))) {
    const term = closeQuote(value);
    const isCondition = rules.length > 0 && (op === '+' || op === '-');
    if (isCondition) rules[rules.length - 1] += ` ${op} ${term}`;
    else rules.push(term);
  }
  return rules.filter((rule) => rule !== '');
};

/** The stored lists, each with what it holds. */
export const ruleLists: Record<string, Splitter> = {
  ao3_blocker_tags_black: splitRules,
  ao3_blocker_tags_white: splitRules,
  ao3_blocker_content_author: splitList,
  ao3_blocker_content_title: splitList,
  ao3_blocker_content_summary: splitList,
  ao3_blocker_content_id: splitList,
  ao3_blocker_adv_pairing: splitList,
  ao3_blocker_adv_char: splitList,
  ao3_blocker_adv_lang: splitList,
};

/** An apostrophe typed by hand can open a quote that would swallow all behind it. */
function closeQuote(term: string): string {
  const isClosed = term === '' || tokenizeQuoteAware(`${term},end`, [',']).length > 1;
  return isClosed ? term : quoteEntry(term);
}

/** Encloses a text, such as "Spider-Man", that would be cut at its marks. */
export function quoteEntry(text: string): string {
  const normalized = normalizeBlockerInput(text);
  const quotes = ["'", '"'].map((quote) => `${quote}${normalized}${quote}`);
  const readsBack = (quoted: string): boolean => {
    const [token, ...others] = tokenizeQuoteAware(quoted);
    return others.length === 0 && token !== undefined && smartUnquote(token.value) === normalized;
  };
  return quotes.find(readsBack) ?? quotes[0]!;
}

/** Adds an entry that the list lacks, and evens out the commas between the others. */
export function addToRuleList(key: string, list: string, entry: string): string {
  const entries = tokenizeQuoteAware(list, [',', '，'])
    .map(({ value }) => value)
    .filter((other) => other !== '');
  return entries.includes(entry) ? list : append(ruleLists[key]!, entries.join(', '), entry);
}

/** Adds what a list lacks of another, and leaves it as written. */
export function mergeRuleLists(key: string, stored: string, imported: string): string {
  const read = ruleLists[key]!;
  const known = new Set(read(stored));
  const missing = new Set(read(imported).filter((entry) => !known.has(entry)));
  return missing.size === 0 ? stored : append(read, stored, [...missing].join(', '));
}

/** Where an open quote of the list would swallow the addition, that goes first. */
function append(read: Splitter, list: string, addition: string): string {
  const atEnd = join(list, addition);
  const isWhole = read(atEnd).join() === [...read(list), ...read(addition)].join();
  return isWhole ? atEnd : join(addition, list);
}

function join(first: string, second: string): string {
  if (first === '') return second;
  return /[,，]\s*$/.test(first) ? first + second : `${first}, ${second}`;
}
