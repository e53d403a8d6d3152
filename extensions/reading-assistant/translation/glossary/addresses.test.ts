/*
 * Checks how a glossary's address is taken apart and rebuilt, both for the pages shown to readers
 * and for the second host that serves the same file. The addresses are only parsed, so no request
 * is made.
 */
import { expect, test } from 'vitest';
import { getFallbackUrl, parseGlossaryUrl } from './addresses.ts';

const rawFile = 'https://raw.githubusercontent.com/owner/repo';
const mirror = 'https://cdn.jsdelivr.net/gh/owner/repo@main';

test('describes where a glossary lies', () => {
  const title = encodeURIComponent('[术语表反馈] My v1.2 Terms');
  // `refs/heads/` is left out of the page address, and the query is cut off before the extension,
  // so the dot in `1.5` does no harm.
  expect(parseGlossaryUrl(`${rawFile}/refs/heads/main/a/My%20v1.2%20Terms.txt?t=1.5`)).toEqual({
    owner: 'owner',
    repo: 'repo',
    glossaryName: 'My v1.2 Terms',
    visitUrl: 'https://github.com/owner/repo/blob/main/a/My%20v1.2%20Terms.txt',
    feedbackUrl: `https://github.com/owner/repo/issues/new?title=${title}`,
  });
  // `100%` cannot be decoded, so the name is kept as written.
  expect(parseGlossaryUrl(`${mirror}/100%.txt`)?.glossaryName).toBe('100%');
});

// The query moves along to the other host. No counterpart exists for a folder, plain http, a host
// that merely begins alike, a mirror path outside `/gh/`, or a relative address.
test.each([
  { address: `${rawFile}/refs/heads/main/a/b.txt?t=1`, other: `${mirror}/a/b.txt?t=1` },
  { address: `${rawFile}/main/b%20c.txt`, other: `${mirror}/b%20c.txt` },
  { address: `${mirror}/a/b.txt?t=1`, other: `${rawFile}/main/a/b.txt?t=1` },
  { address: `${rawFile}/main/`, other: null },
  { address: `${rawFile.replace('https', 'http')}/main/b.txt`, other: null },
  { address: 'https://raw.githubusercontent.com.example/owner/repo/main/b.txt', other: null },
  { address: 'https://cdn.jsdelivr.net/npm/repo@main/b.txt', other: null },
  { address: 'b.txt', other: null },
])('$address also lies at $other', ({ address, other }) => {
  expect(getFallbackUrl(address)).toBe(other);
});
