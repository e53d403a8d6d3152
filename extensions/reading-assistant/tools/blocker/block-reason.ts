/*
 * Judges one entry of a list against the rules in BlockerCache and gives the reasons for blocking
 * it as one text. The cache is shared and must have been filled by updateBlockerCache beforehand.
 * Tags are normalised first, a hit on the white list ends the matter, and only then do tags,
 * content, statistics and filters add their reasons. The helpers answer with a text or with false
 * or undefined, so that a single filter at the end can keep the texts.
 */
import { BlockerCache, type CompiledRule, type TagRules } from './compiled-rules.ts';
import type { WorkData } from './work-data.ts';
import { normalizeText, type TextMatcher } from './wildcard-pattern.ts';

/** Tags come back from work to work: each is normalised once. */
const normalizedTags = new Map<string, string>();

/** Gives all reasons to block a work in one text, or none. */
export function getBlockReason(work: WorkData): string | null {
  if (!BlockerCache.enabled) return null;
  const { black, white } = BlockerCache.rules.tags;
  const tags = work.tags.map(normalizeTag);
  // One white rule outweighs every kind of black rule, limits and filters included, so it is asked
  // before any reason is gathered.
  if (isWhiteListed(tags, selectRules(white, tags))) return null;
  const reasons = [
    getTagReason(work.tags, tags, selectRules(black, tags)),
    ...getContentReasons(work),
    ...(work.isWork ? getStatisticsReasons(work) : []),
    work.fandomCount > BlockerCache.rules.stats.crossover &&
      `同人圈超过 ${BlockerCache.rules.stats.crossover} 个`,
    ...(work.isWork ? getFilterReasons(work) : []),
  ].filter((reason) => typeof reason === 'string');
  return reasons.length > 0 ? reasons.join('；') : null;
}

function normalizeTag(tag: string): string {
  const normalized = normalizedTags.get(tag) ?? normalizeText(tag);
  normalizedTags.set(tag, normalized);
  return normalized;
}

/** With thousands of rules, holding each against each tag would take most of the time. */
function selectRules({ exact, fuzzy }: TagRules, tags: string[]): TagRules {
  // This only narrows the choice, and doesHit still decides. A piece found in some tag keeps its
  // rule, even if the whole pattern then fits none of them.
  const allTags = tags.join('\n');
  return { exact, fuzzy: fuzzy.filter(({ longestPiece }) => allTags.includes(longestPiece)) };
}

function isWhiteListed(tags: string[], { exact, fuzzy }: TagRules): boolean {
  return tags.some((tag) => exact.has(tag) || fuzzy.some((rule) => doesHit(rule, tag, tags)));
}

function doesHit(rule: CompiledRule, tag: string, tags: string[]): boolean {
  // The base must fit this one tag, while conditions look at all tags of the work. For "Hurt + x"
  // a work tagged Hurt, without x, gives false where true is wanted, so the rule misses; "Hurt -
  // x" hits.
  return (
    rule.matchesBase(tag) &&
    rule.compiledConditions.every(({ isWanted, matches }) => tags.some(matches) === isWanted)
  );
}

/** Of all rules that hit, the one that says most is named. */
function getTagReason(
  names: string[],
  tags: string[],
  { exact, fuzzy }: TagRules,
): string | undefined {
  let reason: string | undefined;
  let highestWeight = 0;
  const propose = (weight: number, describe: () => string): void => {
    // A tie keeps the earlier find. An exact tag weighs 1 and a pattern 2 plus its conditions, so
    // "Hurt + 'Comfort' - x" with 4 displaces '*f*' with 2.
    if (weight <= highestWeight) return;
    highestWeight = weight;
    reason = describe();
  };
  for (const [index, tag] of tags.entries()) {
    // Both lists share their order, so the index leads back to the tag as the page spells it.
    if (exact.has(tag)) propose(1, () => `标签 '${names[index]}'`);
    for (const rule of fuzzy) {
      if (doesHit(rule, tag, tags)) propose(2 + rule.conditions.length, () => describeRule(rule));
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
  // The words were normalised when the cache was filled, so only the text is done here. Any part
  // of it may match, and the first word in the list's order is named.
  return words.find((word) => normalized.includes(word));
}

/** A limit that is off is not-a-number, which no comparison crosses. */
function getStatisticsReasons(work: WorkData): (string | false)[] {
  const { minWords, maxWords, minChapters, maxChapters, update } = BlockerCache.rules.stats;
  const { current, total } = work.chapterInfo;
  // The limits themselves are still allowed: 3 chapters pass a maximum of 3. A work whose chapters
  // are all there is never called stale, however old it is.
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
  // Only the leading tags count. With a scope of 1, a work with A/B and then C/D fails the pairing
  // "c/d"; with 2 it passes.
  const { relationships, characters } = work.categorizedTags;
  const isForeign = lang.length > 0 && !findWord(lang, work.language);
  return [
    isForeign && '语言不匹配',
    lacks(relationships.slice(0, scopeRel), pairing) && '主要关系不匹配',
    lacks(characters.slice(0, scopeChar), char) && '主要角色不匹配',
  ];
}

function lacks(tags: string[], patterns: TextMatcher[]): boolean {
  // An empty list means no filter. Without this line it would block every work, since nothing can
  // match. A work without such tags does lack them once there are patterns.
  if (patterns.length === 0) return false;
  return !tags.some((tag) => patterns.some((matches) => matches(normalizeText(tag))));
}
