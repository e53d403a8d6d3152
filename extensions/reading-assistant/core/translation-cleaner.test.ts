/*
 * Compares whole cleaned strings, because the cleaning steps act on each other's output. One
 * Chinese character anywhere in the text selects the path that drops blanks between Chinese
 * characters and sets Latin runs apart; otherwise blanks only collapse or move out of inline tags.
 */
import { expect, test } from 'vitest';
import { AdvancedTranslationCleaner as cleaner } from './translation-cleaner.ts';

test.each([
  ['Output: 以下是译文\n你好', '你好'],
  ['2. 原文：Hello\n你好', '你好'],
  ['说明：不属于我<br>\n你好<br>\n说明：完', '说明：不属于我<br> 你好<br> 说明：完'],
  ['1. 第一章 3. 开始', '第一章 3. 开始'],
  ['3.5 万字', '3.5 万字'],
  ['他走了 （注：指主角） 又回来了', '他走了又回来了'],
  ['<em> 很好 </em>', '<em>很好</em>'],
  ['我爱AO3的作品', '我爱 AO3 的作品'],
  ['我爱<em>AO3</em>的', '我爱<em> AO3 </em>的'],
  ['你 好 <b>吗</b> ？', '你好<b>吗</b>？'],
  ['<em>Harry</em> <em>Potter</em> 来 <b>了</b>', '<em>Harry</em> <em>Potter</em> 来<b>了</b>'],
  ['看 <img src="/a b.png" alt="甲" />', '看 <img src="/a b.png" alt="甲" />'],
  ['他说“ 你好 ”\n\n然后走了', '他说“你好”然后走了'],
  ['a &amp;lt; 乙', 'a &lt; 乙'],
  ['<code>&lt;em&gt;</code>很 好', '<code>&lt;em&gt;</code>很好'],
  ['<a title="甲 乙" href="/“ x”">甲 乙</a>', '<a title="甲 乙" href="/“ x”">甲乙</a>'],
  ['他说I don’t know，‘好’OK', '他说 I don’t know，‘好’ OK'],
  ['他在听rock ’n’ roll', '他在听 rock ’n’ roll'],
])('cleans the Chinese text %j', (text, cleaned) => {
  expect(cleaner.clean(text)).toBe(cleaned);
});

// Hangul lies outside the ideograph ranges, so the Korean row keeps its blanks like the Latin
// ones. The leading "12." stays because list numbers are cut only from Chinese text.
test.each([
  ['I don’t <em>know</em> <b>him</b>.', 'I don’t <em>know</em> <b>him</b>.'],
  ['原文：Yes\nI don’t know （注：口语）', 'I don’t know'],
  ['Ella<em> no </em>sabía', 'Ella <em>no</em> sabía'],
  ['one<b><i> two</i></b>', 'one <b><i>two</i></b>'],
  ['“Oui,” dit-il… puis', '“Oui,” dit-il… puis'],
  ['„Ja“ sagte er.', '„Ja“ sagte er.'],
  ['Han sa ”hej” till mig', 'Han sa ”hej” till mig'],
  ['12. Dezember 2020', '12. Dezember 2020'],
  ['그는 <em>정말</em> 갔다', '그는 <em>정말</em> 갔다'],
])('leaves the words of %j apart', (text, cleaned) => {
  expect(cleaner.clean(text)).toBe(cleaned);
});

// The number may stand anywhere in the original: 1995 ends it here, yet opens the translation.
test.each([
  { original: '1. Wake up (note: slowly)', translation: '1. 醒来（注：慢慢地）' },
  { original: 'London, 1995', translation: '1995. 伦敦' },
])('keeps what $original has too', ({ original, translation }) => {
  expect(cleaner.clean(translation, original)).toBe(translation);
});

// Two opening brackets against one let the remark go; （悲伤地） stays, having no note keyword.
test('removes a remark that joins the brackets of the original', () => {
  const translation = '他（悲伤地）笑了。（注：双关）';
  expect(cleaner.clean(translation, 'He smiled (sadly).')).toBe('他（悲伤地）笑了。');
});

// The ！ is no boundary, so the Latin-then-Chinese pattern fails only after reading all 100,000
// letters.
test('a scream that fills a page takes no time', () => {
  const scream = 'Aa'.repeat(50_000);
  const start = performance.now();
  expect(cleaner.clean(`他喊${scream}！`)).toBe(`他喊 ${scream}！`);
  expect(performance.now() - start).toBeLessThan(1000);
});

// End marks and quotes are judged separately: the quoted original keeps 「」, though it has no end
// mark.
test.each([
  { translation: '结束了。', original: 'It is over.', title: '结束了。' },
  { translation: '结束了。', original: 'It is over', title: '结束了' },
  { translation: '「家」', original: 'Home', title: '家' },
  { translation: '「家」', original: '"Home"', title: '「家」' },
  { translation: undefined, original: 'Home', title: '' },
])('makes $translation the title $title', ({ translation, original, title }) => {
  expect(cleaner.cleanTitle(translation, original)).toBe(title);
});

test('a tag loses its end punctuation', () => {
  expect(cleaner.smartStripPunctuation('甜文！ 。')).toBe('甜文');
});
