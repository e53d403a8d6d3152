/*
 * Runs the lookups on small texts, from the index of their blocks to the records for an address.
 * Covered are the order of the results, the common block that dynamic theme fixes require, the
 * joining of inversion fixes, and the records remembered per block. A text and the index made from
 * it go into a lookup together, since the index holds places in that text.
 */
import { expect, test } from 'vitest';
import {
  getDetectorHintsFor,
  getDynamicThemeFixesFor,
  getInversionFixesFor,
  getSitesFixesFor,
  indexSitesFixesConfig,
} from './lookup.ts';
import { parseDynamicThemeFixes } from './vocabularies.ts';

const SEPARATOR = '\n==\n';

/**
 * All three patterns of the first block match the test address, the second block has no command,
 * and the common block stands last to show that it is moved to the front.
 */
const dynamicThemeFixes = [
  '/site/\nsite.test\n*.test\n\nINVERT\n.site',
  'site.test/unfinished',
  '*\n\nINVERT\n.common\n\nCSS\n.common {}',
].join(SEPARATOR);

function findDynamicThemeFixes(url: string, text: string, enabledForPDF = false) {
  return getDynamicThemeFixesFor(url, text, indexSitesFixesConfig(text), enabledForPDF);
}

test('finds each block once, the common one first', () => {
  expect(findDynamicThemeFixes('https://site.test/unfinished', dynamicThemeFixes)).toEqual([
    { url: ['*'], invert: ['.common'], css: '.common {}' },
    { url: ['/site/', 'site.test', '*.test'], invert: ['.site'] },
  ]);
});

test('there are no dynamic theme fixes without the common block', () => {
  // The line feeds on both sides keep "*.test" in the first block untouched. That block still
  // matches, yet the result is null.
  const text = dynamicThemeFixes.replace('\n*\n', '\nother.test\n');
  expect(findDynamicThemeFixes('https://site.test/', text)).toBeNull();
  expect(findDynamicThemeFixes('https://site.test/', '')).toBeNull();
});

test('the rule for PDF documents never gets into the remembered block', () => {
  // The calls below share one index, and so one remembered common record. Had a call with PDF
  // support changed it, the last call, without that support, would show the rule or the extra
  // selector.
  const index = indexSitesFixesConfig(dynamicThemeFixes);
  const find = (url: string, enabledForPDF: boolean) =>
    getDynamicThemeFixesFor(url, dynamicThemeFixes, index, enabledForPDF)?.[0];
  const css = '.common {}\nembed[type="application/pdf"] { filter: invert(100%) contrast(90%); }';

  expect(find('https://any.test/', true)).toMatchObject({ css, invert: ['.common'] });
  expect(find('https://any.test/', true)).toMatchObject({ css });
  expect(find('https://mail.google.com/mail/', true)).toMatchObject({
    css,
    invert: ['.common', 'div[role="dialog"] div[role="document"]'],
  });
  expect(find('https://any.test/', false)).toMatchObject({
    css: '.common {}',
    invert: ['.common'],
  });
});

test('a block is read once for as long as its index is in use', () => {
  const index = indexSitesFixesConfig(dynamicThemeFixes);
  const find = () =>
    getSitesFixesFor('https://site.test/', dynamicThemeFixes, index, parseDynamicThemeFixes);
  // `toBe` compares identity. Parsing makes new objects, so the same object twice means that the
  // second call did not parse the block again.
  expect(find()[1]).toBe(find()[1]);
});

/**
 * Both site blocks match "site.test/page/1". The pattern "site.test/page" has 14 characters
 * against 9 for "site.test", so ".page" is joined to the common fix and ".host" is left out.
 */
const inversionFixes = [
  '*\nINVERT\nimg\nCSS\n.common {}',
  'site.test\nINVERT\n.host',
  'site.test/page\nINVERT\n.page\nREMOVE BG\n.bg\nCSS\n.page {}',
].join(SEPARATOR);

test.each([
  {
    url: 'https://site.test/page/1',
    expected: {
      url: ['site.test/page'],
      invert: ['img', '.page'],
      noinvert: [],
      removebg: ['.bg'],
      css: '.common {}\n.page {}',
    },
  },
  {
    url: 'https://other.test/',
    expected: { url: ['*'], invert: ['img'], noinvert: [], removebg: [], css: '.common {}' },
  },
])('joins the common inversion fix with the most exact one at $url', ({ url, expected }) => {
  const index = indexSitesFixesConfig(inversionFixes);
  expect(getInversionFixesFor(url, inversionFixes, index)).toEqual(expected);
  // An empty text has no blocks, so what comes back is the empty defaults and not null.
  expect(getInversionFixesFor(url, '', indexSitesFixesConfig(''))).toEqual({
    url: [],
    invert: [],
    noinvert: [],
    removebg: [],
    css: '',
  });
});

test('detector hints need no common block', () => {
  const text = 'site.test\nIFRAME';
  const index = indexSitesFixesConfig(text);
  // IFRAME without a value reads as an empty list, which differs from an absent field.
  expect(getDetectorHintsFor('https://site.test/', text, index)).toEqual([
    { url: ['site.test'], iframe: [] },
  ]);
  expect(getDetectorHintsFor('https://other.test/', text, index)).toBeNull();
});
