/*
 * Compares both ways to a digest with Node's own. Texts of 55 and 56 bytes lie on either side of
 * the length at which the padding needs a second block.
 */
import { createHash } from 'node:crypto';
import { expect, test } from 'vitest';
import { pureSHA256, sha256 } from './sha256.ts';

test.each(['', 'abc', '译文 🎉', 'x'.repeat(55), 'x'.repeat(56), 'x'.repeat(1000)])(
  'digests %j with and without the platform',
  async (text) => {
    const digest = createHash('sha256').update(text).digest('hex');
    expect(pureSHA256(text)).toBe(digest);
    expect(await sha256(text)).toBe(digest);
  },
);
