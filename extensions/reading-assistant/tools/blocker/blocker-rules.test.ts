/*
 * Follows the reader's rules from typed text to verdict: reading them, matching wildcards, adding
 * and merging entries, and at last judging one fixed work. The verdict tests write raw values into
 * a stubbed store, have updateBlockerCache compile them and compare the whole reason text. That
 * order matters, because getBlockReason sees the compiled cache and not the store. The last test
 * covers the dates from which the age of a work is counted.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { stubValueStore } from '../../core/stub-value-store.ts';
import { getBlockReason } from './block-reason.ts';
import { updateBlockerCache } from './compiled-rules.ts';
import { parseBlockerRules } from './rule-grammar.ts';
import { addToRuleList, mergeRuleLists, quoteEntry } from './rule-list-text.ts';
import { matchBlockerPattern } from './wildcard-pattern.ts';
import { getMonthsSinceUpdate, type WorkData } from './work-data.ts';

let store: Record<string, unknown>;

beforeEach(() => {
  // A new store for each row keeps the rules of one row out of the next.
  store = stubValueStore();
});

// An unquoted hyphen splits: Spider-Man becomes the base Spider with the condition -Man. Quotes
// keep it whole, and an apostrophe inside them does not end the entry.
test.each([
  { text: 'Spider-Man', rules: ['Spider -Man'] },
  { text: "'Spider-Man', ", rules: ['Spider-Man'] },
  { text: '“a”＋“b”，*c* — d', rules: ['a +b', '*c* -d'] },
  { text: "'Harry's Mum'", rules: ["Harry's Mum"] },
])('reads the rules $text', ({ text, rules }) => {
  const read = parseBlockerRules(text).map(({ base, conditions }) =>
    [base, ...conditions.map(({ type, value }) => type + value)].join(' '),
  );
  expect(read).toEqual(rules);
});

// Without stars the whole text must fit, regardless of case. Pieces may not overlap, so "aba"
// fails "ab*ba", which needs four characters. The last row has no b to find: a matcher that tries
// every way to share out the letters among the stars would hardly come to an end.
test.each([
  ['Fluff', '*FLUFF*', true],
  ['Fluffy', 'fluff', false],
  ['What If? AU', '*what if?*', true],
  ['What Is Love', '*what if?*', false],
  ['aba', 'ab*ba', false],
  ['Harry’s Wand', "harry's*", true],
  ['x', '', false],
  ['x', '*', true],
  ['a'.repeat(100_000), `${'*a'.repeat(6)}*b`, false],
])('the text %.20s matches %s: %s', (text, pattern, matches) => {
  expect(matchBlockerPattern(text, pattern)).toBe(matches);
});

// An entry that is already there leaves the list as it was. The quoted 'Spider-Man' is no
// duplicate of the bare one, which reads as a base with a condition.
test.each([
  { list: '', entry: "'a'", result: "'a'" },
  { list: '甲，乙', entry: '丙', result: '甲, 乙, 丙' },
  { list: "'a, b', c", entry: 'd', result: "'a, b', c, d" },
  { list: "'a'", entry: "'a'", result: "'a'" },
  { list: 'Spider-Man', entry: "'Spider-Man'", result: "Spider-Man, 'Spider-Man'" },
  // As phones type it, the apostrophe opens a quote.
  { list: 'Don’t copy', entry: "'b'", result: "'b', Don’t copy" },
])('adds $entry to $list', ({ list, entry, result }) => {
  expect(addToRuleList('ao3_blocker_tags_black', list, entry)).toBe(result);
});

// Stored entries keep their place and new ones follow, each once: "b，甲，b" adds a single b to 甲. An
// imported text with an open quote arrives as one quoted entry.
test.each([
  {
    stored: "'A' + 'B', c",
    imported: "c, 'A' + 'B', 'x, y' - d",
    merged: "'A' + 'B', c, 'x, y' - d",
  },
  { stored: '甲，', imported: 'b，甲，b', merged: '甲，b' },
  { stored: 'Don’t copy', imported: 'b', merged: 'b, Don’t copy' },
  { stored: 'a', imported: "Don't copy, b", merged: "a, 'Don't copy, b'" },
])('merges the rules $stored and $imported', ({ stored, imported, merged }) => {
  expect(mergeRuleLists('ao3_blocker_tags_black', stored, imported)).toBe(merged);
});

test.each(['Spider-Man', "'Girls' - Love", 'Harry’s Wand', 'a, b'])(
  'an added %s is read back as itself',
  (tag) => {
    const [rule, ...others] = parseBlockerRules(quoteEntry(tag));
    // Without its quotes "a, b" would fall into two rules, and this would fail.
    expect(others).toEqual([]);
    expect(matchBlockerPattern(tag, rule!.base)).toBe(true);
  },
);

/**
 * The numbers sit close to the limits below: 999 words against 1000, 7 months against 6, 3 fandoms
 * against 2, and 3 chapters at a maximum of 3, which is no reason. C/D comes second so that the
 * scope of relationships shows.
 */
const work: WorkData = {
  isWork: true,
  title: 'A Long Night',
  authors: ['someone'],
  summary: 'They wait.',
  wordCount: 999,
  chapterInfo: { current: 3, total: 5 },
  monthsSinceUpdate: 7,
  language: 'English',
  workId: '12',
  tags: ['Angst', 'Fluffy AU', 'Hurt', 'Comfort'],
  categorizedTags: { relationships: ['A/B', 'C/D'], characters: ['A'] },
  fandomCount: 3,
};

test.each([
  { rules: {}, reason: null },
  { rules: { tags_black: "Angst, '*fluff*'" }, reason: "标签 '*fluff*'" },
  { rules: { tags_black: 'angst' }, reason: "标签 'Angst'" },
  { rules: { tags_black: "'*f*', Hurt + 'Comfort' - x" }, reason: "标签 'Hurt' + 'Comfort' - 'x'" },
  { rules: { tags_black: 'Hurt + x' }, reason: null },
  { rules: { tags_black: 'angst', tags_white: 'hurt' }, reason: null },
  { rules: { tags_black: 'angst', tags_white: 'hurt + x' }, reason: "标签 'Angst'" },
  {
    rules: { content_author: 'Someone', content_id: 12, content_title: 'night' },
    reason: "作者 'someone'；作品 ID '12'；标题关键词 'night'",
  },
  {
    rules: { content_id: '1, https://archiveofourown.org/works/12/chapters/34?view=1' },
    reason: "作品 ID '12'",
  },
  { rules: { content_id: '１２' }, reason: "作品 ID '12'" },
  { rules: { stats_min_words: '１０００', stats_max_chapters: '3' }, reason: '字数少于 1000' },
  { rules: { stats_min_words: '1,000', stats_max_words: '１０，０００' }, reason: '字数少于 1000' },
  { rules: { stats_update: '-1', adv_char: 'a', adv_scope_char: '-1' }, reason: null },
  {
    rules: { stats_update: "'6'", stats_crossover: '2 个' },
    reason: '未更新超过 6 个月；同人圈超过 2 个',
  },
  { rules: { adv_pairing: 'c/d' }, reason: '主要关系不匹配' },
  { rules: { adv_pairing: 'c/d', adv_scope_rel: '2', adv_lang: 'engl' }, reason: null },
  { rules: { tags_black: 'angst', enabled: false }, reason: null },
])('the rules $rules block for $reason', ({ rules, reason }) => {
  for (const [field, value] of Object.entries(rules)) store[`ao3_blocker_${field}`] = value;
  // The cache outlives a row, so without this call the work would be judged by the rules of the
  // row before.
  updateBlockerCache();
  expect(getBlockReason(work)).toBe(reason);
});

test('a date counts the same in both languages', () => {
  // Months count from zero here, so this is 11 April, 30 days after 12 March.
  vi.useFakeTimers({ now: new Date(2024, 3, 11) });
  expect(getMonthsSinceUpdate('12 Mar 2024')).toBeCloseTo(1, 1);
  expect(getMonthsSinceUpdate('2024年3月12日')).toBe(getMonthsSinceUpdate('12 Mar 2024'));
  // A date that cannot be read counts as no time at all, so no limit on updates makes such a work
  // stale.
  expect(getMonthsSinceUpdate('soon')).toBe(0);
  vi.useRealTimers();
});
