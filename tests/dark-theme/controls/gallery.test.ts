/*
 * Audits the whole gallery at a popup's and two phones' widths, then audits what four of the
 * controls open.
 */
import type { Page } from 'puppeteer-core';
import { beforeAll, expect, test } from 'vitest';
import { auditPage } from '../../harness/audit.ts';
import { openGallery } from './gallery-page.ts';

let desktop: Page;
let phone: Page;

beforeAll(async () => {
  desktop = await openGallery();
  phone = await openGallery({ phone: true });
});

test.each([
  { width: 272, getPage: () => desktop },
  { width: 360, getPage: () => phone },
  { width: 412, getPage: () => phone },
])('all controls serve everybody at $width pixels', async ({ width, getPage }) => {
  const page = getPage();
  // Two pages are open, and the one under test has to be in front.
  await page.bringToFront();
  await page.setViewport({ width, height: 800 });
  expect(await auditPage(page)).toEqual([]);
  // Equal widths mean that nothing sticks out sideways.
  expect(await page.evaluate(() => document.documentElement.scrollWidth)).toBe(width);
});

test.each([
  '#drop-downs .dropdown__selected',
  '.select__expand',
  '.color-picker__preview',
  '#buttons .button',
])('what %s opens serves everybody', async (opening) => {
  await desktop.bringToFront();
  await desktop.click(opening);
  expect(await auditPage(desktop)).toEqual([]);
  // A press near the corner closes what was opened, so the next case starts from a closed gallery.
  await desktop.mouse.click(5, 5);
});
