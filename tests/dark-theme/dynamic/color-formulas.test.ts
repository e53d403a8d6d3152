/*
 * Compares two ways to reach a themed colour: formulas that the browser evaluates from custom
 * properties, and the exact calculation behind the expected values. Each theme is tried in three
 * roles over a grid of colours.
 */
import { expect, test } from 'vitest';
import { parse } from '../../../extensions/dark-theme/shared/colors/parse.ts';
import { loadModule, openPage } from '../../harness/index.ts';
import { normalize, theme, themed } from './themed-page.ts';

declare const module: typeof import('../../../extensions/dark-theme/inject/dynamic-theme/values/color-formulas.ts');

/**
 * Eight levels for each of three channels give 512 colours, and two in HSL are added below.
 */
const levels = [0, 37, 64, 127, 128, 203, 239, 255];
const colors = levels.flatMap((r) =>
  levels.flatMap((g) => levels.map((b) => `rgb(${r}, ${g}, ${b})`)),
);
colors.push('hsl(220, 80%, 99.9%)', 'hsl(60, 12%, 50%)');

test.each([
  { name: 'a dark theme', change: {} },
  { name: 'a light theme', change: { mode: 0 } as const },
  { name: 'a dim sepia theme', change: { brightness: 70, contrast: 90, sepia: 30 } },
])('the browser works out the colours of $name as we do', async ({ change }) => {
  const page = await openPage('about:blank');
  await page.setContent('<!doctype html><p>text</p>');
  await loadModule(page, 'extensions/dark-theme/inject/dynamic-theme/values/color-formulas.ts');
  for (const role of ['background', 'text', 'border'] as const) {
    const results = await page.$eval(
      'p',
      (element, values, colorRole, settings) => {
        const { style } = document.documentElement;
        // The formulas go on the root element first, since the live colours written below are
        // resolved there through inheritance.
        for (const formula of module.getColorFormulas(settings)) style.setProperty(...formula);
        return values.map((value) => {
          element.style.color = module.writeLiveColor(value, colorRole);
          return getComputedStyle(element).color;
        });
      },
      colors,
      role,
      { ...theme, ...change },
    );
    for (const [index, color] of colors.entries()) {
      const live = parse(normalize(results[index]!))!;
      const exact = parse(themed(role, color, change))!;
      const difference = Math.max(
        Math.abs(live.r - exact.r),
        Math.abs(live.g - exact.g),
        Math.abs(live.b - exact.b),
      );
      // The two ways may round differently, so the largest gap of the three channels has to stay
      // below 3 out of 255.
      expect(difference, `${color} as ${role}`).toBeLessThan(3);
    }
  }
});
