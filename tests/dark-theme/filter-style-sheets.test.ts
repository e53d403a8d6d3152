import type { Page } from 'puppeteer-core';
import { describe, expect, test } from 'vitest';
import { DEFAULT_THEME } from '../../extensions/dark-theme/shared/settings.ts';
import { indexSitesFixesConfig } from '../../extensions/dark-theme/shared/site-fixes/lookup.ts';
import {
  createCSSFilterStyleSheet,
  createSVGFilterStylesheet,
} from '../../extensions/dark-theme/shared/style-sheets/filter.ts';
import { openPage } from '../harness/index.ts';
import { visibleColor } from './visible-color.ts';

const fixes = '*\n\nINVERT\n.photo\n';
const theme = { ...DEFAULT_THEME, mode: 1 } as const;

/** Stand-ins for text and a photo, with the bare ground to the right of them. */
const content = `
  <div style="width: 50px; height: 50px; background: black"></div>
  <div class="photo" style="width: 50px; height: 50px; background: rgb(200, 30, 30)"></div>`;

const isLight = (color: number[]) => Math.min(...color) > 240;
const isDark = (color: number[]) => Math.max(...color) < 15;
const isRed = ([red = 0, green = 0, blue = 0]: number[]) => red > 150 && green + blue < 120;

describe.each([
  { engine: 'CSS', createSheet: createCSSFilterStyleSheet },
  { engine: 'SVG', createSheet: createSVGFilterStylesheet },
])('$engine filters', ({ createSheet }) => {
  const sheet = createSheet(
    theme,
    'https://plain.example/',
    true,
    fixes,
    indexSitesFixesConfig(fixes),
  );

  async function show(body: string): Promise<Page> {
    const page = await openPage('about:blank');
    await page.setContent(`<!doctype html><style>body { margin: 0 }${sheet}</style>${body}`);
    return page;
  }

  async function expectDarkPage(page: Page): Promise<void> {
    expect(await visibleColor(page, 25, 25)).toSatisfy(isLight);
    expect(await visibleColor(page, 25, 75)).toSatisfy(isRed);
    expect(await visibleColor(page, 75, 25)).toSatisfy(isDark);
  }

  test('darken a page that sets no background', async () => {
    await expectDarkPage(await show(content));
  });

  test('darken a dialog above the page', async () => {
    const style = 'inset: 0 auto auto 0; margin: 0; border: 0; padding: 0 50px 0 0; outline: 0';
    const page = await show(`<dialog style="${style}">${content}</dialog>`);
    await page.$eval('dialog', (dialog) => dialog.showModal());
    await expectDarkPage(page);
  });

  test('leave what fills the screen in its own colours', async () => {
    const page = await show(`<div onclick="requestFullscreen()">${content}</div>`);
    await page.click('.photo');
    await expect.poll(() => page.evaluate(() => document.fullscreenElement !== null)).toBe(true);
    await expect.poll(() => visibleColor(page, 25, 25)).toSatisfy(isDark);
    expect(await visibleColor(page, 25, 75)).toSatisfy(isRed);
  });
});
