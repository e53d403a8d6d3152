import type { Page } from 'puppeteer-core';
import { expect, test } from 'vitest';
import type { ThemeRecord } from '../../../extensions/dark-theme/shared/settings.ts';
import { loadModule, openPage, styleOf } from '../../harness/index.ts';
import { theme, themed } from './themed-page.ts';

declare const module: typeof import('../../../extensions/dark-theme/inject/dynamic-theme/values/generated-styles.ts');

interface Options {
  change?: Partial<ThemeRecord>;
  isIFrame?: boolean;
  styleSystemControls?: boolean;
}

async function openPageWithUserAgentStyle(options: Options = {}): Promise<Page> {
  const { change, isIFrame = false, styleSystemControls = false } = options;
  const page = await openPage('about:blank');
  await page.setContent('<!doctype html><a href="/">link</a><input><p style="color: red">text</p>');
  await loadModule(page, 'extensions/dark-theme/inject/dynamic-theme/values/generated-styles.ts');
  await page.evaluate(
    (...args) => {
      const style = document.createElement('style');
      style.textContent = module.getModifiedUserAgentStyle(...args);
      document.head.append(style);
    },
    { ...theme, ...change },
    isIFrame,
    styleSystemControls,
  );
  return page;
}

test('darkens a page without styles', async () => {
  const page = await openPageWithUserAgentStyle();
  expect(await styleOf(page, 'html', 'background-color')).toBe(themed('background', 'white'));
  expect(await styleOf(page, 'html', 'color-scheme')).toBe('dark');
  expect(await styleOf(page, 'body', 'color')).toBe(themed('text', 'black'));
  expect(await styleOf(page, 'a', 'color')).toBe(themed('text', '#0040ff'));
});

test('leaves a frame as transparent as it was', async () => {
  const page = await openPageWithUserAgentStyle({ isIFrame: true });
  expect(await styleOf(page, 'html', 'background-color')).toBe('rgba(0, 0, 0, 0)');
});

test('gives way to every rule of the page', async () => {
  const page = await openPageWithUserAgentStyle({ styleSystemControls: true });
  expect(await styleOf(page, 'input', 'background-color')).toBe(themed('background', 'white'));
  await page.addStyleTag({ content: '* { background-color: green; color: green }' });
  expect(await styleOf(page, 'input', 'background-color')).toBe('rgb(0, 128, 0)');
  expect(await styleOf(page, 'a', 'color')).toBe('rgb(0, 128, 0)');
});

test.each([
  { selectionColor: 'auto', background: themed('background', 'rgb(0, 96, 212)') },
  { selectionColor: '#ffff00', background: 'rgb(255, 255, 0)', text: 'rgb(0, 0, 0)' },
  { selectionColor: '#000080', background: 'rgb(0, 0, 128)', text: 'rgb(255, 255, 255)' },
])('selects text in the colour $selectionColor', async ({ selectionColor, background, text }) => {
  const page = await openPageWithUserAgentStyle({ change: { selectionColor } });
  const [backgroundColor, color] = await page.$eval('p', (element) => {
    const style = getComputedStyle(element, '::selection');
    return [style.backgroundColor, style.color];
  });
  expect(backgroundColor).toBe(background);
  if (text) expect(color).toBe(text);
});

test.each([
  {
    scrollbarColor: 'auto',
    value: `${themed('background', 'rgb(176, 176, 176)')} ${themed('background', 'rgb(241, 241, 241)')}`,
  },
  { scrollbarColor: 'hsl(0, 100%, 30%)', value: 'rgb(153, 0, 0) rgb(0, 0, 0)' },
  { scrollbarColor: '', value: 'auto' },
])('gives scrollbars the colour "$scrollbarColor"', async ({ scrollbarColor, value }) => {
  const page = await openPageWithUserAgentStyle({ change: { scrollbarColor } });
  expect(await styleOf(page, 'p', 'scrollbar-color')).toBe(value);
});

test('covers the whole page until its styles are themed', async () => {
  const page = await openPage('about:blank');
  await page.setContent('<!doctype html><div><p style="background: white">text</p></div>');
  await loadModule(page, 'extensions/dark-theme/inject/dynamic-theme/values/generated-styles.ts');
  await page.evaluate((value) => {
    const style = document.createElement('style');
    style.textContent = module.getModifiedFallbackStyle(value, { strict: true });
    document.head.append(style);
  }, theme);
  expect(await styleOf(page, 'p', 'background-color')).toBe(themed('background', 'white'));
  expect(await styleOf(page, 'p', 'color')).toBe(themed('text', 'black'));
});
