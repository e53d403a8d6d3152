/*
 * Checks that packing n-gram tables and unpacking them again gives back an equal object.
 */
import { expect, test } from 'vitest';
import { packNgrams, unpackNgrams } from './packed-language-tables.mjs';

test('unpacks what it packed', () => {
  const ngrams = { ' the ': { 11: 64, 0: 207 }, 'L>7L': { 59: 6 }, ' "Q': { 0: 207, 11: 64 } };
  expect(unpackNgrams(packNgrams(ngrams))).toEqual(ngrams);
});
