/*
 * Checks that lines of fixes are found again after sorting and rewriting. In the new text the two
 * fixes have changed places.
 */
import { expect, test } from 'vitest';
import { followLines } from './follow-lines.ts';

const oldText = `b.com
INVERT
.logo
.icon
====
a.com
CSS
p { color: red }

INVERT
.logo`;

const newText = `a.com

INVERT
.logo

CSS
p {
    color: red;
}

================================

b.com

INVERT
.logo
.icon
`;

test.each([
  { from: 'the logo of b.com', line: 2, to: 15 },
  { from: 'the logo of a.com', line: 10, to: 3 },
  { from: 'a line that is written otherwise now', line: 7, to: 5 },
  { from: 'a blank line', line: 8, to: 5 },
])('$from is followed', ({ line, to }) => {
  expect(followLines(oldText, newText)(line)).toBe(to);
});

test('where nothing is left the text begins', () => {
  expect(followLines(oldText, 'c.com\n\nINVERT\n.box')(9)).toBe(0);
});
