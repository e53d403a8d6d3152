/*
 * Checks the exact text that findRequiredText picks for chosen patterns, then how often it finds a
 * useful one among the dictionary's own rules.
 */
import { expect, test } from 'vitest';
import { I18N } from './dictionary/index.ts';
import { findRequiredText } from './required-text.ts';

// In the one with [)(] the class becomes a dot first, so its brackets form no group; b+, c{2} and
// g* drop out, and def beats a.
test.each([
  { pattern: /^\s*Sorry!\s*$/, text: 'Sorry!' },
  { pattern: /^(\d+) works? in (<a [^>]+>All works<\/a>)$/, text: ' work' },
  { pattern: /<a href="\/works\/\d+">Terms &amp; (?:more)<\/a>/, text: 'Terms ' },
  { pattern: /^Works?: (?:Series )?by$/, text: 'Work' },
  { pattern: /ab+c{2}[)(]defg*/, text: 'def' },
  { pattern: /^\(Draft\)\s*You can edit it\.\s*$/, text: 'You can edit it.' },
  { pattern: /^Works$|^Work$/, text: '' },
  { pattern: /^\s*My Claims\s*$/i, text: 'My Claim' },
])('whatever matches $pattern holds "$text"', ({ pattern, text }) => {
  expect(findRequiredText(pattern.source)).toBe(text);
});

test('spares most of the dictionary’s patterns', () => {
  const rules = I18N['zh-CN'].public.innerHTML_regexp ?? [];
  const texts = rules.map(([, pattern]) => findRequiredText(pattern.source));
  expect(texts.filter((text) => text.length < 3).length).toBeLessThan(texts.length / 4);
});
