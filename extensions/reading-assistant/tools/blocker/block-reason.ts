import { BlockerCache, type CompiledRule, type TagRules } from './compiled-rules.ts';
import type { WorkData } from './work-data.ts';
import { normalizeText, type TextMatcher } from './wildcard-pattern.ts';

/** Tags come back from work to work: each is normalised and held against all rules once. */
let knownTags = new Map<string, KnownTag>();

interface KnownTag {
  normalized: string;
  black: CompiledRule[];
  white: CompiledRule[];
}

/** To be called when the rules have changed. */
export function forgetTags(): void {
  knownTags = new Map();
}

/** Gives all reasons to block a work in one text, or none. */
export function getBlockReason(work: WorkData): string | null {
  if (!BlockerCache.enabled) return null;
  const tags = work.tags.map(lookUp);
  if (isWhiteListed(tags)) return null;
  const reasons = [
    getTagReason(work.tags, tags),
    ...getContentReasons(work),
    ...(work.isWork ? getStatisticsReasons(work) : []),
    work.fandomCount > BlockerCache.rules.stats.crossover &&
      `同人圈超过 ${BlockerCache.rules.stats.crossover} 个`,
    ...(work.isWork ? getFilterReasons(work) : []),
  ].filter((reason) => typeof reason === 'string');
  return reasons.length > 0 ? reasons.join('；') : null;
}

function lookUp(tag: string): KnownTag {
  const known = knownTags.get(tag);
  if (known) return known;
  const normalized = normalizeText(tag);
  const { black, white } = BlockerCache.rules.tags;
  const find = ({ fuzzy }: TagRules) => fuzzy.filter((rule) => rule.matchesBase(normalized));
  const found = { normalized, black: find(black), white: find(white) };
  knownTags.set(tag, found);
  return found;
}

function isWhiteListed(tags: KnownTag[]): boolean {
  const { exact } = BlockerCache.rules.tags.white;
  return tags.some(
    ({ normalized, white }) =>
      exact.has(normalized) || white.some((rule) => doConditionsHold(rule, tags)),
  );
}

function doConditionsHold({ compiledConditions }: CompiledRule, tags: KnownTag[]): boolean {
  return compiledConditions.every(
    ({ isWanted, matches }) => tags.some(({ normalized }) => matches(normalized)) === isWanted,
  );
}

/** Of all rules that hit, the one that says most is named. */
function getTagReason(names: string[], tags: KnownTag[]): string | undefined {
  let reason: string | undefined;
  let highestWeight = 0;
  const propose = (weight: number, describe: () => string): void => {
    if (weight <= highestWeight) return;
    highestWeight = weight;
    reason = describe();
  };
  for (const [index, { normalized, black }] of tags.entries()) {
    if (BlockerCache.rules.tags.black.exact.has(normalized))
      propose(1, () => `标签 '${names[index]}'`);
    for (const rule of black) {
      if (doConditionsHold(rule, tags))
        propose(2 + rule.conditions.length, () => describeRule(rule));
    }
  }
  return reason;
}

function describeRule({ base, conditions }: CompiledRule): string {
  return [`标签 '${base}'`, ...conditions.map(({ type, value }) => `${type} '${value}'`)].join(' ');
}

function getContentReasons(work: WorkData): (string | false | undefined)[] {
  const { author, id, title, summary } = BlockerCache.rules.content;
  const name = work.authors.find((candidate) => author.has(normalizeText(candidate)));
  const titleWord = findWord(title, work.title);
  const summaryWord = findWord(summary, work.summary);
  return [
    name && `作者 '${name}'`,
    work.workId !== undefined && id.has(work.workId) && `作品 ID '${work.workId}'`,
    titleWord && `标题关键词 '${titleWord}'`,
    summaryWord && `简介关键词 '${summaryWord}'`,
  ];
}

function findWord(words: string[], text: string): string | undefined {
  if (words.length === 0) return undefined;
  const normalized = normalizeText(text);
  return words.find((word) => normalized.includes(word));
}

/** A limit that is off is not-a-number, which no comparison crosses. */
function getStatisticsReasons(work: WorkData): (string | false)[] {
  const { minWords, maxWords, minChapters, maxChapters, update } = BlockerCache.rules.stats;
  const { current, total } = work.chapterInfo;
  return [
    work.wordCount < minWords && `字数少于 ${minWords}`,
    work.wordCount > maxWords && `字数多于 ${maxWords}`,
    current < minChapters && `章节少于 ${minChapters}`,
    current > maxChapters && `章节多于 ${maxChapters}`,
    total !== current && work.monthsSinceUpdate > update && `未更新超过 ${update} 个月`,
  ];
}

/** These keep only what matches, as soon as they name anything. */
function getFilterReasons(work: WorkData): (string | false)[] {
  const { lang, pairing, char, scopeRel, scopeChar } = BlockerCache.rules.adv;
  const { relationships, characters } = work.categorizedTags;
  const isForeign = lang.length > 0 && !findWord(lang, work.language);
  return [
    isForeign && '语言不匹配',
    lacks(relationships.slice(0, scopeRel), pairing) && '主要关系不匹配',
    lacks(characters.slice(0, scopeChar), char) && '主要角色不匹配',
  ];
}

function lacks(tags: string[], patterns: TextMatcher[]): boolean {
  if (patterns.length === 0) return false;
  return !tags.some((tag) => patterns.some((matches) => matches(normalizeText(tag))));
}
