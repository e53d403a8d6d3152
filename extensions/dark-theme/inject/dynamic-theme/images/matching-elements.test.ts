import { expect, test } from 'vitest';
import { ignoreStates } from './matching-elements.ts';

test.each([
  ['.a::before, .b > ::-moz-list-bullet', '.a:is(*), .b > :is(*)'],
  ['a:hover:not(:focus) .icon', 'a:is(*):not(:focus) .icon'],
  ['details[open] > [aria-expanded="true"]', 'details:is(*) > :is(*)'],
  ['.a:focus-within:first-child::part(x)', '.a:is(*):first-child:is(*)'],
  ['&.open [href*="a&b:hover"]', ':is(*).open [href*="a&b:hover"]'],
  ['.checked .field:invalid, .a:user-valid', '.checked .field:is(*), .a:is(*)'],
  [':link-like, :hover-card', ':link-like, :hover-card'],
])('%s', (selector, lasting) => expect(ignoreStates(selector)).toBe(lasting));
