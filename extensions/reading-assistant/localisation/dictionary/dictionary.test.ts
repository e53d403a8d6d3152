/*
 * Checks the wording of the whole `zh-CN` section without a page or browser. It flattens the
 * dictionaries into `texts`, pairs of English and Chinese, and `renderings`, the Chinese alone,
 * which also takes in the replacements of the pattern rows. The style checks run over
 * `renderings`; the checks that need the English side run over `texts`. Each check collects the
 * offenders and compares them with an empty list, so a failure prints the wording at fault.
 */
import { expect, test, vi } from 'vitest';
import type { PageDictionary } from './types.ts';

// The stub answers as if nothing had been stored, by handing back the fallback. It must be in
// place before `index.ts` and its imports are evaluated.
vi.stubGlobal('GM_getValue', (_key: string, fallback: unknown) => fallback);
/**
 * A static import would be evaluated before the stub above is set, whatever its place in the file;
 * awaiting a dynamic import keeps the order.
 */
const { I18N } = await import('./index.ts');

/**
 * `title` is set aside and goes unchecked. `flexible` is a bare map of texts and not a page
 * dictionary, so it is taken out here and wrapped on the next line to be read like the others.
 */
const { title: _title, flexible, ...sections } = I18N['zh-CN'];
const dictionaries: PageDictionary[] = [...Object.values(sections), { flexible }];

/**
 * Pairs are kept even when several pages share an English key, so each page's own rendering is
 * checked.
 */
const texts = dictionaries.flatMap((dictionary) => [
  ...Object.entries(dictionary.static ?? {}),
  ...Object.entries(dictionary.flexible ?? {}),
]);
/**
 * The replacement is the last item of a rule, whether the row has two items or three. Rows that
 * end in a function are dropped by the type filter, so what the writers return is not checked
 * here. Tags become line breaks, which keeps attribute text out of the checks and stops the
 * characters on both sides of a tag from counting as neighbours. `无CP` is shortened because it
 * would otherwise fail the rule about blanks between scripts.
 */
const renderings = [
  ...texts.map(([, rendering]) => rendering),
  ...dictionaries.flatMap(({ regexp = [], selector = [], innerHTML_regexp = [] }) =>
    [...regexp, ...selector, ...innerHTML_regexp].map((rule) => rule.at(-1)),
  ),
]
  .filter((rendering) => typeof rendering === 'string')
  .map((rendering) => rendering.replace(/<[^>]+>/g, '\n').replaceAll('无CP', '无'));

/**
 * The doubled backslash leaves `\p{Script=Han}` in the string, which means a script class only in
 * a pattern built with the `u` flag.
 */
const han = '\\p{Script=Han}';

// The last two patterns look at direct neighbours only. `标签,每` fails while `标签，每` passes; `烦人的Bug`
// fails while `烦人的 Bug` passes. Digits and placeholders such as `$1` are not letters, so they may
// touch a Chinese character.
test.each([
  { fault: 'a word that leaves readers out', pattern: /其他|他人|他们/ },
  {
    fault: 'a half-width mark between characters',
    pattern: new RegExp(`${han}[,.;:?!]${han}`, 'u'),
  },
  {
    fault: 'no blank between scripts',
    pattern: new RegExp(`${han}[A-Za-z]|[A-Za-z]${han}`, 'u'),
  },
])('no rendering has $fault', ({ pattern }) => {
  // None of the patterns has the `g` flag, so `test` keeps no position from one rendering to the
  // next.
  expect(renderings.filter((rendering) => pattern.test(rendering))).toEqual([]);
});

test('numbers and arrows survive', () => {
  // Every run of digits and every listed symbol in the English must occur in the Chinese: `Comma
  // separated, 150 characters per tag` needs `150`. A text without any gives null, hence the empty
  // list, and passes. Position and number of occurrences are not compared, and `15` would be found
  // inside `150`.
  const lost = texts.filter(([text, rendering]) =>
    (text.match(/\d+|[←↑→↓♥]/g) ?? []).some((part) => !rendering.includes(part)),
  );
  expect(lost).toEqual([]);
});

test('a rendering that is looked up again stays', () => {
  // When pages share an English key, the later pair wins in this map, so the second lookup below
  // uses that one rendering for all of them.
  const keys = new Map(texts);
  // A rendering can itself be a key. If `A` gave `B` and `B` gave `C`, a text handled twice would
  // drift from `B` to `C`, so `A` would be listed. A rendering that is no key passes, as does one
  // that leads back to itself; blanks at the ends are ignored.
  const changed = texts.filter(([, rendering]) => {
    const again = keys.get(rendering.trim());
    return again !== undefined && again.trim() !== rendering.trim();
  });
  expect(changed).toEqual([]);
});
