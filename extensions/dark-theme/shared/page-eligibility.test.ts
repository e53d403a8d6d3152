/*
 * Checks the decisions made from a page's address: whether it gets a theme, whether it is a PDF
 * document, whether the content script may run, and which entry the site toggle stores. The
 * theming cases change single settings or facts about the tab on top of the defaults, so each
 * shows which rule takes precedence. The toggle's entries are also passed to the matcher that
 * reads such lists.
 */
import { expect, test } from 'vitest';
import { canInjectScript, getURLHostOrProtocol, isPDF, isURLEnabled } from './page-eligibility.ts';
import { DEFAULT_SETTINGS } from './settings.ts';
import { isURLMatched } from './url-patterns.ts';

const url = 'https://site.test/page';
const listed = ['site.test'];

// The user's `enabledFor` is asked before the dark-site list, detection and `disabledFor`, so a
// site in both lists is themed. With `enabledByDefault` off, that list alone decides. Protection
// comes before all of these.
test.each([
  { state: 'nothing special', settings: {}, expected: true },
  { state: 'disabled', settings: { disabledFor: listed }, expected: false },
  {
    state: 'in both lists',
    settings: { disabledFor: listed, enabledFor: listed },
    expected: true,
  },
  { state: 'off by default', settings: { enabledByDefault: false }, expected: false },
  {
    state: 'off by default, listed, dark of its own',
    settings: { enabledByDefault: false, enabledFor: listed },
    tab: { isInDarkList: true },
    expected: true,
  },
  { state: 'in the dark-site list', settings: {}, tab: { isInDarkList: true }, expected: false },
  {
    state: 'detected as dark',
    settings: {},
    tab: { isDarkThemeDetected: true as const },
    expected: false,
  },
  {
    state: 'detected as dark, detection off',
    settings: { detectDarkTheme: false },
    tab: { isDarkThemeDetected: true as const },
    expected: true,
  },
  { state: 'protected', settings: {}, tab: { isProtected: true }, expected: false },
  {
    state: 'protected, allowed',
    settings: { enableForProtectedPages: true },
    tab: { isProtected: true },
    expected: true,
  },
])('a page in this state is themed or not: $state', ({ settings, tab = {}, expected }) => {
  expect(isURLEnabled(url, { ...DEFAULT_SETTINGS, ...settings }, tab)).toBe(expected);
});

test('a local file needs file access, a PDF document its own setting', () => {
  // `*` puts every page on the user's list, yet file access and the PDF setting are asked earlier
  // and can still refuse.
  const settings = { ...DEFAULT_SETTINGS, enabledFor: ['*'] };
  expect(isURLEnabled('file:///a.html', settings, {}, false)).toBe(false);
  expect(isURLEnabled('file:///a.html', settings, {}, true)).toBe(true);
  const pdf = 'https://site.test/a.pdf';
  expect(isURLEnabled(pdf, { ...settings, enableForPDF: false }, {})).toBe(false);
});

// Only the path counts, and its ending is case-sensitive: `?x=1` does no harm, while `?a.pdf`
// leaves the path `/`. An equals sign matters in the last segment only. On the wiki the `File:`
// name marks a page about the document, whereas the upload host serves the document itself. A text
// that is no full address is never a PDF.
test.each([
  { address: 'https://site.test/a.pdf?x=1', expected: true },
  { address: 'https://site.test/a=b/c.pdf', expected: true },
  { address: 'https://site.test/file=c.pdf', expected: false },
  { address: 'https://site.test/a.pdf/page', expected: false },
  { address: 'https://site.test/a.PDF', expected: false },
  { address: 'https://site.test/?a.pdf', expected: false },
  { address: 'https://en.wikipedia.org/wiki/File:Map.pdf', expected: false },
  { address: 'https://upload.wikimedia.org/a/Map.pdf', expected: true },
  { address: 'https://www.dropbox.com/s/abc/a.pdf', expected: false },
  { address: 'a.pdf', expected: false },
])('$address is a PDF document: $expected', ({ address, expected }) => {
  expect(isPDF(address)).toBe(expected);
});

// The PDF is refused by the ending of its path, the empty address by a check of its own, and the
// other refused ones by how they start.
test.each([
  { address: 'https://site.test/', expected: true },
  { address: 'about:blank', expected: false },
  { address: 'moz-extension://id/page.html', expected: false },
  { address: 'https://addons.mozilla.org/en-US/firefox/', expected: false },
  { address: 'https://site.test/a.pdf', expected: false },
  { address: '', expected: false },
])('the content script may run on "$address": $expected', ({ address, expected }) => {
  expect(canInjectScript(address)).toBe(expected);
});

// The port is part of the entry. A folder loses its last slash, but the root would then be empty,
// so it keeps one.
test.each([
  { address: 'https://site.test:8080/a', entry: 'site.test:8080' },
  { address: 'file:///home/docs/', entry: '/home/docs' },
  { address: 'file:///home/docs/a.html', entry: '/home/docs/a.html' },
  { address: 'file:///', entry: '/' },
])('the toggle of $address stores an entry that matches it', ({ address, entry }) => {
  expect(getURLHostOrProtocol(address)).toBe(entry);
  // An entry that didn't match its own address would leave the toggle without effect on the page.
  expect(isURLMatched(address, entry)).toBe(true);
});

test('a text that is no address has no entry', () => {
  // The error comes from the `URL` constructor; the arrow function lets `expect` catch it.
  expect(() => getURLHostOrProtocol('site')).toThrow(TypeError);
});
