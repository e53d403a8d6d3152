/*
 * Checks that addresses are read out of url() tokens, come back unchanged after being written and
 * found again, and are not taken from strings. The last cases guard the token pattern against
 * searches that grow much faster than the text.
 */
import { expect, test } from 'vitest';
import { findURLTokens, readURL, writeURL } from './css-urls.ts';

test.each([
  ['url(a.png)', 'a.png'],
  ['URL( "a b.png" )', 'a b.png'],
  ["url('it\\'s.png')", "it's.png"],
  ['url("data:image/svg+xml,<svg a=\\"b\\">")', 'data:image/svg+xml,<svg a="b">'],
  ['url(a\\)b.png)', 'a)b.png'],
  ['url("\\26 x\\000041\\\n.png")', '&xA.png'],
  ['url()', ''],
  ['none', null],
])('reads %s', (token, address) => expect(readURL(token)).toBe(address));

test.each(['a"b', "a'b", 'a\\b', 'a\nb', 'a)b', ''])(
  'an address survives writing: %j',
  (address) => {
    // The second token shows that no character of the address ended the first one early or
    // swallowed what follows.
    const text = `${writeURL(address)}, url(b)`;
    expect(findURLTokens(text).map((token) => token.address)).toEqual([address, 'b']);
  },
);

test('finds addresses in a style sheet, but not in its strings', () => {
  const css = String.raw`@import url(a.css);p::after{content:"url(no.png)"}p{background:url( "b.png" )}`;
  const found = findURLTokens(css).map(({ start, end }) => css.slice(start, end));
  expect(found).toEqual(['url(a.css)', 'url( "b.png" )']);
});

test.each([
  ['open strings', 'url("a '],
  ['escaped quotes', String.raw`url("\"`],
  ['spaces', 'url(  '],
])('a long text of %s takes no time', (_name, part) => {
  // With 100,000 repeats, a pattern that scanned the rest of the text again from each opening
  // would far exceed the second.
  const start = performance.now();
  findURLTokens(part.repeat(100_000));
  findURLTokens(`url(${' '.repeat(300_000)}`);
  expect(performance.now() - start).toBeLessThan(1000);
});
