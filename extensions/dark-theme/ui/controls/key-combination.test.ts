/*
 * Checks how key events become shortcut texts, through `getPressedKeys` and `formatCombination`
 * together, and how `releaseKey` takes a key out again.
 */
import { expect, test } from 'vitest';
import { formatCombination, getPressedKeys, releaseKey } from './key-combination.ts';

const press = {
  key: 'k',
  code: 'KeyK',
  ctrlKey: false,
  altKey: false,
  metaKey: false,
  shiftKey: false,
};

// Alt hides Command. A typed Latin letter wins over the key's place, which names the key for other
// scripts. An arrow key has no name here, so "Ctrl+" stays unfinished.
test.each([
  { held: { ctrlKey: true, shiftKey: true, key: 'K' }, text: 'Ctrl+Shift+K' },
  { held: { altKey: true, metaKey: true, key: 'π', code: 'KeyP' }, text: 'Alt+P' },
  { held: { metaKey: true }, text: 'Command+K' },
  { held: { ctrlKey: true, key: 'л' }, text: 'Ctrl+K' },
  { held: { ctrlKey: true, key: 'a', code: 'KeyQ' }, text: 'Ctrl+A' },
  { held: { altKey: true, key: 'é', code: 'Digit2' }, text: 'Alt+2' },
  { held: { ctrlKey: true, key: '.', code: 'Period' }, text: 'Ctrl+Period' },
  { held: { ctrlKey: true, key: ',', code: 'KeyM' }, text: 'Ctrl+Comma' },
  { held: { ctrlKey: true, key: 'ArrowUp', code: 'ArrowUp' }, text: 'Ctrl+' },
  { held: { key: 'F5', code: 'F5' }, text: '' },
])('$held is written $text', ({ held, text }) =>
  expect(formatCombination(getPressedKeys({ ...press, ...held }))).toBe(text),
);

test('a released key leaves the combination', () => {
  // `releaseKey` returns a copy, so both releases start from the full combination and the second
  // still has Shift.
  const keys = getPressedKeys({ ...press, ctrlKey: true, shiftKey: true });
  expect(formatCombination(releaseKey(keys, 'Shift'))).toBe('Ctrl+K');
  expect(formatCombination(releaseKey(keys, 'k'))).toBe('Ctrl+Shift+');
});
