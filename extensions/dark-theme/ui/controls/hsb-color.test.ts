/*
 * Checks the colour conversions by tables: HSB to RGB, RGB back to HSB, and free text to the form
 * that is kept. The cases include both ends of the hue circle, black, white and grey.
 */
import { describe, expect, test } from 'vitest';
import { hsbToRGB, rgbToHSB, toHexColor } from './hsb-color.ts';

describe('hue, saturation and brightness', () => {
  // For hue 270 at half saturation and brightness the pure colour is 0.5, 0, 1. Mixed with white
  // it is 0.75, 0.5, 1, and halved and scaled to 255 it rounds to 96, 64, 128.
  test.each([
    { hsb: { h: 0, s: 1, b: 1 }, rgb: [255, 0, 0] },
    { hsb: { h: 90, s: 1, b: 1 }, rgb: [128, 255, 0] },
    { hsb: { h: 150, s: 1, b: 1 }, rgb: [0, 255, 128] },
    { hsb: { h: 210, s: 1, b: 1 }, rgb: [0, 128, 255] },
    { hsb: { h: 270, s: 0.5, b: 0.5 }, rgb: [96, 64, 128] },
    { hsb: { h: 360, s: 1, b: 1 }, rgb: [255, 0, 0] },
    { hsb: { h: 200, s: 0.7, b: 0 }, rgb: [0, 0, 0] },
    { hsb: { h: 200, s: 0, b: 1 }, rgb: [255, 255, 255] },
  ])('$hsb is $rgb', ({ hsb, rgb: [r, g, b] }) => expect(hsbToRGB(hsb)).toEqual({ r, g, b, a: 1 }));

  // Black and grey have no hue, and come back with 0.
  test.each([
    { rgb: [0, 0, 0], hsb: { h: 0, s: 0, b: 0 } },
    { rgb: [128, 128, 128], hsb: { h: 0, s: 0, b: 128 / 255 } },
    { rgb: [0, 0, 255], hsb: { h: 240, s: 1, b: 1 } },
    { rgb: [255, 0, 255], hsb: { h: 300, s: 1, b: 1 } },
  ])('$rgb has $hsb', ({ rgb: [r = 0, g = 0, b = 0], hsb }) =>
    expect(rgbToHSB({ r, g, b })).toEqual(hsb),
  );
});

test.each([
  { text: 'red', color: '#ff0000' },
  { text: ' #ABCDEF ', color: '#ABCDEF' },
  { text: '#abc', color: '#aabbcc' },
  { text: 'hsl(210, 33%, 21%)', color: '#243647' },
  { text: 'rgb(10.4% 20% 30%)', color: '#1b334d' },
  { text: 'reddish', color: null },
  { text: '', color: null },
])('"$text" is kept as $color', ({ text, color }) => expect(toHexColor(text)).toBe(color));
