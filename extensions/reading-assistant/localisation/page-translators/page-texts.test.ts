/*
 * Checks the translators that turn one string into another, with tables of input and expected
 * Chinese and no page to set up. Each row is a test of its own, named after its input. Spaces and
 * punctuation count, as results are compared exactly.
 */
import { expect, test } from 'vitest';
import { translateEnglishDate } from './english-date.ts';
import { translateNominationRule } from './nomination-limits.ts';
import { translateSearchSummary } from './search-summary.ts';

// The day is padded to two digits. A date in another order, or with a small letter for the month,
// must come back unchanged.
test.each([
  ['March 5, 2025', '2025 年 3 月 05 日'],
  ['December 25, 2024', '2024 年 12 月 25 日'],
  ['5 March 2025', '5 March 2025'],
  ['march 5, 2025', 'march 5, 2025'],
])('the date %s reads %s', (date, chinese) => expect(translateEnglishDate(date)).toBe(chinese));

// The first row keeps additional tags in a sentence of their own, while the second joins them to
// the other limits. The last has the singular "fandom", which is not recognised, so the text
// stays.
test.each([
  [
    'You can nominate up to 2 fandoms and up to 3 characters and 3 relationships for each one. You can also nominate up to 5 additional tags.',
    '您最多可提名 2 个同人圈，最多可为每个同人圈提名 3 个角色和 3 对关系。 您也可以最多提名 5 个附加标签。',
  ],
  [
    'You can nominate up to 3 characters, 3 relationships and 2 additional tags.',
    '您最多可提名 3 个角色和 3 对关系和 2 个附加标签。',
  ],
  ['You can nominate up to 3 characters for each one.', '您最多可为每个同人圈提名 3 个角色。'],
  ['You can nominate up to 1 fandom.', 'You can nominate up to 1 fandom.'],
])('the limits in %j', (text, chinese) => expect(translateNominationRule(text)).toBe(chinese));

// The third column holds what the reader typed. "Tags, Title: Gen" must survive whole although it
// contains words of the site, and a typed "You" must not break the opening "You searched for".
test.each([
  ['You searched for: sort by: best match descending', '您搜索了：排序方式：最佳匹配（降序）'],
  ['您搜索了： Explicit, incomplete', '您搜索了：限制级，连载中'],
  ['You searched for: Choose Not To Use Archive Warnings', '您搜索了：不使用 Archive 预警'],
  [
    'You searched for: The Other Series title: Tags, Title: Gen Tags: Other, Explicit',
    '您搜索了：The Other Series 标题：Tags, Title: Gen 标签：Other，限制级',
    ['The Other Series', 'Other', 'Tags, Title: Gen'],
  ],
  ['You searched for: You sort by: best match', '您搜索了：You 排序方式：最佳匹配', ['You']],
])('the search %j', (text, chinese, typed: string[] = []) => {
  expect(translateSearchSummary(text, typed)).toBe(chinese);
});
