import { expect, test } from 'vitest';
import { leavesBlackDark } from './blackened-icons.ts';

test.each([
  ['', '#000', true],
  ['invert(1)', '#fff', false],
  ['invert(0.2)', '#333', true],
  ['invert(var(--amount))', 'unknown', true],
  ['invert(53%)', '#878787', false],
  ['invert(32%) sepia(98%) saturate(1500%) hue-rotate(200deg) brightness(95%)', '#1478f2', false],
  ['invert(27%) sepia(51%) saturate(2878%) hue-rotate(346deg) contrast(97%)', '#df3a22', false],
  ['invert(9%) sepia(72%) saturate(5403%) hue-rotate(241deg) brightness(79%)', '#0c1c89', true],
])('after "brightness(0) %s" an icon is %s', (tint, _color, isDark) => {
  expect(leavesBlackDark(`brightness(0) saturate(100%) ${tint}`)).toBe(isDark);
});
