import { expect, test } from 'vitest';
import { parse, parseColorWithCache, parseToHSLWithCache } from './parse.ts';

test.each([
  ['  RED  ', [255, 0, 0, 1]],
  ['#abc', [170, 187, 204, 1]],
  ['#abcd', [170, 187, 204, 221 / 255]],
  ['#12345678', [18, 52, 86, 120 / 255]],
  ['rgb(255 128 0 / 50%)', [255, 128, 0, 0.5]],
  ['rgba(100%, 50%, 0%, 0.25)', [255, 127, 0, 0.25]],
  ['rgb(127.5, 0, 0)', [128, 0, 0, 1]],
  ['rgb(90%, 10%, 30%)', [229, 26, 77, 1]],
  ['rgb(\n  1,\n\t2,\n  3\n)', [1, 2, 3, 1]],
  ['rgb(300, -5, 0)', [255, 0, 0, 1]],
  ['hsl(210deg 100% 50%)', [0, 128, 255, 1]],
  ['hsl(0.5turn, 100%, 50%)', [0, 255, 255, 1]],
  ['hsl(50%, 100%, 50%)', [0, 255, 255, 1]],
  ['hsl(3.1416rad, 100%, 50%)', [0, 255, 255, 1]],
  ['hsl(-120, 100%, 50%)', [0, 0, 255, 1]],
  ['hsl(120, 0.5, 0.5)', [64, 191, 64, 1]],
  ['hsl(0 100% 50% / 25%)', [255, 0, 0, 0.25]],
  ['rgb(calc(200 + 55), 0, 0)', [255, 0, 0, 1]],
  ['rgb(calc(10 - 2 * 3), calc(8 / 2 / 2), 0)', [4, 2, 0, 1]],
  ['rgba(0, 0, 0, calc(0.3))', [0, 0, 0, 0.3]],
  ['hsl(0 calc(50% - 10px) 50%)', [179, 77, 77, 1]],
  ['rgba(255, 255, 255, 0.5', [255, 255, 255, 0.5]],
  ['transparent', [0, 0, 0, 0]],
  ['Highlight', [178, 215, 255, 1]],
])('reads %j', (text, [r, g, b, a]) => {
  expect(parseColorWithCache(text)).toEqual({ r, g, b, a });
});

test.each([
  '',
  '#',
  '#ggg',
  '#12345',
  'constructor',
  'currentcolor',
  'rgb(1, 2)',
  'rgb(none 0 0)',
  'rgb(var(--r), 0, 0)',
  'rgb(calc(1 + -2) 0 0)',
  'rgb(calc(1 + 2, 0, 0)',
])('knows no colour %j without a browser', (text) => {
  expect(parseColorWithCache(text)).toBeNull();
  expect(parseToHSLWithCache(text)).toBeNull();
});

test('a page cannot keep the parser busy with one colour', () => {
  expect(parse(`rgb(${'1 '.repeat(1e6)})`)).toBeNull();
  expect(parseColorWithCache(`rgb(calc(1${' '.repeat(1e6)}) 2 3)`)).toBeNull();
});
