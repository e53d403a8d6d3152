/*
 * Checks the help texts as data, without a page: their wording and spacing, the uniqueness of
 * their keys, and the terms of the preference dialogs against the dictionary.
 */
import { expect, test, vi } from 'vitest';

// The stub has to exist before the modules load, so they are fetched with await import; static
// imports would run ahead of this line.
vi.stubGlobal('document', {});
const { helpEntries } = await import('./translate-help-dialog.ts');
const { sharedTexts } = await import('../../dictionary/shared-texts.ts');

const texts = helpEntries.map(({ name, title, body }) => ({
  name,
  text: `${title}\n${body.replace(/<(code|kbd|samp|pre)>.*?<\/\1>/gs, ' ').replace(/<[^>]+>/g, '\n')}`,
}));
const han = '\\p{Script=Han}';

test.each([
  { fault: 'a word that leaves readers out', pattern: /其他|他人|他们/ },
  { fault: 'a half-width mark', pattern: new RegExp(`${han}[,.;:?!](?!结果)`, 'u') },
  {
    fault: 'no blank between scripts',
    pattern: new RegExp(`${han}[A-Za-z\\d]|[A-Za-z\\d]${han}`, 'u'),
  },
])('no help text has $fault', ({ pattern }) => {
  const faults = texts.flatMap(({ name, text }) => {
    // 无CP may stand without a blank, so it is shortened before the search. The lookahead in the
    // second pattern makes a like exception for the colon in 标签搜索:结果. Only the first fault of each
    // text is reported.
    const [found] = pattern.exec(text.replaceAll('无CP', '无')) ?? [];
    return found ? [`${name}: ${found}`] : [];
  });
  expect(faults).toEqual([]);
});

test('no two dialogs share a key', () => {
  const keys = helpEntries.flatMap((entry) => entry.keys);
  expect(new Set(keys).size).toBe(keys.length);
});

test('preferences are named as the form names them', () => {
  const labels = new Set(Object.values(sharedTexts));
  const unknown = helpEntries
    .filter(({ name }) =>
      /^translate(Privacy|Display|Comment|Collection|Misc)Preferences$/.test(name),
    )
    .flatMap(({ body }) => Array.from(body.matchAll(/<dt>([^<]+)<\/dt>/g), ([, term = '']) => term))
    .filter((term) => !labels.has(term));
  // The form says more about this one.
  expect(unknown).toEqual(['不允许访客回复我在动态和其她用户作品上的评论']);
});
