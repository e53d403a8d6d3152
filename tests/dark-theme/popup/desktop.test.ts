/*
 * Drives the popup in its desktop layout against a real page, and checks settings, focus, drawers,
 * news and the states without data. One page and one popup are opened for the whole file and
 * shared by nearly all tests; before each, the settings start afresh and the first tab is chosen.
 * A test that pushes special data, resizes the popup or opens a drawer therefore has to undo this
 * for those that follow. Results are read from three places: the popup's text, the stored settings
 * and the engine at work in the page.
 */
import type { ClickOptions, Page } from 'puppeteer-core';
import { beforeAll, beforeEach, expect, test } from 'vitest';
import { HOMEPAGE_URL } from '../../../extensions/dark-theme/shared/build-constants.ts';
import { DEFAULT_THEME } from '../../../extensions/dark-theme/shared/settings.ts';
import type { SettingsRecord } from '../../../extensions/dark-theme/shared/settings.ts';
import { auditPage } from '../../harness/audit.ts';
import { blankPage } from '../../harness/build.ts';
import {
  answer,
  evaluateInBackground,
  loadModule,
  openExtensionPage,
  openPage,
} from '../../harness/index.ts';
import { afterUse, evaluateInBrowserWindow, setPreference } from '../../harness/session.ts';
import { changeSettings, getData, startWithSettings } from '../ask-background.ts';
import { engineOf } from '../engine-of.ts';
import { openPopup, pushData, showNews, textOf } from './open-popup.ts';

let page: Page;
let popup: Page;

/** What still moves would be missed. */
async function click(selector: string, options?: ClickOptions): Promise<void> {
  // allSettled is used because the finished promise of an animation that is cancelled rejects,
  // which must not fail the click.
  await popup.evaluate(() =>
    Promise.allSettled(document.getAnimations().map(({ finished }) => finished)),
  );
  await popup.click(selector, options);
}

const text = (selector: string) => textOf(popup, selector);
const settings = async (): Promise<SettingsRecord> => (await getData()).settings;
const focused = () => popup.evaluate(() => document.activeElement!.textContent);
/**
 * Tabs count from 1 here, as nth-child does.
 */
const openTab = (index: number) => click(`.tab-panel__button:nth-child(${index})`);
const siteButton = '.header__site-toggle .header__more-settings-button';
const automationButton = '.header__app-toggle .header__more-settings-button';

beforeAll(async () => {
  answer('letters.example.com/', { body: '<!doctype html><p>Text' });
  // The page is opened before the popup, so that it is the tab which the popup is about.
  page = await openPage('letters.example.com');
  popup = await openPopup();
});

beforeEach(async () => {
  await startWithSettings();
  await openTab(1);
});

test('a site gets a theme of its own, which the controls then change', async () => {
  // One step is 5, so the brightness goes from 100 to 105.
  await click('[aria-label="Brightness +"]');
  await expect.poll(async () => (await settings()).theme.brightness).toBe(105);
  await click('.filter-settings .custom-settings-toggle');
  await expect.poll(() => popup.$('.custom-settings-toggle--checked')).not.toBeNull();
  await click('.mode-toggle [aria-label=Light]');
  const ownTheme = async () =>
    (await settings()).customThemes.find(({ url }) => url[0] === 'letters.example.com')?.theme;
  // The site's own theme starts as a copy of the general one, hence the 105. Light is then set in
  // the copy alone, and the general mode stays 1.
  await expect.poll(ownTheme).toMatchObject({ brightness: 105, mode: 0 });
  expect((await settings()).theme.mode).toBe(1);
  // The second click on the toggle drops the site's theme altogether.
  await click('.filter-settings .custom-settings-toggle');
  await expect.poll(ownTheme).toBeUndefined();
});

test('a dark site that is switched on by hand no longer counts as left alone', async () => {
  const { activeTab } = await getData();
  // The test page is not dark, so the detection is put into the data that the popup receives.
  await pushData({ activeTab: { ...activeTab, isDarkThemeDetected: true } });
  await expect.poll(() => text(siteButton)).toBe('Dark theme detected');
  // Naming the site in enabledFor is what being switched on by hand amounts to. With the same
  // detection the button must then go back to its usual label.
  await changeSettings({ enabledFor: ['letters.example.com'] });
  const { settings: changed } = await getData();
  await pushData({ activeTab: { ...activeTab, isDarkThemeDetected: true }, settings: changed });
  await expect.poll(() => text(siteButton)).toBe('Configure website toggling');
});

test('a slip of the finger takes no site off the list', async () => {
  // The second entry is an expression, in which two dots in a row are fine; the same dots in a
  // plain host name are the slip that is tried below.
  await changeSettings({ disabledFor: ['a.example', '/a..b/'] });
  await openTab(2);
  const box = (index: number) => `.text-list div > :nth-child(${index}) > .text-list__textbox`;
  const type = async (index: number, entry: string) => {
    await click(box(index), { count: 3 });
    await popup.keyboard.type(entry);
    await popup.keyboard.press('Enter');
  };
  const valueOf = (index: number) =>
    popup.$eval(box(index), (it) => (it as HTMLInputElement).value);
  await expect.poll(() => valueOf(2)).toBe('/a..b/');

  await type(1, 'a..example');
  // Leaving the row puts the old entry back, since a..example was not accepted.
  await popup.keyboard.press('Tab');
  await expect.poll(() => valueOf(1)).toBe('a.example');
  // Row 3 is the empty one after the two sites, so this adds an entry instead of changing one.
  await type(3, 'b.example/path');
  await expect
    .poll(async () => (await settings()).disabledFor)
    .toEqual(['a.example', '/a..b/', 'b.example/path']);
});

test('the drawers hold what switches the extension, and take and return the focus', async () => {
  await popup.focus(automationButton);
  await popup.keyboard.press('Enter');
  // A drawer opened by keyboard puts the focus on its close button.
  expect(await focused()).toBe('✕');

  // A decimal comma is understood as well as a point.
  await popup.type('.header__more-settings__location__latitude', '48,85\n');
  await expect.poll(async () => (await settings()).location.latitude).toBe(48.85);
  await click('.header__more-settings__system-dark-mode__button');
  // The system is light here, so automation by the system turns the theme off, and the page loses
  // its engine.
  await expect.poll(() => text(automationButton)).toBe('Auto (the system is light)');
  await expect.poll(() => engineOf(page)).toBeUndefined();
  // Switching on by hand ends the automation, which the label shows, and brings the engine back.
  await click('.header__app-toggle .toggle__on');
  await expect.poll(() => text(automationButton)).toBe('Configure automation');
  await expect.poll(() => engineOf(page)).toBe('filter');

  await popup.focus('.header__more-toggle-settings .close-button');
  await popup.keyboard.press('Escape');
  // The focus returns to the button that opened the drawer, whose label has changed in the
  // meantime.
  expect(await focused()).toBe('Configure automation');
  await click(siteButton);
  await click('.header__more-settings__enabled-by-default__button');
  await expect.poll(async () => (await settings()).enabledByDefault).toBe(false);
  await popup.keyboard.press('Escape');
});

test('a double click on the cross of a drawer hits nothing below it', async () => {
  await openTab(1);
  await click(siteButton);
  // The first click closes the drawer, so the second meets whatever lies beneath. Were it let
  // through, it could switch to another tab; Filter has to stay active.
  await click('.header__more-site-settings .close-button', { count: 2 });
  expect(await text('.tab-panel__button--active')).toBe('Filter');
});

test('a new shortcut shows wherever its command stands', async () => {
  // The reset is registered before anything is changed, so the shortcut is restored even when an
  // expectation fails halfway.
  afterUse(() => evaluateInBackground('noctilumen', () => browser.commands.reset('addSite')));
  await click(siteButton);
  await click('.header__more-site-settings .shortcut');
  // The modifiers stay down while Y is pressed, so that the three keys arrive as one combination.
  await popup.keyboard.down('Alt');
  await popup.keyboard.down('Shift');
  await popup.keyboard.press('KeyY');
  await popup.keyboard.up('Shift');
  await popup.keyboard.up('Alt');
  await expect.poll(() => text('.header__more-site-settings .shortcut')).toBe('Alt+Shift+Y');
  await click('.header__more-site-settings .close-button');
  expect(await text('.site-list-settings__shortcut')).toBe('Add site to list: Alt+Shift+Y');
});

test('a scheme chosen by hand ends the automation, not the theme', async () => {
  const automation = { enabled: true, mode: 'system', behavior: 'Scheme' } as const;
  // Starts switched off but with automation that chooses just the scheme. The light system then
  // shows as the scheme Light, and choosing Dark ends the automation while the theme goes on
  // working.
  await changeSettings({ enabled: false, automation });
  await expect.poll(() => text(automationButton)).toBe('Auto (the system is light)');
  await expect.poll(() => text('.mode-toggle .toggle__btn--active')).toBe('Light');
  await click('.mode-toggle [aria-label=Dark]');
  await expect.poll(() => text(automationButton)).toBe('Configure automation');
  expect(await text('.mode-toggle .toggle__btn--active')).toBe('Dark');
  expect(await engineOf(page)).toBe('filter');
});

test('a panel that is too low scrolls', async () => {
  await popup.setViewport({ width: 272, height: 300 });
  // The wheel acts on what is under the pointer, so the pointer has to be over the popup first.
  await popup.mouse.move(100, 10);
  await popup.mouse.wheel({ deltaY: 300 });
  await expect.poll(() => popup.evaluate(() => scrollY)).toBeGreaterThan(0);
  // The popup is shared, so the size that was forced on it is lifted again.
  await popup.setViewport(null);
});

test('a font that is chosen is used, and the engines can be switched', async () => {
  await openTab(3);
  await click('.select__expand');
  await click('.select__option[data=cursive]');
  await click('.engine-switch [role=radio]:nth-of-type(5)');
  // Choosing a font also turns on useFont; the fifth radio button stands for the static engine.
  await expect
    .poll(async () => (await settings()).theme)
    .toMatchObject({ useFont: true, fontFamily: 'cursive', engine: 'staticTheme' });
  await expect.poll(() => engineOf(page)).toBe('static');
});

test('unread news slide in once, without taking the focus', async () => {
  await popup.focus(siteButton);
  const before = await focused();
  await showNews({ id: 'a' }, { id: 'b' }, { id: 'c' });
  // The badge counts all three unread items, while the panel that slides in shows only two.
  expect(await popup.$eval('.news-button', (it) => it.getAttribute('data-count'))).toBe('3');
  await popup.waitForSelector('.news--expanded');
  expect(await focused()).toBe(before);
  expect(await popup.$$eval('.news__event', (items) => items.length)).toBe(2);
  await popup.keyboard.press('Escape');
  // The item a has been shown already, so it must not open the panel a second time.
  await showNews({ id: 'a' });
  expect(await popup.$('.news--expanded')).toBeNull();
  await click('.news-button:last-child');
  // Opened by a click, the news do take the focus, unlike when they slide in by themselves.
  expect(await focused()).toBe('✕');
  await popup.keyboard.press('Escape');
});

test('the preview swaps the layouts', async () => {
  // The order matters: ending with false leaves the usual layout to the tests that follow.
  for (const previewNewDesign of [true, false]) {
    await changeSettings({ previewNewDesign });
    const [shown, gone] = previewNewDesign
      ? ['.page-viewer', '.header']
      : ['.header', '.page-viewer'];
    await popup.waitForSelector(shown);
    expect(await popup.$(gone)).toBeNull();
    expect(await popup.$eval(':root', (it) => it.matches('.preview'))).toBe(previewNewDesign);
  }
});

test('a link opens a tab and closes the popup', async () => {
  // Counts the tabs of the homepage and closes them in the same go, so none is left behind. A
  // second call would find nothing, which is fine because the poll stops at the first 1.
  const countTabs = () =>
    evaluateInBackground(
      'noctilumen',
      async (url) => {
        const tabs = await browser.tabs.query({ url });
        await browser.tabs.remove(tabs.map(({ id }) => id!));
        return tabs.length;
      },
      `${HOMEPAGE_URL}/*`,
    );
  // The right button must neither open the link this way nor close the popup.
  await click('.footer-help-link', { button: 'right' });
  expect(await popup.$('[data-closed]')).toBeNull();
  await click('.footer-help-link');
  await expect.poll(countTabs).toBe(1);
  expect(await popup.$('[data-closed]')).not.toBeNull();
});

test('without data the popup says so after a while', async () => {
  // The popup first shows that it is loading and turns to an error only if this lasts.
  await pushData({ isReady: false });
  expect(await text('.loader')).toBe('Loading, please wait');
  await expect.poll(() => text('.loader')).toContain('error has occured');
  // Complete data brings the header back, which later tests need.
  await pushData({});
  await popup.waitForSelector('.header');
});

test('the panel keeps its width while there is no data', async () => {
  // The browser otherwise opens a popup only upon a user's action, and here the background asks
  // for it.
  await setPreference('extensions.openPopupWithoutUserGesture.enabled', true);
  await page.bringToFront();
  // The browser opens none while another is open, such as one that tells of a new extension.
  const hidePanels = () =>
    evaluateInBrowserWindow(`document.querySelectorAll('panel').forEach((it) => it.hidePopup())`);
  const open = async () => {
    await hidePanels();
    // A refusal is turned into its text instead of thrown, so the poll can compare it with open
    // and try again.
    return evaluateInBackground('noctilumen', () =>
      browser.browserAction.openPopup().then(() => 'open', String),
    );
  };
  await expect.poll(open).toBe('open');
  const panel = `document.getElementById('customizationui-widget-panel')`;
  afterUse(hidePanels);
  const size = () =>
    evaluateInBrowserWindow(`{
      const { width, height } = ${panel}.querySelector('browser').getBoundingClientRect();
      [width, height].join(' × ');
    }`);
  await expect.poll(size).toBe('272 × 544');
  await pushData({ isReady: false });
  // Only the height may shrink, from 544 to 480. The width of 272 has to hold although the usual
  // content is gone.
  await expect.poll(size).toBe('272 × 480');
  await pushData({});
});

test('a popup that gets no data at all says so at once', async () => {
  // A page of its own is used, since connect has to be broken before the popup's module is loaded,
  // which the shared popup already has.
  const broken = await openExtensionPage('noctilumen', blankPage, { background: true });
  await broken.evaluate(() => {
    browser.runtime.connect = () => {
      throw new Error('On purpose');
    };
  });
  await loadModule(broken, 'extensions/dark-theme/ui/popup/index.ts');
  await expect.poll(() => textOf(broken, 'body')).toContain('error has occured');
});

test('every tab and drawer serves everybody', async () => {
  await changeSettings({ theme: { ...DEFAULT_THEME, engine: 'staticTheme' } });
  for (const index of [1, 2, 3]) {
    await openTab(index);
    expect(await auditPage(popup, 'body')).toEqual([]);
  }
  for (const opener of [siteButton, automationButton, '.news-button:last-child']) {
    await click(opener);
    expect(await auditPage(popup, 'body')).toEqual([]);
    // Each drawer is closed before the next opener is clicked, as the button could lie beneath it.
    await popup.keyboard.press('Escape');
  }
});
