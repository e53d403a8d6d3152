/*
 * Feeds rule sets through a stubbed store and checks the corrected text, including which rule wins
 * when several match.
 */
import { expect, test } from 'vitest';
import { stubValueStore } from '../core/stub-value-store.ts';
import { applyPostTranslationReplacements } from './post-replacement.ts';

// In "A：1, A B = 2 3" the single rule overrides the pair A to 2, while B still becomes 3. Unequal
// word counts give no pairs.
test.each([
  { rules: ['波特：Potter，哈利波特：HP'], text: '哈利波特和波特', result: 'HP和Potter' },
  { rules: ['a：b, b：c'], text: 'a', result: 'b' },
  { rules: ['a：b', 'b：c'], text: 'a', result: 'c' },
  { rules: ['x：, ：y, z, a:b:c'], text: 'xyza', result: 'xyzb:c' },
  { rules: ['x = y = z'], text: 'x', result: 'y = z' },
  { rules: ['A：1, A B = 2 3'], text: 'A B, A, B', result: '2 3, 1, 3' },
  { rules: ['A-B = C D E'], text: 'A B, A-B, A', result: 'C D E, A-B, A' },
  { rules: ['potter：P, $：€, [：$&'], text: 'Potter $ [', result: 'Potter € $&' },
  { rules: ['a\nb：c, d ：\n e'], text: 'a\nb d', result: 'a\nb e' },
  { rules: [undefined], text: 'a', result: 'a' },
])('$rules turn "$text" into "$result"', ({ rules, text, result }) => {
  const sets = rules.map((content) => ({ content, enabled: true }));
  // Stands first, so it would change the text before the other sets if it were applied.
  const off = { content: 'a：off, x：off, 波特：off', enabled: false };
  stubValueStore({ ao3_post_replace_rules: [off, ...sets] });
  expect(applyPostTranslationReplacements(text)).toBe(result);
});
