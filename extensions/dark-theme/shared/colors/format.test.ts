import { expect, test } from 'vitest';
import { hslToRGB, hslToString, rgbToHSL, rgbToHexString, rgbToString } from './format.ts';

const red = { r: 255, g: 0, b: 0 };
const azure = { h: 210, s: 1, l: 0.5 };

test.each([
  [rgbToString(red), 'rgb(255, 0, 0)'],
  [rgbToString({ ...red, a: 1 }), 'rgb(255, 0, 0)'],
  [rgbToString({ ...red, a: 0.5 }), 'rgba(255, 0, 0, 0.5)'],
  [rgbToString({ ...red, a: 0.333 }), 'rgba(255, 0, 0, 0.33)'],
  [rgbToString({ ...red, a: 0 }), 'rgba(255, 0, 0, 0)'],
  [rgbToHexString({ r: 10, g: 255, b: 0, a: 0.5 }), '#0aff00'],
  [hslToString(azure), 'hsl(210, 100%, 50%)'],
  [hslToString({ ...azure, a: 0.25 }), 'hsla(210, 100%, 50%, 0.25)'],
  [hslToString({ h: 0, s: 0, l: 0 }), 'hsl(0, 0%, 0%)'],
])('writes %s', (written, expected) => expect(written).toBe(expected));

test('no colour changes on its way to HSL and back', () => {
  const levels = [0, 1, 51, 127, 128, 200, 254, 255];
  const colors = levels.flatMap((r) =>
    levels.flatMap((g) => levels.map((b) => ({ r, g, b, a: 0.5 }))),
  );
  expect(colors.map((color) => hslToRGB(rgbToHSL(color)))).toEqual(colors);
});
