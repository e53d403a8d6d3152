/*
 * Checks how prepareSyncStorage splits values, with a quota of about 100 bytes in place of the
 * real one so that short lists suffice.
 */
import { expect, test } from 'vitest';
import { prepareSyncStorage } from './extension-storage.ts';

const getSize = (key: string, value: unknown) =>
  Buffer.byteLength(key) + Buffer.byteLength(JSON.stringify(value));

test('a value is split only when it is over the quota', () => {
  // With the key, the quotes and the brackets 100 bytes.
  const fitting = { disabledFor: ['a'.repeat(85)] };
  expect(prepareSyncStorage(fitting, 100)).toEqual(fitting);
  expect(prepareSyncStorage(fitting, 99)).toHaveProperty('disabledFor_0');
});

// JSON.stringify writes the lone surrogate as an escape with a backslash, which grows again when
// the piece itself is stored as JSON.
test.each([
  { name: 'plain text', list: Array(99).fill('site.example.com') },
  { name: 'quotes and backslashes', list: Array(99).fill(String.raw`/"\d+"\\/`) },
  { name: 'other scripts and emoji', list: Array(99).fill('пример.example/日本語/🌒') },
  { name: 'half a character', list: Array(99).fill('\ud83c') },
])('pieces of $name keep within the quota and join to the value', ({ list }) => {
  // The lists need more than ten pieces, so the key of the eleventh, index 10, ends in "a" in base
  // 36.
  const items = prepareSyncStorage({ disabledFor: list }, 100);
  const { disabledFor, ...pieces } = items;
  expect(disabledFor).toEqual({ __meta_split_count: Object.keys(pieces).length });
  expect(pieces).toHaveProperty('disabledFor_a');

  const oversized = Object.entries(items).filter(([key, value]) => getSize(key, value) > 100);
  expect(oversized).toEqual([]);
  expect(JSON.parse(Object.values(pieces).join(''))).toEqual(list);
});
