import { expect, test } from 'vitest';
import { DEFAULT_FORMAT_PARAMS } from '../../core/defaults.ts';
import { buildFormatRules } from './rules.ts';

test.each([
  { change: {}, sheet: '' },
  {
    change: { fontSize: '120' },
    sheet: '#workskin > :is(.preface, #chapters, .userstuff) { font-size: 120% !important; }',
  },
  // Out of a backup file.
  { change: { margins: '0% } body { display: none' }, sheet: '' },
  { change: { lineHeight: undefined }, sheet: '' },
])('$change makes the sheet "$sheet"', ({ change, sheet }) => {
  const params = { ...DEFAULT_FORMAT_PARAMS, ...change };
  expect(buildFormatRules(params as typeof DEFAULT_FORMAT_PARAMS, [])).toBe(sheet);
});
