import { expect, test } from 'vitest';
import { modifyBorderColor, modifyForegroundColor } from '../../../shared/colors/modify.ts';
import { parse } from '../../../shared/colors/parse.ts';
import { DEFAULT_THEME } from '../../../shared/settings.ts';
import { colorModifiers } from './color-modifiers.ts';

test.each([
  ['the bar of a menu button', 'line', '#7b809a', modifyForegroundColor],
  ['a sign on a dark ground', 'line', '#fff', modifyForegroundColor],
  ['a sign that is nearly white', 'line', '#fefefe', modifyForegroundColor],
  ['the track of a progress bar', 'line', '#dadee4', modifyBorderColor],
  ['a faint divider', 'line', '#f7f8f9', modifyBorderColor],
  ['the shade of a chosen row', 'background', 'rgba(87, 85, 217, 0.1)', modifyForegroundColor],
] as const)('themes %s: %s %s', (_what, role, text, modify) => {
  const theme = { ...DEFAULT_THEME, mode: 1 } as const;
  const color = parse(text)!;
  expect(colorModifiers[role](color, theme)).toBe(modify(color, theme));
});
