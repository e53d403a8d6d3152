/*
 * Reads and writes samples of the site-fix files to pin both directions. Reading tolerates
 * different line ends, unknown commands and repeats; writing brings the records into one order and
 * form. Where a command stands without a value, the tests show whether it survives the way through
 * both.
 */
import { expect, test } from 'vitest';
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
 * UNKNOWN COMMAND ends the CSS above it and is dropped with its value. The second INVERT replaces
 * the first, so ".early" is gone. "NOT  A COMMAND" has two blanks in a row, which no command may
 * have, so it is a value of IGNORE CSS URL.
 */
const dynamicThemeFixes = `
  www.site.test
/^https:.*/

CSS
.a { color: red }

.b {
  color: blue;
}
UNKNOWN COMMAND
.lost
INVERT
.early
INVERT
  .logo

  .icon
==

pattern-without-command.test
  ===
a.test
IGNORE CSS URL
NOT  A COMMAND
`;

test.each([
  { lineEnds: 'line feeds', text: dynamicThemeFixes },
  { lineEnds: 'carriage returns too', text: dynamicThemeFixes.replaceAll('\n', '\r\n') },
  { lineEnds: 'blanks behind commands', text: dynamicThemeFixes.replace(/^[A-Z]+$/gm, '$& ') },
])('reads blocks and commands, with $lineEnds', ({ text }) => {
  expect(parseDynamicThemeFixes(text)).toEqual([
    {
      url: ['www.site.test', '/^https:.*/'],
      css: '.a { color: red }\n\n.b {\n  color: blue;\n}',
      invert: ['.logo', '.icon'],
    },
    { url: ['a.test'], ignoreCSSUrl: ['NOT  A COMMAND'] },
  ]);
});

test('writes what it reads in a fixed order and form', () => {
  // The block for a.test moves up because its pattern sorts first, and INVERT goes before CSS as
  // in the vocabulary.
  const text = `a.test

IGNORE CSS URL
NOT  A COMMAND

================================

www.site.test
/^https:.*/

INVERT
.logo
.icon

CSS
.a {
    color: red;
}
.b {
    color: blue;
}
`;
  expect(formatDynamicThemeFixes(parseDynamicThemeFixes(dynamicThemeFixes))).toBe(text);
  // Written text must come out unchanged when it is read and written again.
  expect(formatDynamicThemeFixes(parseDynamicThemeFixes(text))).toBe(text);
});

test('style text without a whole rule leaves a bare command, then nothing', () => {
  // Here formatCSS finds no rule and gives an empty text, which leaves the command alone on its
  // line. Read back, the value is empty, and the command goes too.
  const bare = formatDynamicThemeFixes([{ url: ['a.test'], css: 'color: red' }]);
  expect(bare).toBe('a.test\n\nCSS\n');
  expect(formatDynamicThemeFixes(parseDynamicThemeFixes(bare))).toBe('a.test\n');
});

test('inversion fixes keep their style text but for blank lines', () => {
  // The bare NO INVERT at the end reads as an empty list, which is not written again.
  const fixes = parseInversionFixes('*\nREMOVE BG\n.a\nCSS\n/* why */\n\n\n.b { c: d }\nNO INVERT');
  expect(fixes).toEqual([
    { url: ['*'], removebg: ['.a'], css: '/* why */\n\n\n.b { c: d }', noinvert: [] },
  ]);
  expect(formatInversionFixes(fixes)).toBe('*\n\nREMOVE BG\n.a\n\nCSS\n/* why */\n.b { c: d }\n');
});

test('bare commands survive where they mean something', () => {
  const hints = 'a.test\n\nMATCH\n\nNO DARK THEME\n\nIFRAME\n';
  expect(parseDetectorHints(hints)).toEqual([
    { url: ['a.test'], match: [], noDarkTheme: true, iframe: [] },
  ]);
  expect(formatDetectorHints(parseDetectorHints(hints))).toBe(hints);

  const themes = 'a.test\n\nNO COMMON\n\nNEUTRAL BG ACTIVE\n.a\n';
  // INVERT is an ordinary list in static themes, so without a value it is read but not written,
  // unlike MATCH and IFRAME above.
  expect(parseStaticThemes(`${themes}\nINVERT`)).toEqual([
    { url: ['a.test'], noCommon: true, neutralBgActive: ['.a'], invert: [] },
  ]);
  expect(formatStaticThemes(parseStaticThemes(`${themes}\nINVERT`))).toBe(themes);
});

test('nothing reads as nothing and is written as nothing', () => {
  expect(parseDetectorHints('')).toEqual([]);
  expect(formatDetectorHints([])).toBe('');
});
