/*
 * Checks the media text that limitToScreen gives for lists of queries, compared as exact strings,
 * brackets included.
 */
import { expect, test } from 'vitest';
import { limitToScreen } from './screen-media.ts';

// A query that no screen meets is dropped, and "not all" stands for a list with none left. An
// empty list holds everywhere, hence "screen".
test.each([
  { queries: [], limited: 'screen' },
  { queries: ['all'], limited: 'screen' },
  { queries: ['print'], limited: 'not all' },
  { queries: ['print', '(min-width: 9px)'], limited: 'screen and ((min-width: 9px))' },
  { queries: ['(hover) or (color)'], limited: 'screen and ((hover) or (color))' },
  { queries: ['not (hover)'], limited: 'screen and (not (hover))' },
  { queries: ['only screen and (color)'], limited: 'screen and (color)' },
  { queries: ['not print'], limited: 'screen' },
  { queries: ['not screen'], limited: 'not all' },
  { queries: ['not all and (color)'], limited: 'screen and (not ((color)))' },
])('limits $queries to $limited', ({ queries, limited }) => {
  expect(limitToScreen(queries)).toBe(limited);
});
