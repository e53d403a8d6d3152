/*
 * Feeds text to parseCustomGlossaryFormat: first one file full of irregular lines, its result
 * compared in parts, then small files that must be refused.
 */
import { expect, test } from 'vitest';
import { parseCustomGlossaryFormat } from './glossary-file.ts';

const empty = {
  terms: {},
  generalTerms: {},
  multiPartTerms: {},
  multiPartGeneralTerms: {},
  forbiddenTerms: [],
  regexTerms: [],
};

test('reads a whole file', () => {
  // With a bracketed addition the first 词条 line is no known heading, so the terms begin at
  // "Terms：". The second 词条 reopens that section, where "version: 9" is a term and no header
  // field.
  const file = `My glossary
    Version：1.2.0，
    可见性：否
    联系方式: https://example.com/me
    // maintainer: nobody

    词条（人名）：
    Terms：
    Harry: 哈利
    // Ron: 罗恩
    __proto__: 原型
    Doctor: 医生: 职业
    a: b=c
    x = y = z
    name =
    no separator
    通用词条
    wand：魔杖，
    FORBIDDEN TERMS :
    Alpha, Beta,
    regex
    \\bfoo\\s?bar\\b：X:Y
    (dropped)：
    :no pattern
    词条
    version: 9
    Harry: 哈里`.replaceAll('\n', '\r\n');
  const { metadata, ...entries } = parseCustomGlossaryFormat(file);
  expect(metadata).toEqual({
    version: '1.2.0',
    visibility: false,
    feedback: 'https://example.com/me',
  });
  // Compared as pairs, since __proto__ in an object literal would set the prototype. The later
  // Harry replaces the value but keeps the first place.
  expect(Object.entries(entries.terms)).toEqual([
    ['Harry', '哈里'],
    ['__proto__', '原型'],
    ['Doctor', '医生'],
    ['version', '9'],
  ]);
  expect({ ...entries, terms: {} }).toEqual({
    ...empty,
    multiPartTerms: { 'a: b': 'c', 'x': 'y' },
    generalTerms: { wand: '魔杖' },
    forbiddenTerms: ['Alpha, Beta'],
    regexTerms: [
      { pattern: '\\bfoo\\s?bar\\b', replacement: 'X:Y' },
      { pattern: '(dropped)', replacement: '' },
    ],
  });
});

// In turn: a version below a heading is a term, an empty version counts as none, and a term
// without translation leaves every collection empty.
test.each([
  { file: 'terms\nversion: 1', message: '"版本号"' },
  { file: 'version:\nterms\na: b', message: '"版本号"' },
  { file: 'version: 1\nterms\nname =', message: '有效词条区域' },
])('refuses "$file"', ({ file, message }) => {
  expect(() => parseCustomGlossaryFormat(file)).toThrow(message);
});
