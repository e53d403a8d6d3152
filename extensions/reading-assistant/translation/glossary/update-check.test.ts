/*
 * Checks that version parts compare as numbers, and that missing or empty parts count as zero.
 */
import { expect, test } from 'vitest';
import { compareVersions } from './update-check.ts';

test.each([
  { a: '1.0.10', b: '1.0.9', result: 1 },
  { a: 'v1.2', b: '1.2.0', result: 0 },
  { a: '1.9.9', b: '2', result: -1 },
  { a: '1..1', b: '1.0.1', result: 0 },
])('$a to $b', ({ a, b, result }) => {
  expect(compareVersions(a, b)).toBe(result);
});
