/*
 * Checks that model tables are read from loosely typed text and that written tables read back the
 * same.
 */
import { expect, test } from 'vitest';
import { parseModelString, stringifyModelObject } from './model-table-text.ts';

const two = { 'ID 1': '名称 1', 'ID 2': '名称 2' };

// A label keeps later colons, the last of two equal ids wins, and blank ids or text without a pair
// give no entry.
test.each([
  { text: `'ID 1': '名称 1', 'ID 2': '名称 2'`, table: two },
  { text: '“ID 1”：“名称 1”，‘ID 2’：‘名称 2’', table: two },
  { text: 'ID 1:名称 1\nID 2 : 名称 2', table: two },
  { text: 'model: label: more', table: { model: 'label: more' } },
  { text: `'a': 'first', 'b': 'B', 'a': 'last', '  ': 'C'`, table: { a: 'last', b: 'B' } },
  { text: 'gpt-5, gpt-6', table: {} },
  { text: '', table: {} },
])('reads $text', ({ text, table }) => {
  expect(parseModelString(text)).toEqual(table);
});

test('a table survives being edited', () => {
  const table = { 'ft:gpt-4o:me::x1': 'ft:gpt-4o:me::x1', 'llama3.1-8b': 'Llama 3 8B' };
  const text = stringifyModelObject(table);
  expect(parseModelString(text)).toEqual(table);
  // Commas alone separate the pairs once the line breaks are gone.
  expect(parseModelString(text.replaceAll('\n', ' '))).toEqual(table);
});
