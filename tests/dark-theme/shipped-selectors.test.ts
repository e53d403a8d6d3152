/*
 * Reads the shipped fix files, collects the selectors from their parsed records and asks the
 * browser itself about them. Text that the browser cannot parse is gathered in a list, so a
 * failure shows the faulty selectors at once.
 */
import { readFile } from 'node:fs/promises';
import { expect, test } from 'vitest';
import { isParsedStyleRule, parseCSS } from '../../extensions/dark-theme/shared/css-text.ts';
import type { SiteFixRecord } from '../../extensions/dark-theme/shared/site-fixes/records.ts';
import {
  parseDetectorHints,
  parseDynamicThemeFixes,
  parseInversionFixes,
  parseStaticThemes,
} from '../../extensions/dark-theme/shared/site-fixes/vocabularies.ts';
import { openPage } from '../harness/index.ts';

const dataFiles: { name: string; parse: (text: string) => SiteFixRecord[] }[] = [
  { name: 'dynamic-theme-fixes', parse: parseDynamicThemeFixes },
  { name: 'inversion-fixes', parse: parseInversionFixes },
  { name: 'static-themes', parse: parseStaticThemes },
  { name: 'detector-hints', parse: parseDetectorHints },
];

// The engines join selectors into one rule, and the browser drops a rule for one bad selector.
test.each(dataFiles)('the browser knows every selector of $name', async ({ name, parse }) => {
  const text = await readFile(`extensions/dark-theme/config/${name}.config`, 'utf8');
  const selectors = parse(text).flatMap(getSelectors);
  const page = await openPage('about:blank');
  const unknown = await page.evaluate(
    (texts) => texts.filter((selector) => !CSS.supports(`selector(${selector})`)),
    selectors,
  );
  // Without this, a parser that returned nothing would let the test pass.
  expect(selectors).not.toEqual([]);
  expect(unknown).toEqual([]);
});

/**
 * Takes the strings in a record for selectors, apart from two kinds: `css` is replaced by the
 * selectors of its parsed rules, and the address lists are emptied. What is not a string, such as
 * a number or a flag, is filtered out at the end.
 */
function getSelectors(fix: SiteFixRecord & { css?: string }): string[] {
  const rules = parseCSS(fix.css ?? '').filter(isParsedStyleRule);
  const css = rules.flatMap((rule) => rule.selectors);
  const values = Object.values({ ...fix, css, url: [], ignoreCSSUrl: [] }).flat();
  return values.filter((value) => typeof value === 'string');
}
