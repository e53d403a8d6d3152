/*
 * Sets up blank pages whose styles are themed in the browser, and works out in the test process
 * which colours they should then have. Both sides start from the same theme and accept the same
 * kind of changes, so a computed colour can be compared with a predicted one as plain text. The
 * page needs its module before a theme is applied, so opening comes first; a theme applied later
 * uses the same module.
 */
import type { Page } from 'puppeteer-core';
import {
  _modifyBackgroundColor,
  _modifyBorderColor,
  _modifyForegroundColor,
} from '../../../extensions/dark-theme/shared/colors/modify.ts';
import { parse } from '../../../extensions/dark-theme/shared/colors/parse.ts';
import { DEFAULT_THEME } from '../../../extensions/dark-theme/shared/settings.ts';
import { loadModule, openPage } from '../../harness/index.ts';

declare const module: typeof import('./themed-styles.ts');

export const theme = { ...DEFAULT_THEME, mode: 1 } as const;

/** Opens a page whose styles are themed once; see `themed-styles.ts` for what it offers then. */
export async function openThemedPage(css: string, body = '<p>text</p>'): Promise<Page> {
  const page = await openPage('about:blank');
  await page.setContent(`<!doctype html><head><style>${css}</style></head>${body}`);
  await loadModule(page, 'tests/dark-theme/dynamic/themed-styles.ts');
  await applyTheme(page);
  return page;
}

export async function applyTheme(page: Page, change = {}): Promise<void> {
  await page.evaluate((value) => module.themeStyles(value), { ...theme, ...change });
}

const roles = {
  background: _modifyBackgroundColor,
  text: _modifyForegroundColor,
  border: _modifyBorderColor,
};

/** The colour that the theme gives to one of the page's. */
export function themed(role: keyof typeof roles, color: string, change = {}): string {
  // The extension's function returns a colour as text, which is parsed again to get the form that
  // computed styles have for opaque colours. An alpha value would be dropped.
  const { r, g, b } = parse(roles[role](parse(color)!, { ...theme, ...change }))!;
  return `rgb(${r}, ${g}, ${b})`;
}

/** The browser writes the result of a relative colour as "color(srgb 0.1 0.2 0.3 / 0.5)". */
export function normalize(color: string): string {
  if (!color.startsWith('color(srgb ')) return color;
  // For "color(srgb 0.2 0.4 0.6 / 0.5)" the numbers are 0.2, 0.4, 0.6 and 0.5, which gives
  // "rgba(51, 102, 153, 0.5)". Without a fourth number the colour is opaque.
  const [r = 0, g = 0, b = 0, alpha = 1] = (color.match(/[\d.]+/g) ?? []).map(Number);
  const channels = [r, g, b].map((channel) => Math.round(channel * 255)).join(', ');
  return alpha < 1 ? `rgba(${channels}, ${alpha})` : `rgb(${channels})`;
}

/**
 * Expects an opaque colour: "rgb(1, 2, 3)" becomes "rgba(1, 2, 3, 0.5)".
 */
export function halfOf(color: string): string {
  return color.replace('rgb(', 'rgba(').replace(')', ', 0.5)');
}
