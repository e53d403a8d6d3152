/*
 * Runs splitAtImports on short style sheets and compares the list it returns, import statements as
 * objects and other text as strings. The later tests feed it long unclosed input, where a pattern
 * that backtracks would take far too long.
 */
import { expect, test } from 'vitest';
import { splitAtImports } from './import-statements.ts';

const unconditional = { layerName: null, supportsText: null, mediaText: '' };

test.each([
  { statement: `@import "a.css";`, expected: { address: 'a.css' } },
  { statement: `@IMPORT url( 'a b.css' ) ;`, expected: { address: 'a b.css' } },
  { statement: `@import url(a.css?b;c);`, expected: { address: 'a.css?b;c' } },
  { statement: String.raw`@import "a\"b;.css";`, expected: { address: 'a"b;.css' } },
  { statement: `@import "a.css" print, (color);`, expected: { mediaText: 'print, (color)' } },
  { statement: `@import "a.css" /* ; */ layer;`, expected: { layerName: '' } },
  {
    statement: `@import "a.css" layer(base) supports((gap: 1px) or (top: 1px)) screen;`,
    expected: {
      layerName: 'base',
      supportsText: '(gap: 1px) or (top: 1px)',
      mediaText: 'screen',
    },
  },
])('reads $statement', ({ statement, expected }) => {
  // Each case names only what differs from a plain import of a.css. The blank before the rule is
  // skipped, so the rest is exactly "a {}".
  const parts = splitAtImports(`${statement} a {}`);
  expect(parts).toEqual([{ address: 'a.css', ...unconditional, ...expected }, 'a {}']);
});

test('keeps the order of layers and takes no import behind a rule', () => {
  // The charset and the comment leave no part. The second layer has a block, which ends the
  // search, so the late import stays plain text.
  const text = `@charset "utf-8"; /* @import "x"; */ @layer a, b; @import "a.css";
    @layer a { b {} } @import "late.css";`;
  expect(splitAtImports(text)).toEqual([
    '@layer a, b;',
    { address: 'a.css', ...unconditional },
    '@layer a { b {} } @import "late.css";',
  ]);
});

test('reads a text that never ends a statement in one go', () => {
  expect(splitAtImports(`@import "a.css`.repeat(50_000)).length).toBeLessThan(3);
});

test.each(['/*', 'url('])('a statement of nothing but %s is read at once', (part) => {
  const start = performance.now();
  // The unclosed part runs to the end of the text, which leaves the import and an empty rest.
  expect(splitAtImports(`@import 'a' ${part.repeat(100_000)}`)).toHaveLength(2);
  expect(performance.now() - start).toBeLessThan(1000);
});
