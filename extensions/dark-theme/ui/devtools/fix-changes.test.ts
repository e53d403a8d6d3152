/*
 * Checks that a draft takes over what changed between two versions of a file and keeps what was
 * typed. Fixes are sorted before comparing, so their order is not tested.
 */
import { expect, test } from 'vitest';
import { separator } from '../../shared/site-fixes/format.ts';
import { takeOverChanges } from './fix-changes.ts';

const file = (...fixes: string[]) => fixes.join(separator);
const [a, b, c] = ['a.com', 'b.com\n*.b.com', 'c.com'].map((sites) => `${sites}\n\nINVERT\n.x\n`);
const newB = b!.replace('.x', '.new');

test.each([
  { change: 'a changed fix', newText: file(a!, newB), taken: [newB] },
  { change: 'a new fix', newText: file(a!, b!, c!), taken: [b!, c!] },
  { change: 'a fix that is gone', newText: file(a!), taken: [] },
])('a draft takes over $change, and keeps what is typed', ({ newText, taken }) => {
  const typed = ['a.com\nINVERT\n.typed\n', 'new.com\n'];
  // The separators are typed by hand, with three signs and with two, and both have to divide the
  // draft.
  const draft = `${typed[0]}===\n${b}==\n${typed[1]}`;
  expect(takeOverChanges(draft, file(a!, b!), newText).split(separator).toSorted()).toEqual(
    [...typed, ...taken].toSorted(),
  );
});
