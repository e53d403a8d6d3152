/*
 * Compiles the stored blocker settings into BlockerCache, the shared state by which works are
 * judged. updateBlockerCache reads all settings and replaces the rules as a whole; it must run
 * after each change of the store, since nothing here watches it. Tag rules are split into plain
 * names for lookup and patterns to be tried one by one. Words are stored normalised, so whoever
 * compares must normalise the other side too.
 */
import { toPlainDigits } from '../../core/plain-digits.ts';
import {
  normalizeBlockerInput,
  parseBlockerList,
  parseBlockerRules,
  type BlockerRule,
} from './rule-grammar.ts';
import { hasRules, readSwitch, readText, type BlockerField } from './stored-settings.ts';
import {
  createMatcher,
  getLongestPiece,
  normalizeText,
  type TextMatcher,
} from './wildcard-pattern.ts';

/** A rule with its patterns prepared. */
export interface CompiledRule extends BlockerRule {
  /** Tells quickly that a rule cannot match any of a work's tags. */
  longestPiece: string;
  matchesBase: TextMatcher;
  /**
   * All of them must hold: a wanted one needs a tag that matches, an unwanted one needs that there
   * is none.
   */
  compiledConditions: { isWanted: boolean; matches: TextMatcher }[];
}

export interface TagRules {
  /** Whole tags, normalised. */
  exact: Set<string>;
  /**
   * Rules with a star or with conditions.
   */
  fuzzy: CompiledRule[];
}

/** Not-a-number switches a limit off. */
const NO_LIMIT = Number.NaN;

/**
 * Made anew at each call, because compileBlockerRules fills the set and the list; a shared object
 * would mix black and white rules.
 */
const emptyTagRules = (): TagRules => ({ exact: new Set(), fuzzy: [] });

/** What the stored lists say, ready for every work of a page. */
export const BlockerCache = {
  enabled: false,
  showReasons: true,
  rules: {
    tags: { black: emptyTagRules(), white: emptyTagRules() },
    content: {
      author: new Set<string>(),
      id: new Set<string>(),
      title: [] as string[],
      summary: [] as string[],
    },
    stats: {
      minWords: NO_LIMIT,
      maxWords: NO_LIMIT,
      minChapters: NO_LIMIT,
      maxChapters: NO_LIMIT,
      /** Months after which an unfinished work counts as stale. */
      update: NO_LIMIT,
      /** Fandoms. */
      crossover: NO_LIMIT,
    },
    adv: {
      pairing: [] as TextMatcher[],
      char: [] as TextMatcher[],
      lang: [] as string[],
      /** How many of a work's leading relationships and characters count. */
      scopeRel: 1,
      scopeChar: 5,
    },
  },
};

/**
 * Rules are compiled even when blocking is off, so "enabled" has to be asked first. A scope of 0
 * or an unreadable one falls back to 1 or 5, as both are falsy. The crossover limit drops
 * everything but digits, so "2 个" gives 2.
 */
export function updateBlockerCache(): void {
  BlockerCache.enabled = readSwitch('enabled') && hasRules();
  BlockerCache.showReasons = readSwitch('show_reasons');
  BlockerCache.rules = {
    tags: {
      black: compileBlockerRules(readText('tags_black')),
      white: compileBlockerRules(readText('tags_white')),
    },
    content: {
      author: new Set(readWords('content_author')),
      id: new Set(readWords('content_id').map(toWorkId)),
      title: readWords('content_title'),
      summary: readWords('content_summary'),
    },
    stats: {
      minWords: readNumber('stats_min_words'),
      maxWords: readNumber('stats_max_words'),
      minChapters: readNumber('stats_min_chapters'),
      maxChapters: readNumber('stats_max_chapters'),
      update: readNumber('stats_update'),
      crossover: Number.parseInt(readAmount('stats_crossover').replace(/\D/g, ''), 10),
    },
    adv: {
      pairing: parseBlockerList(readText('adv_pairing')).map(createMatcher),
      char: parseBlockerList(readText('adv_char')).map(createMatcher),
      lang: readWords('adv_lang'),
      scopeRel: readNumber('adv_scope_rel') || 1,
      scopeChar: readNumber('adv_scope_char') || 5,
    },
  };
}

function compileBlockerRules(text: string): TagRules {
  const rules = emptyTagRules();
  for (const rule of parseBlockerRules(text)) {
    // Angst goes into the set, while '*fluff*' and "Hurt + 'Comfort'" need matchers.
    const isExact = rule.conditions.length === 0 && !rule.base.includes('*');
    if (isExact) rules.exact.add(normalizeText(rule.base));
    else rules.fuzzy.push(compileRule(rule));
  }
  return rules;
}

function compileRule(rule: BlockerRule): CompiledRule {
  // The texts of the rule are kept beside the matchers, since the reason shown to the reader
  // quotes them.
  return {
    ...rule,
    longestPiece: getLongestPiece(rule.base),
    matchesBase: createMatcher(rule.base),
    compiledConditions: rule.conditions.map(({ type, value }) => ({
      isWanted: type === '+',
      matches: createMatcher(value),
    })),
  };
}

function readWords(field: BlockerField): string[] {
  return parseBlockerList(readText(field)).map(normalizeText);
}

/** A phone copies links, which hold the number. */
function toWorkId(entry: string): string {
  // A link ending in /works/12/chapters/34 gives 12. Anything else is taken as the id itself, with
  // full-width digits made plain: １２ also gives 12.
  return /\/works\/(\d+)/.exec(entry)?.[1] ?? entry.normalize('NFKC');
}

function readNumber(field: BlockerField): number {
  // Parsing stops at the first character that is no digit, so only a leading quote has to go:
  // "'6'" gives 6. An empty text gives not-a-number, which fails the comparison below just as -1
  // does, and the limit is off.
  const number = Number.parseInt(readAmount(field).replace(/^['"]/, ''), 10);
  return number >= 0 ? number : NO_LIMIT;
}

function readAmount(field: BlockerField): string {
  // Digits and separators are made plain before any parsing; otherwise "1,000" would end at the
  // comma and be read as 1.
  return normalizeBlockerInput(toPlainDigits(readText(field))).trim();
}
