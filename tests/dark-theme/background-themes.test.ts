/*
 * Follows the background's decisions all the way to the pages: which engine a page and its frames
 * get, and how open pages keep up with switches, site lists, dark pages, navigation and a
 * reinstalled extension. Tests change the settings or send a message, then poll the mode that
 * engineOf finds in a document, as the news reaches pages with a delay. The active tab matters: a
 * site toggle works on the page opened last, so the order of opening is part of a test. Some tests
 * also read the browser's console, to see whether the background wrote to pages that are gone.
 */
import { beforeEach, expect, inject, test } from 'vitest';
import type { ThemeEngine } from '../../extensions/dark-theme/shared/settings.ts';
import { installExtensions, uninstallExtensions } from '../../tools/firefox.ts';
import { answer, evaluateInBackground, openPage } from '../harness/index.ts';
import { evaluateInBrowserWindow, getBrowser } from '../harness/session.ts';
import {
  askBackground,
  changeSettings,
  getData,
  setTheme,
  startWithSettings,
} from './ask-background.ts';
import { engineOf } from './engine-of.ts';

// Gives one site a frame of its own origin and the other none. A test that needs another body
// answers anew before it opens the page.
beforeEach(() => {
  answer('one.example.com/', { body: '<p>One</p><iframe src="/inner"></iframe>' });
  answer('one.example.com/inner', { body: '<p>Inner</p>' });
  answer('two.example.com/', { body: '<p>Two</p>' });
});

test.each<[ThemeEngine, string]>([
  ['cssFilter', 'filter'],
  ['svgFilter', 'filter'],
  ['staticTheme', 'static'],
])('engine "%s" themes a page', async (engine, mode) => {
  await startWithSettings();
  await setTheme({ engine });
  const page = await openPage('two.example.com/');
  await expect.poll(() => engineOf(page)).toBe(mode);
});

/**
 * The toolbar button belongs to the browser's window, so its icon can be read there, from the
 * button's inline style.
 */
const getIcon = () =>
  evaluateInBrowserWindow(
    `document.querySelector('[id$="noctilumen_quillmere-BAP"]').style.cssText`,
  );

test('all frames and the toolbar follow the switch', async () => {
  await startWithSettings();
  const page = await openPage('one.example.com/');
  await expect.poll(() => engineOf(page)).toBe('filter');
  // The first entry of frames() is the page itself, the second its inner frame.
  await expect.poll(() => engineOf(page.frames()[1]!)).toBe('filter');
  expect(await getIcon()).not.toContain('nx_active_light');
  await changeSettings({ enabled: false });
  await expect.poll(() => engineOf(page)).toBeUndefined();
  await expect.poll(() => engineOf(page.frames()[1]!)).toBeUndefined();
  await expect.poll(getIcon).toContain('nx_active_light');
});

test('a page that Back brings back has missed nothing, nor have its frames', async () => {
  await startWithSettings();
  const page = await openPage('one.example.com/');
  await expect.poll(() => engineOf(page.frames()[1]!)).toBe('filter');
  await page.goto('https://two.example.com/');
  // Changed while the page is out of sight in the history, so it can't take part at that moment
  // and has to catch up on its return.
  await changeSettings({ disabledFor: ['one.example.com'] });

  await page.evaluate(() => history.back());
  await expect.poll(() => page.evaluate(() => location.host)).toBe('one.example.com');
  // Reads both documents in one call from inside the page, which works because the frame has the
  // same origin. The result has the page first, as in ['filter', 'filter'].
  const getEngines = () =>
    page.evaluate(() =>
      [document, frames[0]!.document].map((shown) => shown.documentElement.dataset.noctilumenMode),
    );
  await expect.poll(getEngines).toEqual([undefined, undefined]);
  // Catching up once isn't enough: this second change shows that the returned page and its frame
  // are still reached by later ones.
  await changeSettings({ disabledFor: [] });
  await expect.poll(getEngines).toEqual(['filter', 'filter']);
});

test('the site toggle changes the pages of its site', async () => {
  await startWithSettings();
  // Opened first, so that the page opened after it is the active one that the toggle works on.
  const other = await openPage('two.example.com/');
  const page = await openPage('one.example.com/');
  await expect.poll(() => engineOf(page)).toBe('filter');
  await askBackground({ type: 'ui-bg-toggle-active-tab', data: {} });
  await expect.poll(() => engineOf(page)).toBeUndefined();
  // Can be checked without polling, because the other page had its change by then and this one
  // must simply have stayed as it was.
  expect(await engineOf(other)).toBe('filter');
  expect((await getData()).settings.disabledFor).toEqual(['one.example.com']);

  await askBackground({ type: 'ui-bg-toggle-active-tab', data: {} });
  await expect.poll(() => engineOf(page)).toBe('filter');
});

test('a site list that changes during a site toggle keeps both changes', async () => {
  await startWithSettings();
  const page = await openPage('one.example.com/');
  await expect.poll(() => engineOf(page)).toBe('filter');
  // Sends the toggle and the new list from one script without waiting in between, so the two
  // overlap in the background.
  await evaluateInBackground('noctilumen', () => {
    const data = { disabledFor: ['two.example.com'] };
    void browser.runtime.sendMessage({ type: 'ui-bg-toggle-active-tab', data: {} });
    return browser.runtime.sendMessage({ type: 'ui-bg-change-settings', data });
  });
  await expect.poll(() => engineOf(page)).toBeUndefined();
  const { disabledFor } = (await getData()).settings;
  // Both sites must be there. A toggle working from the old list would leave one.example.com
  // alone, and a change that overwrote the toggle would leave two.example.com alone.
  expect(disabledFor).toEqual(['two.example.com', 'one.example.com']);
});

test('a dark page is left alone with all its frames, until the user asks for a theme', async () => {
  const style = '<style>html { background: #111; color: #eee }</style>';
  answer('one.example.com/', { body: `${style}<p>One</p><iframe src="/inner"></iframe>` });
  await startWithSettings();
  const page = await openPage('one.example.com/');
  // Detection has to be finished first. A missing mode could otherwise just mean that the theme
  // hasn't arrived yet.
  await expect
    .poll(async () => (await getData()).activeTab)
    .toMatchObject({ isInjected: true, isDarkThemeDetected: true });
  await expect.poll(() => engineOf(page)).toBeUndefined();
  await expect.poll(() => engineOf(page.frames()[1]!)).toBeUndefined();

  await askBackground({ type: 'ui-bg-toggle-active-tab', data: {} });
  await expect.poll(() => engineOf(page)).toBe('filter');
  // The frame's new document has to get the theme as well, so the user's wish must outlast the
  // document it was made for.
  await page.evaluate(() => frames[0]!.location.reload());
  await expect.poll(() => engineOf(page.frames()[1]!)).toBe('filter');
});

test('the site toggle switches a page off that has a light theme beside its dark one', async () => {
  const style = '<style>.night { background: #111; color: #eee }</style>';
  answer('one.example.com/', { body: `<html class="night">${style}<p>One</p>` });
  await startWithSettings();
  const page = await openPage('one.example.com/');
  const getDetection = async () => (await getData()).activeTab.isDarkThemeDetected;
  await expect.poll(getDetection).toBe(true);
  // The page turns light while the background still holds it to be dark. The toggles below start
  // from that outdated finding.
  await page.evaluate(() => document.documentElement.classList.remove('night'));
  const toggle = () => askBackground({ type: 'ui-bg-toggle-active-tab', data: {} });
  // Three toggles go through three states. The first themes the page in spite of the finding, the
  // second clears the finding to null and leaves the theme, and the third takes the theme away.
  await toggle();
  await expect.poll(() => engineOf(page)).toBe('filter');
  await toggle();
  await expect.poll(getDetection).toBeNull();
  expect(await engineOf(page)).toBe('filter');
  await toggle();
  await expect.poll(() => engineOf(page)).toBeUndefined();
});

test('pages that were open before the extension get their theme', async () => {
  const browser = await getBrowser();
  // The page must load with no extension present, so that nothing but the later installation can
  // theme it.
  await uninstallExtensions(browser);
  answer('docs.google.com/', { body: '<p>A site that the simplest engine themes by default</p>' });
  const page = await openPage('docs.google.com/');
  expect(await engineOf(page)).toBeUndefined();
  await installExtensions(browser, inject('buildFolder'));
  // The page isn't reloaded, so the newly installed extension has to find it and bring its scripts
  // there.
  await expect.poll(() => engineOf(page)).toBe('filter');
});

test('open pages follow the extension after it has been loaded anew', async () => {
  const page = await openPage('one.example.com/');
  const browser = await getBrowser();
  await uninstallExtensions(browser);
  await installExtensions(browser, inject('buildFolder'));
  // Starting switched off shows that no theme remains from the extension before. Switching on
  // afterwards shows that the new one reaches the page and its frame.
  await startWithSettings({ enabled: false });
  await expect.poll(() => engineOf(page)).toBeUndefined();
  await changeSettings({ enabled: true });
  await expect.poll(() => engineOf(page)).toBe('filter');
  await expect.poll(() => engineOf(page.frames()[1]!)).toBe('filter');
});

/** Sends a message in the name of a page's content script. */
async function reportFrom(url: string, report: object): Promise<void> {
  // The message is sent by code run in the tab, so the background sees that page as the sender. By
  // default such code runs in the page itself and not in its frames.
  await evaluateInBackground(
    'noctilumen',
    async (address, message) => {
      const [tab] = await browser.tabs.query({ url: address });
      await browser.tabs.executeScript(tab!.id!, {
        code: `browser.runtime.sendMessage(${message})`,
      });
    },
    url,
    JSON.stringify(report),
  );
}

test('once a frame has found its page dark, the others give up their themes', async () => {
  await startWithSettings();
  const page = await openPage('one.example.com/');
  await expect.poll(() => engineOf(page.frames()[1]!)).toBe('filter');
  // The page isn't dark at all. The report is made up, to see the background pass the finding on
  // to a frame that is themed already.
  await reportFrom(page.url(), { type: 'cs-bg-dark-theme-detected' });
  await expect.poll(() => engineOf(page.frames()[1]!)).toBeUndefined();
});

test('a page that says late that it goes leaves the one that has taken its place', async () => {
  await startWithSettings();
  const page = await openPage('two.example.com/');
  await expect.poll(() => engineOf(page)).toBe('filter');
  // The id belongs to no script that is running. If the background forgot the tab regardless of
  // it, the switch below would never reach the page and its filter would stay.
  await reportFrom(page.url(), { type: 'cs-bg-document-forget', scriptId: 'old' });
  await changeSettings({ enabled: false });
  await expect.poll(() => engineOf(page)).toBeUndefined();
});

test('frames without an address or an origin of their own are themed', async () => {
  // Without allow-same-origin the sandbox gives the frame an origin that equals no other, and
  // srcdoc leaves it without a web address.
  const frame = `<iframe sandbox="allow-scripts" srcdoc="<p>Inner"></iframe>`;
  answer('two.example.com/', { body: `<p>Two</p>${frame}` });
  await startWithSettings();
  const page = await openPage('two.example.com/');
  await expect.poll(() => engineOf(page.frames()[1]!)).toBe('filter');
});

test('a page that went without a word is forgotten', async () => {
  await startWithSettings();
  // Clears what earlier tests have left in the console, so that the count starts here.
  await evaluateInBrowserWindow('Services.console.reset()');
  const page = await openPage('one.example.com/');
  await expect.poll(() => engineOf(page.frames()[1]!)).toBe('filter');
  await page.goto('https://two.example.com/');
  // The change goes to the documents the background remembers. If the page and frame left behind
  // were still among them, sending to them would fail and show in the console.
  await changeSettings({ enabled: false });
  await expect.poll(() => engineOf(page)).toBeUndefined();
  expect(await getFailedSends()).toEqual('');

  // Extensions may not enter this one, so it doesn't take the place of the page before.
  await page.goto('https://untouched.example/');
  // The tab had a themed page a moment ago. The finding must describe the page shown now and not
  // the last one that reported itself.
  await expect.poll(async () => (await getData()).activeTab.isInjected).toBe(false);
});

test('a change is no failure when no page of the extension hears of it', async () => {
  await startWithSettings();
  await evaluateInBrowserWindow('Services.console.reset()');
  // Asks for news while no page here listens for it, so the background's broadcast finds nobody.
  await askBackground({ type: 'ui-bg-subscribe-to-changes' });
  await changeSettings({ enabled: false });
  await getData();
  expect(await getFailedSends()).toEqual('');
});

/** What the background sent in vain. Pages may fail to reach it, too, while tests install it anew. */
function getFailedSends(): Promise<unknown> {
  // Keeps the errors about a missing receiver that mention the background's folder, and joins them
  // into one text. An empty text means that there were none, and otherwise the failed check prints
  // them.
  return evaluateInBrowserWindow(`Services.console.getMessageArray().map(String)
    .filter((text) => text.includes('Receiving end does not exist'))
    .filter((text) => text.includes('/background/')).join()`);
}
