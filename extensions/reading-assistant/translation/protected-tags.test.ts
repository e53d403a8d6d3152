/*
 * Checks that protected tag names are masked and restored without touching text, attributes or
 * longer tag names.
 */
import { expect, test } from 'vitest';
import { maskProtectedTags, unmaskProtectedTags } from './protected-tags.ts';

test('hides the names of protected tags, and nothing else, and brings them back', () => {
  const masked = maskProtectedTags('<CODE class="code">pre</CODE><pre>a</pre><kbd >b</kbd><codec>');
  expect(masked).toBe(
    '<y-tr-code class="code">pre</y-tr-code><y-tr-pre>a</y-tr-pre><y-tr-kbd >b</y-tr-kbd><codec>',
  );
  // Capitals in a masked name are still recognised, and the tag returns in lower case.
  expect(unmaskProtectedTags(masked.replaceAll('y-tr-pre', 'Y-TR-PRE'))).toBe(
    '<code class="code">pre</code><pre>a</pre><kbd >b</kbd><codec>',
  );
});
