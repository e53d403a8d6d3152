/*
 * Checks the theming of values built on custom properties against a writer whose output shows
 * which path each part took. Most cases pass a value to themeVarValue or themeChannelList and
 * compare the whole text, so what must stay untouched is tested too. The visiting test covers the
 * other half: iterateColorVariables has to name the variables whose companions the themed text
 * refers to.
 */
import { expect, test } from 'vitest';
import { iterateColorVariables, themeChannelList, themeVarValue } from './var-dependent-values.ts';
import type { ColorWriter } from './var-dependent-values.ts';

/**
 * Has none of the optional members, so the defaults are tested: a reference without a fallback
 * gets the page's own value, and alpha goes through "rgb(from …)".
 */
const writer: ColorWriter = {
  writeColor: ({ r, g, b, a }) => `<${[r, g, b, a].join(' ')}>`,
  writeLiveColor: (color) => `live(${color})`,
  getCompanion: (name) => `--themed${name}`,
};

// The empty fallback of "var(--inset,)" has to stay empty: were it taken for a missing one, the
// page's own value would slip in.
test.each([
  ['var(--a)', 'var(--themed--a, var(--a))'],
  ['var(--a,red)', 'var(--themed--a, <255 0 0 1>)'],
  ['var(--a, var(--b, #fff))', 'var(--themed--a, var(--themed--b, <255 255 255 1>))'],
  ['var(--a)var(--b)', 'var(--themed--a, var(--a))var(--themed--b, var(--b))'],
  ['var(--inset,) 0 0 2px', 'var(--themed--inset, ) 0 0 2px'],
  ['var(--width) solid #ff0000', 'var(--themed--width, var(--width)) solid <255 0 0 1>'],
  ['var(--a) currentColor transparent', 'var(--themed--a, var(--a)) currentColor transparent'],
  ['url("red.png") var(--a)', 'url("red.png") var(--themed--a, var(--a))'],
  [
    'linear-gradient(to right, var(--a) 10%, white)',
    'linear-gradient(to right, var(--themed--a, var(--a)) 10%, <255 255 255 1>)',
  ],
])('themes the references and colours of %s', (value, themed) => {
  expect(themeVarValue(value, writer)).toBe(themed);
});

// Alpha is split off first: "var(--a), 0.5" has two tokens, the last after a comma, so 0.5 wraps
// the themed colour.
test.each([
  ['rgb(var(--a))', 'var(--themed--a, rgb(var(--a)))'],
  ['rgba(var(--a), 0.5)', 'rgb(from var(--themed--a, rgba(var(--a))) r g b / 0.5)'],
  ['hsl(var(--a)/var(--o, 1))', 'rgb(from var(--themed--a, hsl(var(--a))) r g b / var(--o, 1))'],
  ['rgb(var(--a, 0 0 255))', 'var(--themed--a, <0 0 255 1>)'],
  ['rgb(255 0 0 / var(--o))', 'rgb(from <255 0 0 1> r g b / var(--o))'],
  ['hsla(var(--h), 100%, 50%, 0.5)', 'rgb(from live(hsla(var(--h), 100%, 50%)) r g b / 0.5)'],
  ['rgb(from var(--a) r g b / 0.5)', 'rgb(from var(--themed--a, var(--a)) r g b / 0.5)'],
  ['oklch(from var(--a) 95% 0.02 h)', 'live(oklch(from var(--a) 95% 0.02 h))'],
])('takes %s for one colour', (value, themed) => {
  expect(themeVarValue(value, writer)).toBe(themed);
});

test('leaves values alone that are nested without end', () => {
  const value = 'var(--a, '.repeat(20_000) + 'red' + ')'.repeat(20_000);
  expect(themeVarValue(value, writer)).toBe(value);
});

// A lone reference counts as channels only with a fallback; "255, 0, 0" is all that follows its
// first comma.
test.each([
  { value: '255, 0, 0', channelFunction: undefined, themed: '<255 0 0 1>' },
  { value: '120 100% 50%', channelFunction: 'hsl', themed: '<0 255 0 1>' },
  { value: 'var(--h) 0% 0%', channelFunction: 'hsl', themed: 'live(hsl(var(--h) 0% 0%))' },
  { value: '1px solid red', channelFunction: undefined, themed: null },
  { value: 'var(--other)', channelFunction: 'rgb', themed: null },
  {
    value: 'var(--other, 255, 0, 0)',
    channelFunction: 'rgb',
    themed: 'var(--themed--other, <255 0 0 1>)',
  },
])('themes the channels $value', ({ value, channelFunction, themed }) => {
  expect(themeChannelList(value, channelFunction, writer)).toEqual(themed);
});

// Left out are --alpha, which the themed value keeps as it is, and --red, which is one channel and
// not all three.
test('visits the variables that the themed value needs', () => {
  const visits: Array<[string, string | null]> = [];
  const value = `0 0 var( --a , hsl(var(--b)/var(--alpha))), 0 0 rgb(var(--red) 0 0),
    linear-gradient(var(--c)var(--d), oklch(var(--e, var(--f))))`;
  iterateColorVariables(value, (...visit) => visits.push(visit));
  expect(visits).toEqual([
    ['--a', null],
    ['--b', 'hsl'],
    ['--c', null],
    ['--d', null],
    ['--e', 'oklch'],
    ['--f', 'oklch'],
  ]);
});

// Each level opens one parenthesis and holds a closing one in a string, so a count that ignores
// strings would never get deeper than one.
test('a value that is nested without end stays as it is, whatever its strings hold', () => {
  const value = `${'a(")" '.repeat(1000)}red${')'.repeat(1000)}`;
  expect(themeVarValue(value, writer)).toBe(value);
});
