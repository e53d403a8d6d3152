/*
 * Checks which paths lead to a value: 0 is returned as it is, while null reads as undefined. The
 * length of a list is a field of its own and is found; "constructor" is inherited and is not.
 */
import { expect, test } from 'vitest';
import { getNestedProperty } from './nested-property.ts';

const reply = { choices: [{ message: { content: 'x', tokens: 0 } }], error: null };

test.each([
  { path: 'choices[0].message.content', value: 'x' },
  { path: 'choices[0].message.tokens', value: 0 },
  { path: 'choices[1].message.content', value: undefined },
  { path: 'error.message', value: undefined },
  { path: 'error', value: undefined },
  { path: 'choices.length', value: 1 },
  { path: 'constructor', value: undefined },
  { path: '', value: undefined },
])('reads $path', ({ path, value }) => {
  expect(getNestedProperty(reply, path)).toBe(value);
});

test('reads the first element of a list', () => {
  expect(getNestedProperty([['a'], 'b'], '0')).toEqual(['a']);
});
