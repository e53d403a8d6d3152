/*
 * Checks how one fix is put together for an address: the common block, which stands first with the
 * pattern `*`, is joined with the single best of the other matching blocks.
 */
import { expect, test } from 'vitest';
import { selectRelevantFix } from './site-fix-selection.ts';

const common = { url: ['*'], css: 'common', invert: ['.common'] };
const address = 'https://site.example/forum/topic';

// In the last case both blocks match, the second by `site.example`. Its first pattern has 25
// characters against the 18 of `site.example/forum`, so it wins although the pattern that matches
// has only 12.
test.each([
  { why: 'no block matches', blocks: [{ url: ['other.example'], css: 'other' }], css: 'common' },
  {
    why: 'the longer first pattern wins',
    blocks: [
      { url: ['site.example'], css: 'host' },
      { url: ['site.example/forum'], css: 'forum' },
    ],
    css: 'common\nforum',
  },
  {
    why: 'of equally long patterns the earlier wins',
    blocks: [
      { url: ['site.example'], css: 'first' },
      { url: ['site.example'], css: 'second' },
    ],
    css: 'common\nfirst',
  },
  {
    why: 'the first pattern counts, not the one that matches',
    blocks: [
      { url: ['site.example/forum'], css: 'forum' },
      { url: ['another.example/long/path', 'site.example'], css: 'second pattern' },
    ],
    css: 'common\nsecond pattern',
  },
])('$why', ({ blocks, css }) => {
  expect(selectRelevantFix(address, [common, ...blocks])?.css).toBe(css);
});

test('lists of both blocks hold', () => {
  // The site's block has no `css`, so the common text stays without an added line break, and a
  // list that neither block has comes out empty.
  const fix = selectRelevantFix(address, [common, { url: ['site.example'], invert: ['.site'] }]);
  expect(fix).toMatchObject({ invert: ['.common', '.site'], css: 'common', ignoreCSSUrl: [] });
});

test.each([[null], [[]], [[{ url: ['site.example'], css: 'site' }]]])(
  'without a common block there is no fix: %j',
  (fixes) => expect(selectRelevantFix(address, fixes)).toBeNull(),
);
