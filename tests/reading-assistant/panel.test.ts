/*
 * Uses the sample panel on phone and desktop screens and checks its layout, saving, menus,
 * keyboard control and dragging. Each test opens its own page with chosen stored values, acts
 * through taps, keys or the mouse, and then compares what is shown with what is stored. Sizes and
 * stored values often settle a little after the action, so many checks poll instead of looking
 * once.
 */
import type { Page } from 'puppeteer-core';
import { expect, test } from 'vitest';
import { resizeScreen, swipe, tap } from '../harness/phone-screen.ts';
import {
  getBox,
  inLayer,
  isShown,
  openPanelPage,
  readStored,
  tapOn,
  textOf,
  valueOf,
} from './panel-page.ts';

declare const module: typeof import('./sample-panel.ts');
/**
 * `openPanelPage` puts this on the page's window, so it can be called only inside `evaluate`.
 */
declare const togglePanel: () => void;

const panel = '#ao3-trans-settings-panel';
const key = '#setting-input-apikey';
const saveButton = `${key} ~ button`;
const service = '#setting-trans-engine';
const routes = '#setting-glossary-actions';
const menu = '.custom-dropdown-menu';
/**
 * Aims at the text of an entry, because a tap on its middle could hit the buttons for switching or
 * deleting that some entries hold.
 */
const entry = (value: string) => `${menu}.visible [data-value="${value}"] .item-text`;

const isGone = (page: Page, selector: string) =>
  page.waitForSelector(inLayer(selector), { hidden: true });

/**
 * Adds to what the field already holds. The tap puts the cursor somewhere in the text, hence the
 * jump to its end before typing.
 */
async function type(page: Page, text: string): Promise<void> {
  await tapOn(page, key);
  await page.waitForSelector(inLayer(`${key}:focus`), { visible: true });
  // Two quick taps select a word.
  await page.keyboard.press('End');
  await page.keyboard.type(text);
}

test('the panel and its menus are whole on every screen', async () => {
  // The page is wider than most of the screens below, so a panel that took its measure from the
  // page's width would stick out.
  const page = await openPanelPage({ body: '<div style="width: 600px">A wide page</div>' });
  const screens = [
    { width: 412, height: 915 },
    // With the keyboard on it.
    { width: 412, height: 480 },
    { width: 915, height: 412 },
    { width: 320, height: 568 },
  ];
  for (const { width, height } of screens) {
    await resizeScreen(page, width, height);
    // Whole means that no edge lies outside the screen. A panel at x 10 with a width of 300 ends
    // at 310 and fits into 320.
    const isWhole = async (selector: string) => {
      const { x, y, ...size } = await getBox(page, selector);
      return x >= 0 && y >= 0 && x + size.width <= width && y + size.height <= height;
    };
    await expect.poll(() => isWhole(panel)).toBe(true);
    for (const select of [service, routes]) {
      await tapOn(page, select);
      // Checked once without polling: a menu has to be in its place as soon as it is shown.
      expect(await isWhole(`${menu}.visible`), `${select} on ${width} × ${height}`).toBe(true);
      await page.keyboard.press('Escape');
      // The old menu has to be gone first, or the next round could measure it instead of the new
      // one.
      await isGone(page, menu);
    }
  }
});

test('in a wide window the panel is still whole when a section makes it longer', async () => {
  // Opened only after the resize, so that its first position is chosen for the wide window and
  // while it is still short. The section then adds to its height.
  const page = await openPanelPage({ isOpen: false });
  await resizeScreen(page, 1100, 620);
  await page.evaluate(() => togglePanel());
  await tapOn(page, routes);
  await tapOn(page, entry('local_manage'));
  await getBox(page, '#actions');
  const getBottom = async () => {
    const { y, height } = await getBox(page, panel);
    return y + height;
  };
  await expect.poll(getBottom).toBeLessThan(620);
});

test('a phone that shows the desktop site can be turned with the panel open', async () => {
  const page = await openPanelPage();
  // A fixed width of 980 in the viewport tag gives the layout of the desktop mode, in which a
  // pixel of the page is no longer one of the screen.
  await page.$eval('[name="viewport"]', (meta) => meta.setAttribute('content', 'width=980'));
  await page.waitForFunction(() => visualViewport!.width === 980);
  await resizeScreen(page, 915, 412);
  // Measured in the page's own pixels, like the box of the panel. The 412 passed to `resizeScreen`
  // would be the wrong unit here.
  const screen = await page.evaluate(() => visualViewport!.height);
  const getBottom = async () => {
    const { y, height } = await getBox(page, panel);
    return y + height;
  };
  await expect.poll(getBottom).toBeLessThan(screen);
});

// The field keeps its text between the steps and each adds one letter, so the stored list shows
// which way of leaving has saved: button, another service, Enter, Tab, leaving the page, and a tap
// beside the panel.
test('what somebody typed is saved, however they leave the field', async () => {
  const page = await openPanelPage();
  await type(page, 'a');
  await tapOn(page, saveButton);
  expect(await textOf(page, saveButton)).toBe('✓');
  // Typing on must not meet a button that still says "saved".
  await type(page, 'b');
  await tapOn(page, service);
  await tapOn(page, entry('deepseek_ai'));
  await type(page, 'c');
  await page.keyboard.press('Enter');
  expect(await textOf(page, saveButton)).toBe('✓');
  await type(page, 'd');
  // On a keyboard, past the button.
  await page.keyboard.press('Tab');
  await page.keyboard.press('Tab');
  await type(page, 'e');
  // The event is raised by hand, so the page stays and the test can go on typing.
  await page.evaluate(() => window.dispatchEvent(new Event('pagehide')));
  await type(page, 'f');
  await tap(page, { x: 20, y: 20 });
  expect(await isShown(page, panel)).toBe(false);
  // Six ways give six entries. A missing one would mean a lost text, a repeated one a double save.
  expect(await readStored(page, 'keys')).toEqual(['a', 'ab', 'abc', 'abcd', 'abcde', 'abcdef']);
});

test('a refused text is not shown as saved', async () => {
  const page = await openPanelPage();
  await type(page, 'refused');
  await tapOn(page, saveButton);
  // The label stays "保存" instead of turning into the tick that a successful save shows.
  expect(await textOf(page, saveButton)).toBe('保存');
});

test('a closed panel holds no keys, which the site could read', async () => {
  const page = await openPanelPage({ values: { keys: ['secret'] }, isOpen: false });
  // The key is in storage but not yet in the field. It is filled in when the panel opens and taken
  // out again when it closes.
  expect(await valueOf(page, key)).toBe('');
  await page.evaluate(() => togglePanel());
  expect(await valueOf(page, key)).toBe('secret');
  await tapOn(page, '.settings-panel-close-btn');
  expect(await valueOf(page, key)).toBe('');
  // Emptying the field on closing must not be taken for an edit and saved over the stored key.
  expect(await readStored(page, 'keys')).toEqual(['secret']);
});

test('the chosen section is there again with the next page', async () => {
  const page = await openPanelPage({ values: { ao3_glossary_last_action: 'local_manage' } });
  const areShown = async () => [
    await isShown(page, '#editable-section-local-manage'),
    await isShown(page, '#actions'),
  ];
  // Shown at once, without anybody having chosen the route on this page.
  expect(await areShown()).toEqual([true, true]);
  for (const [route, isSection] of [
    ['', false],
    ['local_manage', true],
  ] as const) {
    await tapOn(page, routes);
    await tapOn(page, entry(route));
    await expect.poll(areShown).toEqual([isSection, isSection]);
    // The empty route is stored as well, so a section that was closed stays closed on the next
    // page.
    expect(await readStored(page, 'ao3_glossary_last_action')).toBe(route);
  }
});

test('a menu chooses, switches, and deletes at the second press', async () => {
  const page = await openPanelPage({ values: { ao3_glossary_last_action: 'local_manage' } });
  const glossary = '#setting-local-glossary-select';
  const toggle = `${menu}.visible [data-value="long"] .toggle-btn`;
  await tapOn(page, glossary);
  // Switching keeps the menu open, which is why the next lines can look for the changed button in
  // the visible menu.
  await tapOn(page, toggle);
  await expect.poll(() => readStored(page, 'glossary_on')).toBe(false);
  expect(await page.$(inLayer(`${toggle}.is-disabled`))).not.toBeNull();
  // Only the menu closes.
  await tap(page, { x: 20, y: 20 });
  await isGone(page, menu);
  expect(await isShown(page, panel)).toBe(true);
  await tapOn(page, glossary);
  // Opened anew, the menu must show the switched state from storage, not the one it had at first.
  await getBox(page, `${toggle}.is-disabled`);
  await page.keyboard.press('Escape');
  await isGone(page, menu);

  await tapOn(page, service);
  const bin = (value: string) => `${menu}.visible [data-value="${value}"] .delete-btn`;
  // Pressing another bin withdraws the first one's question. The third tap is thus a first press
  // again, and nothing has been deleted after three.
  await tapOn(page, bin('custom_1'));
  await tapOn(page, bin('custom_2'));
  await tapOn(page, bin('custom_1'));
  expect(await readStored(page, 'deleted')).toBeUndefined();
  // Another tap would be the second of a double tap.
  await page.focus(inLayer(bin('custom_1')));
  // The second press on the same bin, which now deletes the service and closes the menu.
  await page.keyboard.press('Enter');
  await expect.poll(() => readStored(page, 'deleted')).toBe('custom_1');
  await isGone(page, menu);

  // From here on the keyboard alone is used: the space bar opens the menu, arrows move within it,
  // and Enter takes the entry.
  await page.focus(inLayer(service));
  await page.keyboard.press(' ');
  await getBox(page, `${menu}.visible`);
  await page.keyboard.press('ArrowUp');
  await page.keyboard.press('Enter');
  await expect.poll(() => readStored(page, 'service')).toBe('google_translate');
  await page.keyboard.press('ArrowDown');
  await getBox(page, `${menu}.visible`);
  // Jumps to the last entry, whose value is "11".
  await page.keyboard.press('End');
  await page.keyboard.press('Enter');
  await expect.poll(() => readStored(page, 'service')).toBe('11');
  // In a closed select, the browser takes another entry at once.
  for (const choosingKey of ['PageUp', 'd'] as const) {
    // Either key must open the menu and leave the value alone until an entry is confirmed. Escape
    // then closes it with nothing chosen.
    await page.keyboard.press(choosingKey);
    await getBox(page, `${menu}.visible`);
    expect(await readStored(page, 'service')).toBe('11');
    await page.keyboard.press('Escape');
    await isGone(page, menu);
  }
});

test('a press beside a menu closes only the menu, also where a dark theme filters the layer', async () => {
  // A filter makes the host the containing block for fixed elements inside it, so a surface meant
  // to cover the screen may cover just the host. A press beside the menu must be noticed all the
  // same.
  const body = '<style>#yarrowen-host { filter: invert(1) }</style><p>A line of the page</p>';
  const page = await openPanelPage({ body });
  await tapOn(page, service);
  await getBox(page, `${menu}.visible`);
  await tap(page, { x: 20, y: 20 });
  await isGone(page, menu);
  expect(await isShown(page, panel)).toBe(true);
});

test('another page’s changes wait until nobody is typing', async () => {
  const page = await openPanelPage();
  // The text is left unsaved with the focus in the field, the state in which new values must wait.
  await type(page, 'mine');
  await page.evaluate(() => {
    GM_setValue('service', 'google_translate');
    document.dispatchEvent(new CustomEvent('ao3-panel-state-sync'));
    // Before this frame is drawn, an idle panel would have read the values.
    return new Promise(requestAnimationFrame);
  });
  expect(await valueOf(page, key)).toBe('mine');
  // Even the select, which nobody is editing, keeps its old value, so the panel is not renewed in
  // parts.
  expect(await valueOf(page, service)).toBe('deepseek_ai');
  // Saving ends the editing, and the change that was held back may now appear.
  await page.keyboard.press('Enter');
  await expect.poll(() => valueOf(page, service)).toBe('google_translate');
});

test('a finger on the panel never moves the page', async () => {
  const page = await openPanelPage();
  const header = await getBox(page, '.settings-panel-header');
  const body = await getBox(page, '.settings-panel-body');
  for (const { x, y } of [header, body]) {
    // The finger moves up by 90 pixels in growing steps. The page's sixty lines give it something
    // to scroll, so a swipe that got through would show in `scrollY`.
    const steps = [0, 10, 30, 60, 90].map((way) => ({ x: x + 100, y: y + 20 - way }));
    await swipe(page, steps);
  }
  // A notice lies above the panel, which stays open when it is touched.
  await page.evaluate(() => module.showNotice({ text: 'A notice' }));
  await tap(page, { x: 206, y: 880 });
  expect(await isShown(page, panel)).toBe(true);
  expect(await page.evaluate(() => scrollY)).toBe(0);
});

test('on a wide screen the panel is dragged by its header', async () => {
  const page = await openPanelPage();
  await resizeScreen(page, 1000, 800);
  // The width of 300 shows that the layout for wide screens has taken over. A position read
  // earlier would be out of date.
  await expect.poll(async () => (await getBox(page, panel)).width).toBe(300);
  const { x, y } = await getBox(page, panel);
  // The press starts 20 pixels below the panel's top and ends at y 5, so the panel moves 100 to
  // the right and its top would come to lie at 5 − 20 = −15, above the window.
  const drag = async (button: 'left' | 'right') => {
    await page.mouse.move(x + 150, y + 20);
    await page.mouse.down({ button });
    await page.mouse.move(x + 250, 5, { steps: 3 });
    await page.mouse.up({ button });
  };
  // The browser's own menu would keep the end of the press to itself, and stay open for other tests.
  await page.evaluate(() =>
    window.addEventListener('contextmenu', (event) => event.preventDefault(), true),
  );
  await drag('right');
  // The right button must not drag, so the panel is where it was.
  expect(await getBox(page, panel)).toMatchObject({ x, y });
  await drag('left');
  // It comes back whole; what is remembered is where it was dropped.
  expect(await getBox(page, panel)).toMatchObject({ x: x + 100, y: 10 });
  expect(await readStored(page, 'ao3_panel_position')).toMatchObject({ x: x + 100 });
  // The header's middle after the drag: the panel begins at x + 100 and is 300 wide, which gives x
  // + 250. A double click there switches the mode.
  await page.mouse.click(x + 250, 30, { count: 2 });
  expect(await readStored(page, 'mode')).toBe('full_page');
});
