import { FeatureSet } from '../core/feature-switches.ts';
import type { PatternRule } from './dictionary/types.ts';
import { pageConfig, TranslationMemory } from './page-config.ts';
import { mayMatch } from './required-text.ts';

const MEMORY_LIMIT = 5000;
/** What may stand before and after a word within a text, if it is no part of a name or a sentence. */
const BEFORE_WORD = /(?:^|[,:(，：（])\s*$/;
const AFTER_WORD = /^\s*(?:$|[,:()*\d，：（）]|for\b)/;
/** As in "Explicit (12)". */
const LABEL_WITH_COUNT = /(?<=^\s*)\S.*?(?=\s*\([\d,]+\)\s*$)/;

/** Without them a text is no English, as the count of characters at every key is none. */
export function hasLetters(text: string | null): boolean {
  return /[a-z]/i.test(text ?? '');
}

/**
 * Gives the Chinese for a text, or `false` if it stays. The words of the dictionary are replaced
 * within it too, unless it is a label.
 */
export function transText(text: string, isLabel = false): string | false {
  const memory = isLabel ? TranslationMemory.labels : TranslationMemory.texts;
  const known = memory.get(text);
  if (known !== undefined) return known;

  const translated = replaceWhole(text) ?? applyPatterns(replaceWords(text, isLabel));
  const result = translated === text ? false : translated;
  if (memory.size > MEMORY_LIMIT) memory.clear();
  memory.set(text, result);
  return result;
}

/** Looks up a text as it stands, words within it apart. */
export function fetchTranslatedText(text: string): string | false {
  const entry = pageConfig.staticDict.get(text);
  if (entry !== undefined) return entry;
  if (!FeatureSet.enable_RegExp) return false;
  return applyFirstPattern(text, pageConfig.regexpRules) ?? false;
}

/** Gives the result of the first rule that changes the text. */
export function applyFirstPattern(text: string, rules: PatternRule[]): string | undefined {
  for (const rule of rules) {
    const result = applyRule(text, rule);
    if (result !== text) return result;
  }
  return undefined;
}

/** Whole texts come before words within them, which would leave half of a text in English. */
function replaceWhole(text: string): string | undefined {
  const label = text.trim();
  const entry = findWord(label) || pageConfig.staticDict.get(label);
  return entry ? text.replace(label, () => entry) : undefined;
}

function replaceWords(text: string, isLabel: boolean): string {
  if (isLabel) {
    return text.replace(LABEL_WITH_COUNT, (label) => findWord(label) || label);
  }
  const { pageFlexibleDict, pageFlexibleRegex, globalFlexibleDict, globalFlexibleRegex } =
    pageConfig;
  return replaceEach(
    replaceEach(text, pageFlexibleDict, pageFlexibleRegex),
    globalFlexibleDict,
    globalFlexibleRegex,
  );
}

function replaceEach(text: string, words: Map<string, string>, pattern?: RegExp): string {
  if (!pattern) return text;
  return text.replace(pattern, (word, _group, start: number) => {
    const before = text.slice(0, start);
    // Whatever else stands behind "by" is a name.
    const isAuthor = word === 'Anonymous' && /\bby\s*$/.test(before);
    const standsAlone =
      (/^\W/.test(word) || isAuthor || BEFORE_WORD.test(before)) &&
      (/\W$/.test(word) || AFTER_WORD.test(text.slice(start + word.length)));
    return (standsAlone && words.get(word)) || word;
  });
}

/** Looks up one of the words that the site has for works, such as a rating. */
export function findWord(label: string): string | undefined {
  return pageConfig.pageFlexibleDict.get(label) || pageConfig.globalFlexibleDict.get(label);
}

/** All rules that match, each on what the one before has left. */
function applyPatterns(text: string): string {
  if (!FeatureSet.enable_RegExp) return text;
  return pageConfig.regexpRules.reduce((result, rule) => applyRule(result, rule), text);
}

/** TypeScript knows either kind of replacement alone, not both together. */
function applyRule(text: string, [pattern, replacement]: PatternRule): string {
  return mayMatch(pattern, text) ? text.replace(pattern, replacement as string) : text;
}
