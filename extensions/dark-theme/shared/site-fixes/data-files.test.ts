// The data files that ship with the extension, read as the extension reads them.
import { readFileSync } from 'node:fs';
import { describe, expect, test } from 'vitest';
import { parseColorSchemeConfig } from '../color-scheme-file.ts';
import { parse } from '../colors/parse.ts';
import { indexURLTemplateList, isURLInIndexedList } from '../site-index.ts';
import { findFixFault } from './fix-check.ts';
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

/**
 * The path is resolved from this module, so the tests find the files whatever directory they are
 * started in.
 */
function readDataFile(name: string): string {
  return readFileSync(new URL(`../../config/${name}`, import.meta.url), 'utf8');
}

/**
 * Read while the module loads, because the table below needs the texts before any test runs.
 */
const dynamicThemeFixes = readDataFile('dynamic-theme-fixes.config');
const inversionFixes = readDataFile('inversion-fixes.config');
const staticThemes = readDataFile('static-themes.config');
const detectorHints = readDataFile('detector-hints.config');

// A misspelt command, a block out of order or broken style text would not come out again.
test.each([
  {
    name: 'dynamic theme fixes',
    type: 'dynamic' as const,
    text: dynamicThemeFixes,
    // Each row joins a parser to its own formatter, so the test handles text alone and needs no
    // type common to the four kinds of fixes.
    rewrite: (text: string) => formatDynamicThemeFixes(parseDynamicThemeFixes(text)),
  },
  {
    name: 'inversion fixes',
    type: 'filter' as const,
    text: inversionFixes,
    rewrite: (text: string) => formatInversionFixes(parseInversionFixes(text)),
  },
  {
    name: 'static themes',
    type: 'static' as const,
    text: staticThemes,
    rewrite: (text: string) => formatStaticThemes(parseStaticThemes(text)),
  },
  {
    name: 'detector hints',
    type: 'detector' as const,
    text: detectorHints,
    rewrite: (text: string) => formatDetectorHints(parseDetectorHints(text)),
  },
])('the $name stand in the form in which they are written', ({ type, text, rewrite }) => {
  // The strings have to be equal to the last blank and line break, not just in meaning.
  expect(rewrite(text)).toBe(text);
  expect(findFixFault(type, text)).toBeNull();
});

describe('addresses find their fixes', () => {
  // A block is known by the first address in its list. The second row needs "amazon.*" to cover an
  // ending of two parts, "co.uk", and the third shows that a site without a block of its own gets
  // the general one alone.
  test.each([
    { url: 'https://en.m.wikipedia.org/wiki/Moon', blocks: ['*', '*.wikipedia.org'] },
    { url: 'https://www.amazon.co.uk/', blocks: ['*', 'amazon.*'] },
    { url: 'https://example.com/', blocks: ['*'] },
  ])('dynamic theme: $url', ({ url, blocks }) => {
    const index = indexSitesFixesConfig(dynamicThemeFixes);
    const fixes = getDynamicThemeFixesFor(url, dynamicThemeFixes, index, false);
    // The order counts too: the general block has to come before the one of the site.
    expect(fixes?.map((fix) => fix.url[0])).toEqual(blocks);
  });

  // The first two rows differ just in their path, and the presentation has to get the block that
  // names its path, not the one for the whole host.
  test.each([
    { url: 'https://docs.google.com/document/d/1/edit', block: 'docs.google.com' },
    { url: 'https://docs.google.com/presentation/d/1', block: 'docs.google.com/presentation' },
    { url: 'https://m.youtube.com/watch?v=1', block: 'youtube.com' },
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
    // A hint may have more fields than those given here, but there has to be exactly one.
    expect(getDetectorHintsFor(url, detectorHints, index)).toMatchObject([hint]);
  });
});

test('the dark sites are distinct and found', () => {
  const sites = parseArray(readDataFile('dark-sites.config'));
  // The set drops repeated sites, so the sizes differ as soon as one is listed twice.
  expect(new Set(sites).size).toBe(sites.length);
  const index = indexURLTemplateList(sites);
  // Looks up the root address of each entry. Filtering, instead of one check per site, makes a
  // failure show all the sites that were not found.
  expect(sites.filter((site) => !isURLInIndexedList(`https://${site}/`, index))).toEqual([]);
  // The counterpart to the line above, which an index that finds every address would pass too.
  expect(isURLInIndexedList('https://discord.com/blog', index)).toBe(false);
});

const colorSchemes = parseColorSchemeConfig(readDataFile('color-schemes.nxconf'));

test('the colour schemes are read without a fault, in every language', () => {
  const { result, error } = colorSchemes;
  expect(error).toBeNull();
  // A name that is in both groups counts once here. The minimum keeps a nearly empty result from
  // passing as a success.
  expect(Object.values({ ...result.light, ...result.dark }).length).toBeGreaterThan(6);

  // Another collation than that of this machine may want another order.
  const names = Object.keys(result.dark).filter((name) => name !== 'Default');
  // Sorting rules differ by language: Czech, for example, puts "ch" after "h". The names have to
  // be in order under all of these.
  const languages = ['cs', 'da', 'en', 'es', 'et', 'ja', 'lt', 'sv', 'tr', 'zh-CN'];
  // `toSorted` leaves the names as they are, so each language is compared with the order in the
  // file.
  const unsorted = languages.filter(
    (language) => names.toSorted(new Intl.Collator(language).compare).join() !== names.join(),
  );
  expect(unsorted).toEqual([]);
});

/** Schemes that people choose for their low contrast. */
const softSchemes = ['Everforest', 'Solarized'];

test('the text of every colour scheme is easy to read', () => {
  const { light, dark } = colorSchemes.result;
  // The entries are joined as lists, not merged into one object, so a name with both a light and a
  // dark scheme has both of its colour pairs checked.
  const tooFaint = [...Object.entries(light), ...Object.entries(dark)].filter(
    ([name, { backgroundColor, textColor }]) =>
      getContrast(backgroundColor, textColor) < (softSchemes.includes(name) ? 4.5 : 7),
  );
  expect(tooFaint).toEqual([]);
});

/** As the Web Content Accessibility Guidelines reckon it, from 1 to 21. */
function getContrast(color1: string, color2: string): number {
  // Sorting makes the result independent of which colour is the text. The zeros are not used, as
  // there are two numbers.
  const [darker = 0, lighter = 0] = [getLuminance(color1), getLuminance(color2)].toSorted(
    (a, b) => a - b,
  );
  // White on black gives (1 + 0.05) / (0 + 0.05) = 21, and two equal colours give 1.
  return (lighter + 0.05) / (darker + 0.05);
}

function getLuminance(color: string): number {
  const { r, g, b } = parse(color)!;
  const [red = 0, green = 0, blue = 0] = [r, g, b].map((channel) => {
    const value = channel / 255;
    // Turns the stored sRGB value into linear light. A channel of 10 gives 0.0392, which is on the
    // straight part and becomes about 0.003; from 11 upwards the curve applies, and 255 gives 1.
    return value <= 0.04045 ? value / 12.92 : ((value + 0.055) / 1.055) ** 2.4;
  });
  // The weights add up to 1, so white has luminance 1. Green counts most, as the eye is most
  // sensitive to it.
  return 0.2126 * red + 0.7152 * green + 0.0722 * blue;
}
