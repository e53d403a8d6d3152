// The data files that ship with the extension, read as the extension reads them.
import { readFileSync } from 'node:fs';
import { describe, expect, test } from 'vitest';
import { parseColorSchemeConfig } from '../color-scheme-file.ts';
import { indexURLTemplateList, isURLInIndexedList } from '../site-index.ts';
import { parseArray } from './format.ts';
import {
  getDetectorHintsFor,
  getDynamicThemeFixesFor,
  getInversionFixesFor,
  indexSitesFixesConfig,
} from './lookup.ts';
import {
  formatDetectorHints,
  formatDynamicThemeFixes,
  formatInversionFixes,
  formatStaticThemes,
  parseDetectorHints,
  parseDynamicThemeFixes,
  parseInversionFixes,
  parseStaticThemes,
} from './vocabularies.ts';

function readDataFile(name: string): string {
  return readFileSync(new URL(`../../config/${name}`, import.meta.url), 'utf8');
}

const dynamicThemeFixes = readDataFile('dynamic-theme-fixes.config');
const inversionFixes = readDataFile('inversion-fixes.config');
const staticThemes = readDataFile('static-themes.config');
const detectorHints = readDataFile('detector-hints.config');

// A misspelt command, a block out of order or broken style text would not come out again.
test.each([
  {
    name: 'dynamic theme fixes',
    text: dynamicThemeFixes,
    rewrite: (text: string) => formatDynamicThemeFixes(parseDynamicThemeFixes(text)),
  },
  {
    name: 'inversion fixes',
    text: inversionFixes,
    rewrite: (text: string) => formatInversionFixes(parseInversionFixes(text)),
  },
  {
    name: 'static themes',
    text: staticThemes,
    rewrite: (text: string) => formatStaticThemes(parseStaticThemes(text)),
  },
  {
    name: 'detector hints',
    text: detectorHints,
    rewrite: (text: string) => formatDetectorHints(parseDetectorHints(text)),
  },
])('the $name stand in the form in which they are written', ({ text, rewrite }) => {
  expect(rewrite(text)).toBe(text);
});

describe('addresses find their fixes', () => {
  test.each([
    { url: 'https://en.m.wikipedia.org/wiki/Moon', blocks: ['*', '*.wikipedia.org'] },
    { url: 'https://www.amazon.co.uk/', blocks: ['*', 'amazon.*'] },
    { url: 'https://example.com/', blocks: ['*'] },
  ])('dynamic theme: $url', ({ url, blocks }) => {
    const index = indexSitesFixesConfig(dynamicThemeFixes);
    const fixes = getDynamicThemeFixesFor(url, dynamicThemeFixes, index, false);
    expect(fixes?.map((fix) => fix.url[0])).toEqual(blocks);
  });

  test.each([
    { url: 'https://docs.google.com/document/d/1/edit', block: 'docs.google.com' },
    { url: 'https://docs.google.com/presentation/d/1', block: 'docs.google.com/presentation' },
  ])('inversion: $url', ({ url, block }) => {
    const index = indexSitesFixesConfig(inversionFixes);
    expect(getInversionFixesFor(url, inversionFixes, index).url[0]).toBe(block);
  });

  test.each([
    { url: 'https://www.google.com/maps/@1,2,3z', hint: { noDarkTheme: true } },
    { url: 'https://www.google.co.uk/maps', hint: { noDarkTheme: true } },
    { url: 'https://m.youtube.com/watch?v=1', hint: { target: 'html', match: ['[dark]'] } },
  ])('detector: $url', ({ url, hint }) => {
    const index = indexSitesFixesConfig(detectorHints);
    expect(getDetectorHintsFor(url, detectorHints, index)).toMatchObject([hint]);
  });
});

test('the dark sites are distinct and found', () => {
  const sites = parseArray(readDataFile('dark-sites.config'));
  expect(new Set(sites).size).toBe(sites.length);
  const index = indexURLTemplateList(sites);
  expect(sites.filter((site) => !isURLInIndexedList(`https://${site}/`, index))).toEqual([]);
  expect(isURLInIndexedList('https://discord.com/blog', index)).toBe(false);
});

test('the colour schemes are read without a fault, in every language', () => {
  const { result, error } = parseColorSchemeConfig(readDataFile('color-schemes.nxconf'));
  expect(error).toBeNull();
  expect(Object.values({ ...result.light, ...result.dark }).length).toBeGreaterThan(6);

  // Another collation than that of this machine may want another order.
  const names = Object.keys(result.dark).filter((name) => name !== 'Default');
  const languages = ['cs', 'da', 'en', 'es', 'et', 'ja', 'lt', 'sv', 'tr', 'zh-CN'];
  const unsorted = languages.filter(
    (language) => names.toSorted(new Intl.Collator(language).compare).join() !== names.join(),
  );
  expect(unsorted).toEqual([]);
});
