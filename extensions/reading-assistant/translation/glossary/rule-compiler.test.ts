/*
 * Checks which rules the compiler makes of glossary entries, in what order, and which entries it
 * reports as errors. Each test puts glossaries into a stubbed store, and the compile helper turns
 * the resulting rules into short strings that can be compared as a list. The order of these
 * strings matters, as it is the order of the rules.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { Logger } from '../../core/logger.ts';
import { stubValueStore } from '../../core/stub-value-store.ts';
import { buildPrioritizedGlossaryMaps } from './rule-compiler.ts';
import { packRules, unpackRules } from './stored-rules.ts';

const notify = vi.fn();

beforeEach(() => {
  Logger.config.level = 'OFF';
  notify.mockClear();
  vi.stubGlobal('GM_notification', notify);
});

/** "name: what it matches → what takes its place" */
function compile(values: Record<string, unknown>): string[] {
  stubValueStore(values);
  const rules = buildPrioritizedGlossaryMaps();
  // Every compiled list also has to survive being packed and unpacked, as rules from the store do.
  expect(unpackRules(packRules(rules))).toEqual(rules);
  return rules.map((rule) => {
    // Forms of one word are joined by "|". Between words, " & " stands for any order and a space
    // for the given order.
    const matched =
      rule.matchStrategy === 'regex'
        ? String(rule.regex)
        : rule.parts.map((forms) => forms.join('|')).join(rule.isUnordered ? ' & ' : ' ');
    return `${matched} → ${rule.replacement}`;
  });
}

const compileList = (sensitive: string) =>
  compile({ ao3_custom_glossaries: [{ name: '默认', sensitive }] });

// Quotes ask for the exact text, without further forms such as Harries. With "=", words may come
// in any order, and each also gets its own rule if the translation has as many parts: 哈利·波特 gives
// two more rules, 救世主 none. There is no word boundary after "St.", because after a full stop it
// would demand a letter or digit next.
test.each([
  { list: 'Harry：哈利', rules: ['Harry|Harries → 哈利'] },
  { list: '"Harry": 哈利', rules: ['/\\bHarry\\b/g → 哈利'] },
  { list: 'Harry Potter：哈利·波特', rules: ['/\\bHarry Potter\\b/g → 哈利·波特'] },
  { list: 'Mary-Jane：玛丽简', rules: ['/\\bMary-Jane\\b/g → 玛丽简'] },
  { list: '“St.”:圣, St.:x', rules: ['/\\bSt\\./g → 圣'] },
  { list: 'St.:圣', rules: ['St. → 圣'] },
  { list: 'foo:', rules: ['foo|foos → '] },
  {
    list: 'Harry Potter=哈利·波特',
    rules: [
      'Harry|Harries & Potter|Potters → 哈利·波特',
      'Potter|Potters → 波特',
      'Harry|Harries → 哈利',
    ],
  },
  { list: '“Harry Potter”=哈利 波特', rules: ['/\\bHarry Potter\\b/g → 哈利 波特'] },
  { list: 'Harry Potter=救世主', rules: ['Harry|Harries & Potter|Potters → 救世主'] },
  { list: '"don\'t":不要, cat:猫', rules: ["/\\bdon't\\b/g → 不要", 'cat|cats → 猫'] },
])('$list', ({ list, rules }) => {
  expect(compileList(list)).toEqual(rules);
  expect(notify).not.toHaveBeenCalled();
});

// The quote is never closed, so the comma after it separates nothing and the cat entry is lost
// too.
test('an apostrophe that opens a quote makes the list one bad entry', () => {
  expect(compileList("don't:不要, cat:猫")).toEqual([]);
  expect(notify).toHaveBeenCalledWith(expect.stringContaining('发现 1 处错误'), 'Yarrowen');
});

test('orders glossaries and entries, and drops terms that are known', () => {
  const [first, second, off] = ['a', 'b%20b', 'c'].map((name) => `https://host/${name}.txt`);
  const rules = compile({
    ao3_custom_glossaries: [
      { name: 'off', enabled: false, sensitive: 'Ron: x' },
      {
        name: 'mine',
        forbidden: 'NASA',
        sensitive: 'NASA: x, Ginny: 金妮, Luna: 卢娜',
        insensitive: 'nasa: 宇航局',
      },
    ],
    ao3_glossary_metadata: { [off!]: { enabled: false } },
    ao3_online_glossary_order: [second, 'https://host/gone.txt'],
    ao3_imported_glossary: {
      [off!]: { terms: { Ron: 'y' } },
      [first!]: { terms: { wand: 'x', Ron: '罗恩' } },
      [second!]: {
        generalTerms: { ginny: '金', wand: '魔杖' },
        regexTerms: [
          { pattern: '(\\d+) pm', replacement: '$1时' },
          { pattern: '(', replacement: '' },
          { pattern: 'a*', replacement: '' },
        ],
      },
    },
  });
  // The user's own glossary comes first, then the online one named in the order, then the one that
  // isn't. Within a glossary longer terms lead, so Ginny precedes Luna. The general "wand" drops
  // the later wand, while NASA and nasa, which differ in case, both stay. Ron comes from the last
  // glossary, as the two others that have it are off.
  expect(rules).toEqual([
    'NASA|NASAS → NASA',
    'Ginny|Ginnies → 金妮',
    'Luna|Lunas → 卢娜',
    'nasa|nasas → 宇航局',
    '/(\\d+) pm/g → $1时',
    'ginny|ginnies → 金',
    'wand|wands → 魔杖',
    'Ron|Rons → 罗恩',
  ]);
  // The pattern "(" doesn't compile and "a*" can match nothing at all; both are reported in a
  // single notice.
  expect(notify).toHaveBeenCalledExactlyOnceWith(expect.stringContaining('2 处错误'), 'Yarrowen');
});
