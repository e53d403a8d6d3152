/*
 * Sends values into the stored form and back, and checks by the text of the stored form whether a
 * value kept its shape or was wrapped.
 */
import { expect, test } from 'vitest';
import { fromStoredForm, toStoredForm } from './stored-form.ts';

/**
 * Its JSON has 38,891 characters, well past the limit of 10,000.
 */
const longList = Array.from({ length: 5000 }, (_, i) => `名${i}`);

test.each([
  { what: 'a short value as it is', value: { terms: ['名'] }, isPlain: true },
  { what: 'a long object as one text', value: { terms: longList }, isPlain: false },
  { what: 'a long text', value: longList.join(), isPlain: false },
])('keeps $what', ({ value, isPlain }) => {
  const stored = toStoredForm(JSON.stringify(value));
  expect(JSON.stringify(stored) === JSON.stringify(value)).toBe(isPlain);
  expect(JSON.parse(fromStoredForm(stored))).toEqual(value);
});
