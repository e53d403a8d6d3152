/*
 * Drives the drop-downs, switches, check boxes and tabs of one gallery page by keys and mouse,
 * then compares what they report with what they show. The tests share that page, so values and
 * focus carry over from one to the next, and a test sets the values it depends on through change,
 * which also empties the reports. Taking the reports empties them too, so an expectation covers
 * just what happened since the one before.
 */
import type { Page } from 'puppeteer-core';
import { beforeAll, expect, test } from 'vitest';
import { change, openGallery, pressKeys, takeReports, type Key } from './gallery-page.ts';

let page: Page;

beforeAll(async () => {
  page = await openGallery();
});

const press = (...keys: Key[]) => pressKeys(page, ...keys);
const textOfFocus = () => page.evaluate(() => document.activeElement?.textContent);

test('a drop-down by keys', async () => {
  await change(page, { behavior: 'scheme' });
  const isOpen = async () => (await page.$('#drop-downs .dropdown--open')) !== null;
  // The gallery passes onoff, scheme and none in that order. The list puts the option in force
  // first and leaves the others as they were.
  const items = await page.$$eval('#drop-downs div:first-child [role=option]', (options) =>
    options.map((option) => option.textContent),
  );
  expect(items).toEqual(['Toggle dark/light', 'Toggle on/off', 'Nothing']);

  await page.focus('#drop-downs .dropdown__selected');
  await press('Enter', 'Enter');
  expect(await takeReports(page), 'the one in force').toEqual([]);
  // ArrowDown stops at the last option instead of going round, so the surplus presses stay on
  // Nothing and one ArrowUp lands on Toggle on/off, whose id is reported.
  await press('ArrowDown', 'ArrowDown', 'ArrowDown', 'ArrowDown', 'ArrowUp', 'Enter');
  expect(await takeReports(page)).toEqual(['onoff']);
  expect(await isOpen()).toBe(false);

  await press(' ');
  expect(await isOpen()).toBe(true);
  await press('ArrowDown', 'Escape');
  expect(await isOpen()).toBe(false);
  await press(' ', 'Tab');
  expect(await isOpen()).toBe(false);
  // Tab has moved on to the second drop-down, whose bar shows its value even though Gone is not
  // among its options.
  expect(await textOfFocus()).toBe('Gone');
  expect(await takeReports(page)).toEqual([]);
});

test('a drop-down by mouse', async () => {
  await change(page, { scheme: 'Gone' });
  const open = '#drop-downs .dropdown--open';
  const bar = '#drop-downs div:last-child .dropdown__selected';
  await page.click(bar);
  // The handle is used again after the list has closed and reopened, so the element has to stay
  // the same one.
  const item = (await page.$(`${open} [role=option]:last-child`))!;
  await item.hover();
  // Pressed on the option but released outside: the option gets no click, and the list must not
  // take the release for a press outside.
  await page.mouse.down();
  await page.mouse.move(5, 5);
  await page.mouse.up();
  expect(await page.$(open), 'a press inside that comes to nothing').not.toBeNull();
  await page.mouse.click(5, 5);
  expect(await page.$(open), 'a later press outside').toBeNull();

  await page.click(bar);
  await item.click();
  expect(await takeReports(page)).toEqual(['Other']);
  expect(await page.$(open)).toBeNull();
});

test('an open drop-down survives a drawing unless its options change', async () => {
  await page.click('#drop-downs div:last-child .dropdown__selected');
  // Gallery builds new option objects at every drawing, so an open list has to compare what the
  // options hold, not which objects they are.
  await change(page, { engine: 'Static' });
  expect(await page.$('.dropdown--open')).not.toBeNull();
  await change(page, { schemes: ['Default', 'New'] });
  expect(await page.$('.dropdown--open')).toBeNull();
});

/** How far the highlight lies from the option in force. */
const getHighlightOffset = () =>
  page.evaluate(() => {
    const [highlight, option] = ['highlight', 'option--selected'].map((name) =>
      document.querySelector(`.multi-switch__${name}`)!.getBoundingClientRect(),
    );
    // Both edges are measured from the left of the window, so 0 means aligned in either writing
    // direction.
    return highlight!.x - option!.x;
  });

test('a switch from right to left', async () => {
  await page.evaluate(() => (document.documentElement.dir = 'rtl'));
  await change(page, { engine: 'Filter+' });
  await expect.poll(getHighlightOffset).toBeCloseTo(0);
  await page.focus('.multi-switch [tabindex="0"]');
  // From right to left the left arrow goes forward, from Filter+ to Static.
  await press('ArrowLeft');
  expect(await takeReports(page)).toEqual(['Static']);
  // The page is shared, and the next test needs ArrowRight to go forward again.
  await page.evaluate(() => (document.documentElement.dir = 'ltr'));
});

test('switches by keys and mouse', async () => {
  await change(page, { engine: 'Filter+', enabled: true });
  await expect.poll(getHighlightOffset).toBeCloseTo(0);

  await page.focus('.multi-switch [tabindex="0"]');
  // Unlike the drop-down, a switch goes round: Filter+ to Static, on to Dynamic, and back to
  // Static.
  await press('ArrowRight', 'ArrowRight', 'ArrowLeft');
  expect(await takeReports(page)).toEqual(['Static', 'Dynamic', 'Static']);
  expect(await textOfFocus()).toBe('Static');
  await press('Tab');
  expect(await textOfFocus()).toBe('On');
  await press('ArrowDown');
  expect(await takeReports(page)).toEqual([false]);

  await page.click('.toggle__off');
  await page.click('.multi-switch__option:last-of-type');
  expect(await takeReports(page), 'the sides in force').toEqual([]);
  await page.click('.toggle__on');
  await page.click('.multi-switch__option');
  expect(await takeReports(page)).toEqual([true, 'Dynamic']);
});

test('check boxes show what is in force', async () => {
  await change(page, { detected: false });
  await page.click('.check-button .checkbox__content');
  await page.focus('.check-button input');
  await press(' ');
  expect(await takeReports(page)).toEqual([true, false]);
  // The page refuses this one.
  await page.$eval('.check-button input', (input) => (input.checked = true));
  // The stored value is still false, as it was at the last drawing, so the box is put right only
  // if a drawing compares with the live element.
  await change(page, {});
  expect(await page.$eval('.check-button input', ({ checked }) => checked)).toBe(false);
});

test('tabs by keys', async () => {
  await change(page, { tab: 'general', popupTab: 'Filter' });
  await page.focus('.settings-tab-panel [tabindex="0"]');
  await press('ArrowRight');
  expect(await takeReports(page)).toEqual(['about']);
  const contents = await page.$$eval('.settings-tab-panel__tab', (tabs) =>
    tabs.map((tab) => tab.textContent),
  );
  // This panel keeps the element of a closed tab but empties it. The popup's panel below keeps the
  // contents and hides them, so typed text survives.
  expect(contents).toEqual(['', 'Second']);

  await page.type('.tab-panel__tab input', 'typed');
  await page.focus('.tab-panel [tabindex="0"]');
  // From the first tab the left arrow goes round to the last, More.
  await press('ArrowLeft');
  expect(await takeReports(page)).toEqual(['More']);
  await press('Tab');
  expect(await page.evaluate(() => document.activeElement?.tagName), 'hidden fields').not.toBe(
    'INPUT',
  );
  await page.click('.tab-panel__button');
  expect(await page.$eval('.tab-panel__tab input', ({ value }) => value)).toBe('typed');
});
