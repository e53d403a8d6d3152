/*
 * Checks on a phone's page that fingers work the controls, and that a swipe meant for the page
 * leaves the sliders alone. Places are computed from the elements just before they are touched,
 * because scrolling moves them. A slider reports when the finger lifts, so the swipes wait until
 * the page has heard of that before the reports are read.
 */
import type { Page } from 'puppeteer-core';
import { beforeAll, expect, test } from 'vitest';
import { swipe, type Point } from '../../harness/phone-screen.ts';
import { change, openGallery, takeReports } from './gallery-page.ts';

let page: Page;

beforeAll(async () => {
  page = await openGallery({ phone: true });
});

const reports = () => takeReports(page);

async function centerOf(selector: string): Promise<[x: number, y: number]> {
  // Touches are given in window coordinates, so the element has to be in view before it is
  // measured.
  await page.$eval(selector, (it) => it.scrollIntoView({ block: 'center' }));
  const { x, y, width, height } = (await (await page.$(selector))!.boundingBox())!;
  return [x + width / 2, y + height / 2];
}

async function tap(selector: string): Promise<void> {
  await page.touchscreen.tap(...(await centerOf(selector)));
}

test('a finger drags a slider', async () => {
  await change(page, { brightness: 100 });
  const [x, y] = await centerOf('#sliders .slider__thumb');
  await page.touchscreen.touchStart(x, y);
  await page.touchscreen.touchMove(x + 40, y + 20);
  // Moves to 400 pixels from the left edge of the window, past the end of the track, so the value
  // stops at its maximum of 150.
  await page.touchscreen.touchMove(x + 400 - x, y);
  expect(await reports()).toEqual([]);
  await page.touchscreen.touchEnd();
  expect(await reports()).toEqual([150]);

  // The middle of a track from 50 to 150 stands for 100.
  await tap('#sliders .slider__track');
  expect(await reports(), 'one for touch and mouse events').toEqual([100]);
});

/** Ends when the page has heard that the finger is gone. */
async function swipeThrough(points: Point[]): Promise<void> {
  // Starts listening before the finger moves and is awaited only afterwards. Awaited here it would
  // never end, and started after the swipe it could miss the event.
  const lifting = page.evaluate(
    () => new Promise((resolve) => addEventListener('touchend', () => resolve(0), { once: true })),
  );
  await swipe(page, points);
  await lifting;
}

/** Moves a finger up the page at a slant. */
function swipeUp([x, y]: [x: number, y: number]): Promise<void> {
  // The finger ends 60 pixels up and 90 to the right, so the path is not a clean vertical one.
  return swipeThrough([0, 15, 40, 60].map((way) => ({ x: x + way * 1.5, y: y - way })));
}

test('a thumb that swings up a little before it goes along drags a slider', async () => {
  await change(page, { brightness: 100 });
  const [x, y] = await centerOf('#sliders .slider__thumb');
  // The first 8 pixels go left and up alike; from there the finger moves left only, to 70 pixels
  // from its start.
  await swipeThrough([0, 8, 20, 40, 70].map((way) => ({ x: x - way, y: y - Math.min(way, 8) })));
  expect(await reports()).toEqual([expect.toSatisfy((value) => value < 80)]);
});

test.each([
  { place: 'scrolls', overflow: 'auto' },
  { place: 'fits', overflow: 'hidden' },
])('a swipe up a page that $place changes no slider', async ({ overflow }) => {
  await change(page, { brightness: 100 });
  // With hidden a finger cannot scroll the page, so the slider has to tell by itself that the
  // swipe is not meant for it.
  await page.evaluate((value) => (document.documentElement.style.overflow = value), overflow);
  const [x, y] = await centerOf('#sliders .slider__thumb');
  await swipeUp([x + 60, y]);
  expect(await page.$('.slider--active')).toBeNull();
  expect(await page.$eval('#sliders .slider__value', (it) => it.textContent)).toBe('100%');
  expect(await reports()).toEqual([]);
});

test('a swipe up the colour square chooses a colour', async () => {
  await tap('#colors .color-picker__preview');
  // The same movement that leaves a slider alone must count here, since the square is used in both
  // directions.
  await swipeUp(await centerOf('.hsb-picker__sb-container'));
  expect(await reports()).toEqual([expect.stringMatching(/^#[\da-f]{6}$/)]);
  await tap('h1');
});

test('each control answers one tap once', async () => {
  await change(page, { engine: 'Dynamic', enabled: true, contrast: 90, behavior: 'onoff' });
  await tap('.multi-switch__option:last-child');
  await tap('.toggle__off');
  await tap('.check-button label');
  await tap('[aria-label="Contrast +"]');
  await tap('#steps .track');
  // Contrast goes from 90 to 95 by one step of 5, and a tap on the middle of its track then gives
  // 100. A control that answered both the touch and the mouse events after it would add a report.
  expect(await reports()).toEqual(['Static', false, true, 95, 100]);

  await tap('#drop-downs .dropdown__selected');
  await tap('.dropdown--open [role=option]:last-child');
  await tap('.select__expand');
  await tap('[data="cursive"]');
  expect(await reports()).toEqual(['none', 'cursive']);

  await tap('#colors .color-picker__preview');
  await tap('.hsb-picker__sb-container');
  expect(await reports()).toEqual([expect.stringMatching(/^#[\da-f]{6}$/)]);
  // A tap elsewhere closes the picker.
  await tap('h1');
  expect(await page.$('.color-picker--focused')).toBeNull();
});
