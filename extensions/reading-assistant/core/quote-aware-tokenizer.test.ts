/*
 * Pins down where a typed list is cut and which quotes keep a separator from cutting. A quote ends
 * only where a separator, a key-value mark or the end of the text follows, so "don't, like" stays
 * one token.
 */
import { expect, test } from 'vitest';
import { smartUnquote, tokenizeQuoteAware } from './quote-aware-tokenizer.ts';

// A raw template cannot end in a backslash, so the last row types a space behind it and trims that
// off.
test.each([
  { text: 'a + b - c, d', tokens: ['a', '+b', '-c', ',d'] },
  { text: 'a,,b,', tokens: ['a', ',', ',b', ','] },
  { text: ',a', tokens: [',a'] },
  { text: ' ', tokens: [] },
  { text: 'Spider-Man, "Spider-Man"', tokens: ['Spider', '-Man', ',"Spider-Man"'] },
  { text: "'Harry's Mum', x", tokens: ["'Harry's Mum'", ',x'] },
  { text: "don't, like", tokens: ["don't, like"] },
  { text: "'a' b, c", tokens: ["'a' b, c"] },
  { text: '“a, b” ：甲, c', tokens: ['“a, b” ：甲', ',c'] },
  {
    text: String.raw`a\,b, "c\", d", e\ `.trim(),
    tokens: [String.raw`a\,b`, String.raw`,"c\", d"`, ',e\\'],
  },
])('cuts $text', ({ text, tokens }) => {
  // Each separator is glued to the front of its value, so a lone ',' in a row means a token with
  // an empty value.
  expect(tokenizeQuoteAware(text).map(({ op, value }) => (op ?? '') + value)).toEqual(tokens);
});

test('cuts at the given separators only', () => {
  const tokens = tokenizeQuoteAware('a-b：甲，c：乙', [',', '，']);
  expect(tokens).toEqual([
    { value: 'a-b：甲', op: null },
    { value: 'c：乙', op: '，' },
  ]);
});

test.each([
  [" ' cat ' ", ' cat '],
  ['“x”', 'x'],
  ['”x“', '”x“'],
  ["'", "'"],
  ['\'x"', '\'x"'],
  ['', ''],
])('takes the quotes off %s', (text, unquoted) => expect(smartUnquote(text)).toBe(unquoted));
