import type { RGBAColor } from '../../../shared/colors/parse.ts';

/**
 * "light" and "dark" are all but white and black. What is "plain" has the colour of the text around, or none
 * of its own.
 */
export type Tone = 'light' | 'dark' | 'vivid' | 'plain';

const DARKEST_LIGHT_CHANNEL = 175;
const BRIGHTEST_DARK_CHANNEL = 90;

export function getTone({ r, g, b }: RGBAColor): Tone {
  if (Math.min(r, g, b) >= DARKEST_LIGHT_CHANNEL) return 'light';
  return Math.max(r, g, b) <= BRIGHTEST_DARK_CHANNEL ? 'dark' : 'vivid';
}
