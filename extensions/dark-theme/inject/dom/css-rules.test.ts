/*
 * Checks how getFullSelector resolves nesting signs, on plain objects with just the fields it
 * reads.
 */
import { expect, test } from 'vitest';
import { getFullSelector } from './css-rules.ts';

const nest = (selectorText: string, parentRule: CSSRule | null) =>
  ({ type: 1, selectorText, parentRule }) as unknown as CSSStyleRule;

test('the selector of a nested rule names those around it, but never grows without end', () => {
  let rule = nest('a, b', null);
  expect(getFullSelector(nest('& > i', rule))).toBe(':is(a, b) > i');
  // Each level doubles the selector, so without a cap fifty would exhaust memory.
  for (let depth = 0; depth < 50; depth++) rule = nest('& + &', rule);
  expect(getFullSelector(rule).length).toBeLessThan(100_000);
});
