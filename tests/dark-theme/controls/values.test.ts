/*
 * Works the settings controls of a gallery page with real mouse, wheel and key input, and checks
 * both what they show and which values they report. One page serves the whole file, so control
 * values, focus and unread reports pass from test to test; each test therefore first sets the
 * values it needs with `change`. A gesture goes through `drag` or `press`, then the shown text is
 * read from the page and the reported values from `reports`. Reading reports uses them up, so the
 * order of reads matters.
 */
import type { Page } from 'puppeteer-core';
import { beforeAll, describe, expect, test } from 'vitest';
import { clamp } from '../../../extensions/dark-theme/shared/numbers.ts';
import { change, openGallery, pressKeys, takeReports, type Key } from './gallery-page.ts';

let page: Page;

beforeAll(async () => {
  page = await openGallery();
});

const press = (...keys: Key[]) => pressKeys(page, ...keys);
/**
 * Holds only what was reported since the last read: after a read of [105] the next gives [] until
 * a control reports again.
 */
const reports = () => takeReports(page);

interface Box {
  x: number;
  y: number;
  width: number;
  height: number;
}

async function boxOf(selector: string): Promise<Box> {
  return (await (await page.$(selector))!.boundingBox())!;
}

/** Presses at a place within an element, from 0 to 1, and moves on by pixels within the window. */
async function drag(selector: string, [x, y]: [number, number], ...ways: [number, number][]) {
  // Measured once, before the press, so a thumb that moves along with the pointer does not shift
  // the places computed below.
  const box = await boxOf(selector);
  const start = { x: box.x + x * box.width, y: box.y + y * box.height };
  await page.mouse.move(start.x, start.y);
  // The button is still down when this function returns, which lets a test look at the state amid
  // a drag. The caller must end it with `page.mouse.up()`.
  await page.mouse.down();
  // Ways count from the start and do not add up: [-30, 0] followed by [-500, 0] ends 500 pixels
  // left of the start, not 530.
  for (const [right, down] of ways) {
    // The clamp lets a test ask for far more than there is room for: from x = 100, a way of 500
    // ends at 271.
    await page.mouse.move(clamp(start.x + right, 0, 271), clamp(start.y + down, 0, 899));
  }
}

describe('a slider', () => {
  const shownValue = () => page.$eval('#sliders .slider__value', (text) => text.textContent);

  test('by mouse', async () => {
    await change(page, { brightness: 105 });
    // Pressed near the thumb's right edge and not moved. If the slider brought the thumb's centre
    // under the pointer, the value would leave 105.
    await drag('#sliders .slider__thumb', [0.9, 0.5]);
    await page.mouse.up();
    expect(await reports(), 'a thumb taken off its centre').toEqual([105]);

    // During the drag the text already follows to 150%, but the report waits for the release.
    await drag('#sliders .slider__thumb', [0.5, 0.5], [20, 0], [500, 30]);
    expect(await shownValue()).toBe('150%');
    expect(await reports()).toEqual([]);
    await page.mouse.up();
    expect(await reports(), 'past the end').toEqual([150]);

    // Escape gives the drag up: the text returns to the value before the press, and the later
    // release must report nothing.
    await drag('#sliders .slider__track', [0.5, 0.5], [-9, 0]);
    await press('Escape');
    await page.mouse.up();
    expect(await shownValue()).toBe('150%');
    expect(await reports()).toEqual([]);
  });

  test('with a value that cannot be chosen', async () => {
    // The drag above ended at 150, so 180 lies beyond the slider's end. The text must still tell
    // the true value, and the thumb must not cover it.
    await change(page, { brightness: 180 });
    const [thumb, value] = await Promise.all(
      ['thumb', 'value'].map((part) => boxOf(`#sliders .slider__${part}`)),
    );
    expect(await shownValue()).toBe('180%');
    expect(thumb!.x + thumb!.width, 'beside the value').toBeLessThanOrEqual(value!.x);
  });

  test('by wheel and keys', async () => {
    await change(page, { brightness: 100, sepia: 50 });
    const { x, y } = await boxOf('#sliders .slider');
    await page.mouse.move(x + 50, y + 5);
    // Three turns take 10 each, from 100 to 70. Their report does not come at once, hence the
    // poll, which reads until it gets exactly [70].
    for (let turn = 0; turn < 3; turn++) await page.mouse.wheel({ deltaY: 100 });
    await expect.poll(reports).toEqual([70]);
    await page.mouse.wheel({ deltaY: -100 });
    // When the page is hidden, a waiting report has to go out immediately, so 70 + 10 = 80 is read
    // without a poll.
    await page.evaluate(() => dispatchEvent(new Event('pagehide')));
    expect(await reports(), 'a popup that closes at once').toEqual([80]);

    await page.focus('#sliders div:last-child .slider');
    await press(
      'ArrowUp',
      'ArrowRight',
      'ArrowLeft',
      'PageUp',
      'PageDown',
      'ArrowDown',
      'ArrowDown',
    );
    await expect.poll(reports).toEqual([40]);
    await press('End');
    await expect.poll(reports).toEqual([100]);
    await press('Home', 'ArrowUp');
    await expect.poll(reports).toEqual([5]);
  });
});

test('steps up and down', async () => {
  // Contrast is shown as its distance from 100: 145 reads as +45, and 100 itself as "off".
  await change(page, { contrast: 145, stroke: 0.2 });
  const valueText = () => page.$eval('#steps .updown__value-text', (text) => text.textContent);
  expect(await valueText()).toBe('+45');
  await page.focus('[aria-label="Contrast +"]');
  // The first press goes from 145 to 150, the second finds the end reached and reports 150 again.
  await press('Enter', 'Enter');
  expect(await reports()).toEqual([150, 150]);
  await page.click('[aria-label="Text stroke +"]');
  // Plain addition of 0.2 and 0.1 gives 0.30000000000000004, which would fail here, so the step
  // must be rounded.
  expect(await reports()).toEqual([0.3]);

  await drag('#steps .track', [0.5, 0.5]);
  await page.mouse.up();
  expect(await reports()).toEqual([100]);
  expect(await valueText()).toBe('off');
  await drag('#steps .track', [0.5, 0.5], [-500, 0]);
  await page.mouse.up();
  expect(await reports()).toEqual([50]);
  const fillWidth = () =>
    page.$eval('#steps .track__value', (fill) => parseFloat((fill as HTMLElement).style.width));
  // Contrast is 50 at this point, an empty track, while the held press previews the middle. A
  // change of another setting must not wipe that preview; Escape must, which brings the width back
  // to 0.
  await drag('#steps .track', [0.5, 0.5]);
  await change(page, { sepia: 10 });
  expect(await fillWidth(), 'amid a change from outside').toBeCloseTo(50, 0);
  await press('Escape');
  await page.mouse.up();
  expect(await reports()).toEqual([]);
  expect(await fillWidth()).toBe(0);
});

describe('a colour', () => {
  const box = '#colors .color-picker__input';
  const shownText = () => page.$eval(box, (input) => (input as HTMLInputElement).value);
  const isOpen = async () => (await page.$('#colors .color-picker--focused')) !== null;

  async function type(text: string): Promise<void> {
    // Three clicks select the whole text, so that typing replaces it instead of adding to it.
    await page.click(box, { count: 3 });
    await page.keyboard.type(text);
  }

  test('typed', async () => {
    await change(page, { background: '#263a47' });
    await type(' red ');
    await press('Enter');
    expect(await reports()).toEqual(['#ff0000']);
    expect(await isOpen()).toBe(false);
    // A word that is no colour changes nothing: the last good colour is reported once more and
    // returns to the field.
    await type('reddish');
    await press('Enter');
    expect(await reports()).toEqual(['#ff0000']);
    expect(await shownText()).toBe('#ff0000');

    // A new value from outside must not overwrite half-typed text, or the remaining digits would
    // not complete #123456.
    await type('#12');
    await change(page, { background: '#0000ff' });
    await page.keyboard.type('3456');
    expect(await shownText(), 'amid a change from outside').toBe('#123456');
    // Leaving the field drops the typed text and shows #0000ff, the value that came from outside
    // meanwhile.
    await press('Tab', 'Tab');
    expect(await isOpen()).toBe(false);
    expect(await shownText(), 'left without Enter').toBe('#0000ff');
    expect(await reports()).toEqual([]);
  });

  test('picked', async () => {
    await change(page, { background: '#ff8000' });
    await page.click('#colors .color-picker__preview');
    const hueCursor = () =>
      page.$eval('.hsb-picker__hue-cursor', (it) => parseFloat((it as HTMLElement).style.top));
    const hueBefore = await hueCursor();
    // The hue of #ff8000 is 60 × 128 / 255 = 30.12 degrees, and 30.12 / 360 puts the cursor at
    // 8.37 percent.
    expect(hueBefore).toBeCloseTo(8.37, 1);
    // The left edge has no saturation, and half the height gives half the brightness, so all three
    // channels become 80 or 81, depending on pixel rounding.
    await drag('.hsb-picker__sb-container', [0.5, 0.5], [-30, 0], [-500, 0]);
    await expect.poll(shownText).toMatch(/^#(8[01])\1\1$/);
    expect(await reports()).toEqual([]);
    await page.mouse.up();
    expect(await reports()).toEqual([await shownText()]);
    expect(await hueCursor(), 'a grey has no hue of its own').toBe(hueBefore);

    // The top right corner is full saturation and brightness. It yields #ff8000 again only if the
    // hue outlived the grey.
    await drag('.hsb-picker__sb-container', [0.5, 0.5], [500, -500]);
    await page.mouse.up();
    expect(await reports()).toEqual(['#ff8000']);
    // Half of the hue strip is 180 degrees, which is cyan; the pattern leaves room for one step of
    // rounding in green.
    await drag('.hsb-picker__hue-container', [0.5, 0.5]);
    await page.mouse.up();
    expect(await reports()).toEqual([expect.stringMatching(/^#00f[ef]ff$/)]);

    expect(await isOpen(), 'presses inside').toBe(true);
    await page.mouse.click(5, 5);
    expect(await isOpen()).toBe(false);
    await page.click('#colors .color-picker__reset');
    expect(await reports()).toEqual(['#181a1b']);
  });

  test('or none', async () => {
    await change(page, { scrollbar: 'auto' });
    await page.focus('#colors .dropdown__selected');
    // Choosing the third entry from the keyboard reports a first colour straight away and opens
    // the picker for it.
    await press('Enter', 'ArrowDown', 'ArrowDown', 'Enter');
    expect(await reports()).toEqual(['#959799']);
    expect(await page.$('.color-dropdown__picker.color-picker--focused')).not.toBeNull();
    await page.focus('.color-dropdown .color-picker__reset');
    await press(' ');
    expect(await reports()).toEqual(['']);
  });
});

test('the hours of a day', async () => {
  // Settings hold the hour without a leading zero, the inputs show it with one, and reports drop
  // it again: 07:30 comes back as 7:30.
  await change(page, { hours: ['18:00', '9:00'] });
  const shown = () =>
    page.$$eval('.time-range-picker input', (inputs) => inputs.map(({ value }) => value));
  expect(await shown()).toEqual(['18:00', '09:00']);
  await page.focus('.time-range-picker input');
  // Emptying a part of the time leaves it incomplete, and an incomplete time is not reported.
  await press('Backspace');
  expect(await reports()).toEqual([]);
  await page.keyboard.type('0730AM');
  await press('Enter');
  // Typing fills the time part by part and may report on the way, so only the last report counts.
  expect((await reports()).at(-1)).toEqual(['7:30', '9:00']);
  expect(await shown()).toEqual(['07:30', '09:00']);
  await page.focus('.time-range-picker input:last-child');
  await press('Backspace');
  // A click elsewhere takes the focus away, upon which the incomplete time gives way to the last
  // good one.
  await page.click('h1');
  expect(await shown()).toEqual(['07:30', '09:00']);
});
