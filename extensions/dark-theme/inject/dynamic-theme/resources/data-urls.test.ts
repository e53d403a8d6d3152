/*
 * Checks which type and bytes are read from a data URL, and that SVG text written as one reads
 * back the same.
 */
import { expect, test } from 'vitest';
import { readDataURL, writeSVGDataURL } from './data-urls.ts';

// In 100% the sign begins no code and so stays, while #icon is cut off as a fragment.
test.each([
  ['data:text/plain;base64,aGk=', 'text/plain', 'hi'],
  ['data:text/plain;base64,aGk%3D', 'text/plain', 'hi'],
  ['data:image/svg+xml;charset=utf-8,%3Csvg%3E…%c3%A9', 'image/svg+xml', '<svg>…é'],
  ['data:image/SVG+xml,<svg width="100%">#icon', 'image/svg+xml', '<svg width="100%">'],
  ['data:,a,b', '', 'a,b'],
])('reads %s', (url, mimeType, text) => {
  const content = readDataURL(url);
  expect(content.mimeType).toBe(mimeType);
  expect(new TextDecoder().decode(content.bytes)).toBe(text);
});

test('SVG text keeps its letters', () => {
  const svg = `<svg>${'é漢😀'.repeat(10_000)}</svg>`;
  expect(new TextDecoder().decode(readDataURL(writeSVGDataURL(svg)).bytes)).toBe(svg);
});
