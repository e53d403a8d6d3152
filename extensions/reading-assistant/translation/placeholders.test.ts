/*
 * Checks that terms hidden behind placeholders come back as text, and that a reply is refused when
 * it lost too many or holds one never made. Each test works on a fresh `PlaceholderManager`.
 * Placeholders hold random digits, so the tests compare with what `create` returned and not with a
 * fixed string.
 */
import { expect, test } from 'vitest';
import { PlaceholderManager } from './placeholders.ts';
import type { PatternRule } from './glossary/glossary-rules.ts';
import type { ValidationThresholds } from './types.ts';

/**
 * The regex strategy makes `create` escape the value and ignore the original markup, so the empty
 * fields have no effect here.
 */
const rule: PatternRule = {
  type: 'term',
  matchStrategy: 'regex',
  regex: /Harry/g,
  replacement: '',
  glossaryIndex: 0,
  source: '',
  originalTerm: '',
  sortLength: 5,
  isSensitive: true,
};

/**
 * At a chunk size of 1600 and 8 paragraphs the scale is 1, so these limits apply as they stand.
 */
const thresholds: ValidationThresholds = {
  absolute_loss: 6,
  proportional_loss: 0.5,
  proportional_trigger_count: 6,
  catastrophic_loss: 3,
};

test('one term has one placeholder, and comes back wherever it stands', () => {
  const placeholders = new PlaceholderManager();
  const harry = placeholders.create('哈利', rule, 'Harry');
  // The cache is keyed by the restored markup, so a different spelling of the original still finds
  // the same placeholder.
  expect(placeholders.create('哈利', rule, 'HARRY')).toBe(harry);
  expect(placeholders.create('罗恩', rule, 'Ron')).not.toBe(harry);
  expect(placeholders.restore(`${harry}和${harry}`)).toBe('哈利和哈利');
});

test.each([
  { value: '$1 $$', restored: '$1 $$' },
  { value: '<img onerror="x()"> & co.', restored: '&lt;img onerror="x()"&gt; &amp; co.' },
])('puts "$value" in as text', ({ value, restored }) => {
  const placeholders = new PlaceholderManager();
  expect(placeholders.restore(placeholders.create(value, rule, 'term'))).toBe(restored);
});

test('repairs a damaged placeholder of its own and leaves others alone', () => {
  const placeholders = new PlaceholderManager();
  const placeholder = placeholders.create('哈利', rule, 'Harry');
  const damaged = placeholder.replace('ytr_', 'YTR - ');
  // Chosen so that it can't equal the random placeholder; the space makes it match the fuzzy form
  // without being known.
  const unknown = placeholder === 'ytr_00000' ? 'ytr 00001' : 'ytr 00000';
  expect(placeholders.normalize(`${damaged}, ${unknown}`)).toBe(`${placeholder}, ${unknown}`);
  expect(placeholders.restore(damaged)).toBe('哈利');
  // The match ends at the last digit, so the joiner after it stays in front of the suffix.
  const joined = placeholder.split('').join('\u200C');
  expect(placeholders.restore(`${joined}\u200Cها`)).toBe('哈利\u200Cها');
});

// Losing 4 of 7 fails because 7 reaches the trigger count and 4/7 is over 0.5. A chunk size of
// 3000 scales by 1.875 and lifts the absolute limit from 6 to 11, so a loss of 6 passes.
test.each([
  { sent: 4, received: 1, isValid: true, why: 'a small loss' },
  { sent: 7, received: 3, isValid: false, why: 'more than half of many' },
  { sent: 4, received: 0, isValid: false, why: 'all of several' },
  { sent: 3, received: 0, isValid: true, why: 'all of a few' },
  { sent: 20, received: 14, isValid: false, why: 'six' },
  { sent: 20, received: 14, chunkSize: 3000, isValid: true, why: 'six of a larger batch' },
  { sent: 1, received: 3, isValid: true, why: 'nothing, with some to spare' },
])('judges the loss of $why', ({ sent, received, chunkSize = 1600, isValid }) => {
  const placeholders = new PlaceholderManager();
  const placeholder = `${placeholders.create('哈利', rule, 'Harry')} `;
  const reply = placeholder.repeat(received).toUpperCase();
  const outcome = placeholders.validate(placeholder.repeat(sent), reply, thresholds, chunkSize, 8);
  expect(outcome).toMatchObject({ isValid, totalLoss: Math.max(0, sent - received) });
});

test('refuses a placeholder that it never made', () => {
  const placeholders = new PlaceholderManager();
  const placeholder = placeholders.create('哈利', rule, 'Harry');
  const invented = placeholder === 'ytr_00000' ? 'ytr_00001' : 'ytr_00000';
  // The real placeholder is present, so only the invented one can cause the refusal, which comes
  // before losses are counted.
  const reply = `${placeholder} ${invented}`;
  expect(placeholders.validate(placeholder, reply, thresholds, 1600, 8)).toEqual({
    isValid: false,
    errorReason: '检测到未知占位符',
    totalLoss: 0,
  });
});
