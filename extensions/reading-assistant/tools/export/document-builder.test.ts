/*
 * Checks that fixXHTML mends lone tags and bare ampersands, leaves tags with attributes as the
 * cases show, and changes nothing on a second pass.
 */
import { expect, test } from 'vitest';
import { DocumentBuilder } from './document-builder.ts';

test.each([
  ['a<br>b<BR />c<hr>', 'a<br/>b<br/>c<hr/>'],
  ['<img src="a"><img src="b" />', '<img src="a" /><img src="b" />'],
  ['a & b &nbsp;&#39;&#x27; &c', 'a &amp; b &nbsp;&#39;&#x27; &amp;c'],
  ['<br class="a"><hr width="1">', '<br class="a"><hr width="1">'],
])('%s is mended once', (markup, mended) => {
  expect(DocumentBuilder.fixXHTML(markup)).toBe(mended);
  expect(DocumentBuilder.fixXHTML(mended)).toBe(mended);
});
