/*
 * Checks the forms of each word under three settings: default, forced lower case and preserved
 * case.
 */
import { expect, test } from 'vitest';
import { generateWordForms } from './word-forms.ts';

test.each([
  ['city', 'city cities', 'city cities', 'city cities'],
  ['Harry', 'Harry Harries', 'harry harries', 'Harry Harries'],
  ['NASA', 'NASA NASAs', 'nasa nasas', 'NASA NASAS'],
  ['box', 'box boxes', 'box boxes', 'box boxes'],
  ['day', 'day days', 'day days', 'day days'],
  ['McCoy', 'McCoy McCoys', 'mccoy mccoys', 'McCoy McCoys'],
  ['R2', 'R2', 'R2 r2', 'R2'],
])('%s', (word, sensitive, general, forbidden) => {
  // Joining the set also fixes its order: the word, then its plural. "R2" ends in a digit and gets
  // no plural.
  const write = (options?: object) => [...generateWordForms(word, options)].join(' ');
  expect(write()).toBe(sensitive);
  expect(write({ forceLowerCase: true })).toBe(general);
  expect(write({ preserveCase: true })).toBe(forbidden);
});
