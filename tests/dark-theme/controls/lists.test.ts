/*
 * Tests the controls that hold lists: the text box with suggestions, the editable list of texts
 * and the scrolling list of rows. They share one page, and values, sizes and scroll places carry
 * over between tests. Two long lists are drawn in part only, so the tests compare scroll heights
 * and the boxes that exist with plain arithmetic on row heights.
 */
import type { Page } from 'puppeteer-core';
import { beforeAll, describe, expect, test } from 'vitest';
import { change, openGallery, pressKeys, takeReports, type Key } from './gallery-page.ts';

let page: Page;

beforeAll(async () => {
  page = await openGallery();
});

const press = (...keys: Key[]) => pressKeys(page, ...keys);
const reports = () => takeReports(page);
const valueOf = (selector: string) =>
  page.$eval(selector, (box) => (box as HTMLInputElement).value);

describe('a text box with a list', () => {
  const box = '.select__textbox';
  const isOpen = async () => (await page.$('.select--expanded')) !== null;

  async function type(text: string): Promise<void> {
    // Three clicks select the whole text, so that typing replaces it.
    await page.click(box, { count: 3 });
    await page.keyboard.type(text);
  }

  test('by keys', async () => {
    await change(page, { font: 'serif' });
    await page.focus(box);
    await press('ArrowDown', 'Enter');
    expect(await reports(), 'the one in force').toEqual([]);
    await page.focus(box);
    // The first ArrowDown stops at serif, the one in force. Two more reach monospace, and ArrowUp
    // goes back to sans-serif.
    await press('ArrowDown', 'ArrowDown', 'ArrowDown', 'ArrowUp', 'Enter');
    expect(await reports()).toEqual(['sans-serif']);
    expect(await valueOf(box)).toBe('sans-serif');
    expect(await isOpen()).toBe(false);

    await type('F');
    await press('ArrowDown', 'Enter');
    expect(await reports(), 'the first that begins so').toEqual(['fantasy']);
    // A text that matches no option is accepted as it stands.
    await type('My Font');
    await press('Enter');
    expect(await reports()).toEqual(['My Font']);
    await type(' ');
    await press('Enter');
    expect(await reports(), 'a blank text').toEqual([]);
    expect(await valueOf(box)).toBe('My Font');

    await type('No');
    await press('Escape');
    expect(await isOpen()).toBe(false);
    // Escape closed the list without a report. Leaving the box then drops the unfinished text and
    // shows the stored font again.
    await press('Tab');
    expect(await valueOf(box), 'left without Enter').toBe('My Font');
  });

  test('by mouse', async () => {
    await page.click('.select__expand');
    await page.click(box);
    expect(await isOpen(), 'a press inside').toBe(true);
    await page.click('[data="cursive"]');
    expect(await reports()).toEqual(['cursive']);
    await page.click('.select__expand');
    await page.mouse.click(5, 5);
    expect(await isOpen()).toBe(false);
  });

  test('typing survives a change from outside', async () => {
    await type('mono');
    // This draws while the stored font is still cursive. The box must keep mono, or the letters
    // typed next would not add up to monospace.
    await change(page, { engine: 'Filter' });
    await page.keyboard.type('space');
    expect(await valueOf(box)).toBe('monospace');
    await press('Enter');
    expect(await reports()).toEqual(['monospace']);
  });
});

describe('a list of texts', () => {
  const boxes = () =>
    page.$$eval('.text-list__textbox', (all) => all.map((it) => (it as HTMLInputElement).value));

  test('takes, changes and drops texts', async () => {
    await change(page, { sites: ['a.example', 'b.example'] });
    // An empty box follows the stored texts; it is where a new one is typed.
    expect(await boxes()).toEqual(['a.example', 'b.example', '']);
    await page.focus('.text-list div:last-child > .text-list__textbox');
    // The spaces around the text are gone from the report.
    await page.keyboard.type(' c.example ');
    await press('Enter');
    expect(await reports()).toEqual([['a.example', 'b.example', 'c.example']]);
    expect(await boxes()).toEqual(['a.example', 'b.example', 'c.example', '']);

    await page.click('.text-list__textbox', { count: 3 });
    // Emptying a box and pressing Enter removes its text from the list.
    await press('Backspace', 'Enter');
    expect(await reports()).toEqual([['b.example', 'c.example']]);
    expect(await boxes()).toEqual(['b.example', 'c.example', '']);
    await change(page, { sites: [] });
    expect(await boxes()).toEqual(['']);
  });

  test('has its last box ready while it is asked to', async () => {
    const isLastFocused = () =>
      page.$eval('.text-list', (list) => {
        const all = [...list.querySelectorAll('input')];
        return document.activeElement === all.at(-1);
      });
    const sites = Array.from({ length: 50 }, (_, index) => `${index}.example`);
    await change(page, { sites, isListFocused: true });
    await expect.poll(isLastFocused).toBe(true);
    // 50 texts and the empty box make 51 rows of 32 pixels. Four are in view, which leaves 47 rows
    // above them.
    expect(await page.$eval('.text-list', ({ scrollTop }) => scrollTop)).toBe(32 * 47);
    await page.keyboard.type('new.example');
    await press('Enter');
    await expect.poll(async () => (await boxes()).slice(-2)).toEqual(['new.example', '']);
    await expect.poll(isLastFocused).toBe(true);
    // Otherwise the list would still be asked to hold the focus in its last box while later tests
    // type in the first.
    await change(page, { isListFocused: false });
  });

  test('draws no more than shows, and what is being typed in', async () => {
    const sites = Array.from({ length: 5000 }, (_, index) => `${index}.example`);
    await change(page, { sites });
    expect((await boxes()).length).toBeLessThan(50);
    await page.click('.text-list__textbox', { count: 3 });
    await page.keyboard.type('typed');
    await page.$eval('.text-list', async (list) => {
      // With it the browser scrolls to what was typed.
      await new Promise(requestAnimationFrame);
      list.scrollTo(0, list.scrollHeight);
    });
    // The last box is the empty one, so the last text is next to it.
    await expect.poll(async () => (await boxes()).at(-2)).toBe('4999.example');
    // Its row is thousands of rows out of view, yet the box stays because it is being typed in.
    expect((await boxes())[0]).toBe('typed');
    expect((await boxes()).length).toBeLessThan(50);
  });

  test('keeps its place when its rows grow', async () => {
    const firstInView = () =>
      page.$eval('.text-list', (list) => {
        const { x, y } = list.getBoundingClientRect();
        return (document.elementFromPoint(x + 9, y + 9) as HTMLInputElement).value;
      });
    // Puts row 1000 at the top. The 5000 texts are those of the test before.
    await page.$eval('.text-list', (list) => (list.scrollTop = 32 * 1000));
    await expect.poll(firstInView).toBe('1000.example');
    await page.evaluate(() => (document.documentElement.style.fontSize = '20px'));
    // At a root size of 20 pixels a row grows from 32 to 40, and there are 5001 rows with the
    // empty one. To keep row 1000 on top, the list has to move from 32000 to 40000.
    await expect.poll(() => page.$eval('.text-list', (list) => list.scrollHeight)).toBe(40 * 5001);
    expect(await firstInView()).toBe('1000.example');
  });
});

test('a list of rows scrolls to the row it is given, and may run empty', async () => {
  const facts = () =>
    page.$eval('.rows', (list) => [
      list.scrollTop,
      list.textContent!.slice(0, 6),
      list.scrollHeight,
    ]);
  // Without items the list shows the content of its root, here the first six letters of Nothing.
  expect((await facts())[1]).toBe('Nothin');
  const rows = Array.from({ length: 100 }, (_, index) => `r${index}`);
  await change(page, { rows, targetRow: 12 });
  // Row 12 begins at 12 × 20 = 240 pixels, and 100 rows make 2000. The text starts with r11
  // because one row above the view is drawn as well.
  expect(await facts()).toEqual([240, 'r11r12', 2000]);
  await change(page, { rows: [], targetRow: -1 });
  expect((await facts())[1]).toBe('Nothin');
  await change(page, { rows: ['last'] });
  expect((await facts())[1]).toBe('last');
});
