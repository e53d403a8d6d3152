/*
 * Checks the two controls that take over the keyboard: the message box, which holds the focus
 * until it closes, and the shortcut link, which reads a key combination. Both run on one shared
 * gallery page, and a shortcut set by the last test stays shown there.
 */
import type { Page } from 'puppeteer-core';
import { beforeAll, expect, test } from 'vitest';
import { change, openGallery, pressKeys, takeReports, type Key } from './gallery-page.ts';

let page: Page;

beforeAll(async () => {
  page = await openGallery();
});

const press = (...keys: Key[]) => pressKeys(page, ...keys);
const reports = () => takeReports(page);
const textOfFocus = () => page.evaluate(() => document.activeElement?.textContent);

test('a message box takes the focus and gives it back', async () => {
  await page.focus('#buttons .button');
  await press('Enter');
  expect(await textOfFocus()).toBe('Cancel');
  await press('Tab');
  expect(await textOfFocus()).toBe('OK');
  await press('Tab');
  expect(await textOfFocus()).toBe('Cancel');
  // Opening the box reported true for isAsking. Dropping it leaves the report of Escape alone.
  await reports();
  await press('Escape');
  expect(await reports()).toEqual([false]);
  expect(await page.$('.message-box')).toBeNull();
  expect(await textOfFocus()).toBe('Ask');
});

// OK gives two reports because the box calls onOK and then onCancel, and it is onCancel that
// stores false and so closes the box.
test.each([
  { place: '.message-box__button-ok', reported: ['OK', false] },
  { place: '.message-box__button-cancel', reported: [false, false] },
  { place: '.message-box__caption', reported: [false] },
  { place: '.overlay', reported: [false] },
])('a press on $place closes a message box', async ({ place, reported }) => {
  await change(page, { isAsking: true });
  // A click lands in the middle by default, where the box lies, so the overlay is pressed near its
  // corner.
  await page.click(place, place === '.overlay' ? { offset: { x: 5, y: 5 } } : {});
  expect(await reports()).toEqual(reported);
  expect(await page.$('.overlay > *')).toBeNull();
});

test('a shortcut is taken from the keys', async () => {
  const link = '.shortcut';
  const shown = () => page.$eval(link, ({ className, textContent }) => [className, textContent]);
  const before = ['shortcut shortcut--set', 'Alt+Shift+D'];
  expect(await shown()).toEqual(before);

  for (const leave of ['Tab', 'Escape'] as const) {
    await page.focus(link);
    await press('Enter');
    // A drawing in the middle of editing must not end it.
    await change(page, {});
    expect(await shown()).toEqual(['shortcut shortcut--set shortcut--edit', '...⌨']);
    await press(leave);
    expect(await shown()).toEqual(before);
  }

  await page.click(link);
  await page.keyboard.down('Control');
  expect((await shown())[1]).toBe('Ctrl+');
  // An arrow key does not complete the combination; the link goes on listening and still counts
  // the held Control.
  await press('ArrowUp');
  await page.keyboard.down('Shift');
  expect((await shown())[1]).toBe('Ctrl+Shift+');
  await press('K');
  await page.keyboard.up('Shift');
  await page.keyboard.up('Control');
  expect(await reports()).toEqual(['Ctrl+Shift+K']);
  expect(await shown()).toEqual(['shortcut shortcut--set', 'Ctrl+Shift+K']);
});
