/*
 * Feeds the parser whole files as text, built from a light and a dark entry, and checks the
 * schemes or the message it gives. Each faulty text is in order up to the fault named beside it,
 * since the parser stops at the first. Messages are compared letter by letter, line numbers
 * included.
 */
import { expect, test } from 'vitest';
import { parseColorSchemeConfig } from './color-scheme-file.ts';

const SEPARATOR = `${'='.repeat(32)}\n\n`;
/**
 * Three digits test the expansion to six, which has to keep the capitals.
 */
const light = 'LIGHT\nbackground: #FFF\ntext: #123456\n';
const dark = 'DARK\nbackground: #000000\ntext: #eee\n';

test('reads schemes with one entry and with two, and gives colours as a theme takes them', () => {
  // Ash may follow Default, since the name after Default is not compared with it. Sections may end
  // with one line break or with two.
  const text = [`Default\n\n${light}\n${dark}\n`, `Ash\n\n${dark}`, `Birch\n\n${light}\n`];
  const lightEntry = { backgroundColor: '#FFFFFF', textColor: '#123456' };
  const darkEntry = { backgroundColor: '#000000', textColor: '#eeeeee' };
  expect(parseColorSchemeConfig(text.join(SEPARATOR))).toEqual({
    result: {
      light: { Default: lightEntry, Birch: lightEntry },
      dark: { Default: darkEntry, Ash: darkEntry },
    },
    error: null,
  });
});

test.each([
  { text: '', error: 'No color scheme name was found.' },
  { text: `A\n\n${light}\n${SEPARATOR}`, error: 'No color scheme name was found.' },
  {
    text: `A\n\n${light}${SEPARATOR}A\n\n${dark}`,
    error: 'The color scheme name "A" is already defined.',
  },
  {
    text: `B\n\n${light}${SEPARATOR}A\n\n${dark}`,
    error: 'The color scheme name "A" is not in alphabetical order.',
  },
  {
    text: `A\n\n${light}`.replaceAll('\n', '\r\n'),
    error: 'The second line of the color scheme "A\r" is not empty.',
  },
  { text: 'A\n', error: 'The third line of the color scheme "A" is not defined.' },
  {
    text: 'A\n\nLight\n',
    error: 'The 3rd line of the color scheme "A" is not a valid variant.',
  },
  {
    text: `A\n\n${light}\nDark`,
    error: 'The 7th line of the color scheme "A" is not a valid variant.',
  },
  {
    text: 'A\n\nDARK\nbackground:#000',
    error: 'The 4th line of the color scheme "A" is not background-color property.',
  },
  {
    text: 'A\n\nDARK\nbackground: #000',
    error: 'The 5th line of the color scheme "A" is not defined.',
  },
  {
    text: `A\n\n${light}\n${dark.replace('text', 'color')}`,
    error: 'The 9th line of the color scheme "A" is not text-color property.',
  },
  {
    text: `A\n\n${light.replace('#FFF', '#FFF ')}`,
    error: 'The 4th line of the color scheme "A" is not a valid hex color.',
  },
  {
    text: `A\n\n${light}\n\n${SEPARATOR}`,
    error: `The color scheme "A" doesn't end with 1 new line.`,
  },
  {
    text: `A\n\n${light}\n${dark}x`,
    error: `The color scheme "A" doesn't end with 1 new line.`,
  },
  {
    text: `A\n\n${light}\n${light}`,
    error: 'The color scheme "A" has the same variant twice.',
  },
])('tells the first fault: $error', ({ text, error }) => {
  expect(parseColorSchemeConfig(text).error).toBe(error);
});

test('keeps what stands before a fault, whatever its name', () => {
  // The separator at the end opens an empty section, which is the fault. On a plain object,
  // assigning to `__proto__` would change the prototype and add no key.
  const { result } = parseColorSchemeConfig(`__proto__\n\n${dark}${SEPARATOR}`);
  expect(Object.keys(result.dark)).toEqual(['__proto__']);
});
