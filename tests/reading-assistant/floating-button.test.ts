/*
 * Drags, taps and turns a phone-sized page to check where the floating button stands, what a touch
 * on it does and how it follows the stored settings. Storage is emptied before a test, since the
 * place of a dropped button outlives the page. Settings a test adds before openWork are there when
 * the page starts, those added later reach it while it runs. Places are mostly polled, because the
 * button moves some time after a touch, a resize or a change in storage.
 */
import type { Page } from 'puppeteer-core';
import { beforeEach, expect, test } from 'vitest';
import { openPage, tryAgain } from '../harness/index.ts';
import { resizeScreen, swipe, tap, tapTwice, useMetaViewport } from '../harness/phone-screen.ts';
import { addToStorage, replaceStorage } from './extension-storage.ts';
import { getBox, isShown } from './panel-page.ts';

const button = '#ao3-trans-fab';
const panel = '#ao3-trans-settings-panel';
/** On the half of the button that a new reader sees, but not on the desktop's scroll bar. */
const firstPlace = { x: 394, y: 686 };

beforeEach(() => replaceStorage());

async function openWork(): Promise<Page> {
  const page = await openPage('https://archiveofourown.org/works/1002', { phone: true });
  await useMetaViewport(page);
  // Puppeteer would otherwise wait 30 seconds for an element that does not come.
  page.setDefaultTimeout(5000);
  await getBox(page, button);
  return page;
}

/**
 * The top left corner, rounded because a box can lie at fractions of a pixel while the tests
 * compare whole numbers.
 */
async function getPlace(page: Page): Promise<number[]> {
  const { x, y } = await getBox(page, button);
  return [x, y].map(Math.round);
}

const isOpen = (page: Page) => isShown(page, panel);

test('the button stays where it is dropped, and in reach on every screen', async () => {
  const page = await openWork();
  // On a screen 412 pixels wide, 391 leaves 21 pixels of the button in view.
  expect(await getPlace(page)).toEqual([391, 665]);
  // The finger goes from 394 to 203 and from 686 to 421, so the button moves by -191 and -265:
  // from 391, 665 to 200, 400.
  await swipe(page, [firstPlace, { x: 300, y: 500 }, { x: 203, y: 421 }]);
  await expect.poll(() => getPlace(page)).toEqual([200, 400]);
  // To the left edge, of which a finger comes only so near.
  await swipe(page, [
    { x: 221, y: 421 },
    { x: 100, y: 600 },
    { x: 30, y: 721 },
  ]);
  // The finger alone would bring the button to 200 - 191 = 9. So near the edge it goes on to -21,
  // partly out of view.
  await expect.poll(() => getPlace(page)).toEqual([-21, 700]);

  // A screen 412 high has no room for a button at 700, so it moves up and in. Finding it at -21,
  // 700 after both turns shows that the makeshift place does not replace the chosen one.
  for (let turn = 0; turn < 2; turn++) {
    await resizeScreen(page, 915, 412);
    await expect.poll(() => getPlace(page)).toEqual([16, 354]);
    await resizeScreen(page, 412, 915);
    await expect.poll(() => getPlace(page)).toEqual([-21, 700]);
  }
  await page.reload();
  expect(await getPlace(page)).toEqual([-21, 700]);
});

test('the button makes room for another app beside the browser, not for a keyboard', async () => {
  const page = await openWork();
  await resizeScreen(page, 412, 500);
  await expect.poll(() => getPlace(page)).toEqual([391, 354]);
  await resizeScreen(page, 412, 915);
  await expect.poll(() => getPlace(page)).toEqual([391, 665]);
  // The same loss of height as before, but now with a text field in focus, which is how the page
  // can tell a keyboard from another app.
  await page.focus('#site_search');
  await resizeScreen(page, 412, 500);
  // Longer than the pause after which the button follows a resize.
  await page.evaluate(() => new Promise((resolve) => setTimeout(resolve, 300)));
  expect(await getPlace(page)).toEqual([391, 665]);
});

test('a button behind the right edge stays there when the phone is turned', async () => {
  const page = await openWork();
  // The finger ends at the x where it began, so the button is back at 391, and at 665 - 465 = 200,
  // a height that fits the phone held either way.
  await swipe(page, [firstPlace, { x: 380, y: 400 }, { x: 394, y: 221 }]);
  await expect.poll(() => getPlace(page)).toEqual([391, 200]);
  await resizeScreen(page, 915, 412);
  // 915 - 21 = 894, so as much of the button is in view as before the turn.
  await expect.poll(() => getPlace(page)).toEqual([894, 200]);
  await page.reload();
  expect(await getPlace(page)).toEqual([894, 200]);
  await resizeScreen(page, 412, 915);
  await expect.poll(() => getPlace(page)).toEqual([391, 200]);
});

test('a tap and a long press open the panel, and the button retracts after it', async () => {
  const page = await openWork();
  // One touch is a tap. Sixty at the same point keep the finger down without moving it, which
  // makes a long press.
  const gestures = [1, 60].map((length) => Array.from({ length }, () => firstPlace));
  for (const touches of gestures) {
    await swipe(page, touches);
    await expect.poll(() => isOpen(page)).toBe(true);
    await expect.poll(() => getPlace(page)).toEqual([360, 665]);
    await tap(page, { x: 20, y: 20 });
    await expect.poll(() => isOpen(page)).toBe(false);
    await expect.poll(() => getPlace(page)).toEqual([391, 665]);
  }
});

test('a hasty second tap does not close what the first has opened', async () => {
  const page = await openWork();
  await tapTwice(page, firstPlace);
  // Not polled, since a poll could catch the panel open for a moment before the second tap closed
  // it.
  expect(await isOpen(page)).toBe(true);
});

test('two taps do what the reader has set for them', async () => {
  // A single tap does nothing here, so an open panel can only come from the pair.
  const unit = { click: 'none', double_click: 'toggle_panel' };
  await addToStorage({ ao3_fab_actions: { unit } });
  const page = await openWork();
  await tapTwice(page, firstPlace);
  await expect.poll(() => isOpen(page)).toBe(true);
});

const readCommands = (page: Page) =>
  page.$$eval('#footer details button', (buttons) => buttons.map(({ textContent }) => textContent));

test('the commands in the footer hide the button and bring it back', async () => {
  const page = await openWork();
  const getCommands = () => readCommands(page);
  // A label that is not in the footer is passed over in silence; the poll that follows then fails.
  const choose = (command: string) =>
    page.$$eval(
      '#footer details button',
      (buttons, label) => buttons.find(({ textContent }) => textContent === label)?.click(),
      command,
    );
  const isButtonShown = () => isShown(page, button);

  expect(await getCommands()).toEqual([
    '禁用界面翻译',
    '隐藏悬浮按钮',
    '隐藏状态指示',
    '打开设置面板',
  ]);
  await choose('打开设置面板');
  await expect.poll(getCommands).toContain('关闭设置面板');
  await choose('隐藏悬浮按钮');
  await expect.poll(isButtonShown).toBe(false);
  await page.reload();
  expect(await isButtonShown()).toBe(false);
  await choose('显示悬浮按钮');
  await expect.poll(isButtonShown).toBe(true);
  expect(await getPlace(page)).toEqual([391, 665]);
});

test(
  'the button follows other pages, and what has changed before the reader comes back',
  tryAgain,
  async () => {
    const page = await openWork();
    const isLightShown = () => isShown(page, '#ao3-fab-status-light');
    await addToStorage({ ao3_fab_position: { x: 200, y: 400 } });
    await expect.poll(() => getPlace(page)).toEqual([200, 400]);
    expect(await isLightShown()).toBe(false);
    await addToStorage({ ao3_translation_mode: 'full_page' });
    await expect.poll(isLightShown).toBe(true);

    // The mark lives on this one document. It is still there after going back only if the browser
    // kept the page instead of loading it again.
    await page.evaluate(() => Object.assign(window, { isSamePage: true }));
    await page.goto('https://archiveofourown.org/works/1001');
    // Stored while the first page is out of sight, so that page has to catch up with both values
    // when it returns.
    await addToStorage({ ao3_fab_position: { x: 100, y: 300 }, show_status_light: false });
    await page.evaluate(() => history.back());
    await expect.poll(() => page.evaluate(() => 'isSamePage' in window)).toBe(true);
    await expect.poll(() => getPlace(page)).toEqual([100, 300]);
    await expect.poll(isLightShown).toBe(false);
    await addToStorage({ show_fab: false });
    await expect.poll(() => isShown(page, button)).toBe(false);
    expect(await readCommands(page)).toContain('显示悬浮按钮');
  },
);
