/*
 * Covers channels with commas and with spaces, and near misses such as percent signs between
 * commas or a fourth digit.
 */
import { expect, test } from 'vitest';
import { getRGBValues } from './channel-list.ts';

// 50% of 255 is 127.5, rounded to 128.
test.each([
  ['255, 128, 0', [255, 128, 0, 1]],
  ['255 128 0', [255, 128, 0, 1]],
  ['255 128 0 / 0.5', [255, 128, 0, 0.5]],
  ['255,128,0,.25', [255, 128, 0, 0.25]],
  ['100% 50% 0%', [255, 128, 0, 1]],
  ['0 0 0 50%', [0, 0, 0, 0.5]],
  ['100%, 50%, 0%', null],
  ['255, 128, 0 / 0.5', null],
  ['1000 0 0', null],
  ['-1 0 0', null],
  ['255 0', null],
  ['255 0 0 1 1', null],
  ['1.5.2 0 0', null],
  ['. . .', null],
  ['', null],
  ['1px solid red', null],
])('reads the channels of %j', (text, channels) => expect(getRGBValues(text)).toEqual(channels));
