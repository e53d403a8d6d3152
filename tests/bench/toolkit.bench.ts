/*
 * Times colour parsing, the reading and laying out of style sheets, and the lookup of a site's
 * fixes. The colours are parsed in a browser page, the rest runs in Node. The colour parsers are
 * compared with one another, while the other tests compare a small input with a larger one to show
 * how the time grows.
 */
import { readFile } from 'node:fs/promises';
import { createRequire } from 'node:module';
import { test } from 'vitest';
import { formatCSS, parseCSS } from '../../extensions/dark-theme/shared/css-text.ts';
import {
  getInversionFixesFor,
  indexSitesFixesConfig,
} from '../../extensions/dark-theme/shared/site-fixes/lookup.ts';
import { loadModule, openPage } from '../harness/index.ts';
import { measure, printRatio } from './measure.ts';

declare const module: typeof import('./color-parsers.ts');

const { resolve } = createRequire(import.meta.url);
const bootstrap = await readFile(resolve('bootstrap/dist/css/bootstrap.css'), 'utf8');
const bulma = await readFile(resolve('bulma/css/bulma.css'), 'utf8');

test('reading the colours of large style sheets', async () => {
  // Repeated colours stay in the list as often as the sheets use them.
  const colors = `${bootstrap}${bulma}`.match(/#[\da-f]{3,8}\b|\b(?:rgb|hsl)a?\([\d.,%\s]+\)/gi);
  const page = await openPage('about:blank');
  await loadModule(page, 'tests/bench/color-parsers.ts');
  const time = (parser: 'parseByColorBits' | 'parse' | 'parseColorWithCache') =>
    measure(() =>
      page.evaluate(
        (texts, name) => {
          // No sample starts with colours that an earlier one has cached.
          module.clearColorCache();
          const start = performance.now();
          for (let i = 0; i < 100; i++) texts.forEach((text) => module[name](text));
          return performance.now() - start;
        },
        colors ?? [],
        parser,
      ),
    );
  const baseline = await time('parseByColorBits');
  printRatio('color-bits, colours without a cache', await time('parse'), baseline);
  printRatio('color-bits, colours with the cache', await time('parseColorWithCache'), baseline);
});

test.each([
  { what: 'reading a style sheet', action: parseCSS, text: bulma },
  { what: 'laying out a style sheet', action: formatCSS, text: bulma },
  { what: 'reading blocks that never end', action: parseCSS, text: '@a{('.repeat(100_000) },
  { what: 'reading quotes that never end', action: parseCSS, text: `"'\\`.repeat(100_000) },
])('$what twice as long', async ({ what, action, text }) => {
  // `void` keeps the parsed result from being returned as if it were a time.
  const time = (input: string) => measure(async () => void action(input));
  const baseline = await time(text);
  printRatio(`the time of half as much, ${what}`, await time(text + text), baseline);
});

test('finding the fix of a site among many', async () => {
  const time = (count: number) => {
    const blocks = Array.from({ length: count }, (_, i) => `site-${i}.example\n\nINVERT\n.a\n`);
    const text = ['*\n\nINVERT\n.b\n', ...blocks].join(`\n${'='.repeat(32)}\n\n`);
    const index = indexSitesFixesConfig(text);
    return measure(async () => {
      // Both sizes get 10,000 lookups, with the index built beforehand: 100 patterns are asked for
      // 100 times each, 10,000 patterns once each.
      for (let i = 0; i < 10_000; i++) {
        getInversionFixesFor(`https://www.site-${i % count}.example/path`, text, index);
      }
    });
  };
  const baseline = await time(100);
  printRatio('a lookup among 100 patterns, among 10,000', await time(10_000), baseline);
});
