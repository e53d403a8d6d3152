/*
 * Plays the user's part in the browser's own window, pressing shortcuts and using the context
 * menu, and then asks the background what came of it. A press goes to the window, the background
 * acts on it in its own time, and a test polls the settings or the theme mode of a page until the
 * result shows. Where nothing is meant to happen there is nothing to poll for, so waitForCommand
 * lets the time pass instead. The last test leaves the window out and calls the menu module
 * directly from an extension page.
 */
import type { Page } from 'puppeteer-core';
import { beforeEach, expect, test } from 'vitest';
import {
  answer,
  evaluateInBackground,
  loadModule,
  openExtensionPage,
  openPage,
} from '../harness/index.ts';
import { evaluateInBrowserWindow } from '../harness/session.ts';
import { changeSettings, getData, startWithSettings } from './ask-background.ts';
import { engineOf } from './engine-of.ts';

/**
 * Exists for the types alone. The name is used inside functions that run in the page, once
 * loadModule has brought the module there.
 */
declare const module: typeof import('../../extensions/dark-theme/background/context-menus.ts');

beforeEach(() => answer('site.example.com/', { body: '<p>Hello</p>' }));

/** Presses Alt, Shift and the key, once or more often. */
async function pressShortcut(key: 'A' | 'D', times = 1): Promise<void> {
  // Finds the key element by the extension's name within its id, and fires it without real
  // keystrokes. With times = 2 both calls stand in one script, so no round trip separates the
  // presses and they come as close together as those of a held key.
  const shortcut = `document.querySelector('[id*="noctilumen"] [key="${key}"]')`;
  await evaluateInBrowserWindow(`${`${shortcut}.doCommand();`.repeat(times)}`);
}

/** The background runs a command only once the key may have been let go, for the page shown then. */
async function waitForCommand(): Promise<void> {
  await evaluateInBackground('noctilumen', () => {
    const background = browser.extension.getBackgroundPage()!;
    return new Promise<void>((resolve) => {
      // Set later and for longer than the background's own timer, it ends after that.
      background.setTimeout(resolve, 200);
    });
  });
  await getData();
}

/**
 * Waits for the state "open" before reading, since a menu opens some time after the click. The
 * labels travel as one text joined by commas, so a menu without entries gives '' and, once split,
 * [''] rather than an empty list.
 */
async function openContextMenu(page: Page): Promise<string[]> {
  await page.click('p', { button: 'right' });
  const menu = `document.getElementById('contentAreaContextMenu')`;
  await expect.poll(() => evaluateInBrowserWindow(`${menu}.state`)).toBe('open');
  const labels = `[...${menu}.querySelectorAll('[id*="noctilumen"]')].map((entry) => entry.label)`;
  return String(await evaluateInBrowserWindow(`${labels}.join()`)).split(',');
}

const closeContextMenu = () =>
  evaluateInBrowserWindow(`document.getElementById('contentAreaContextMenu').hidePopup()`);

test('a shortcut switches the extension, and ends its automation', async () => {
  const automation = { enabled: true, mode: 'location', behavior: 'OnOff' } as const;
  await startWithSettings({ automation });
  const page = await openPage('site.example.com/');
  // The automation has to have switched the extension off before the key is pressed. A press that
  // came earlier could meet an extension that is still on and switch it off instead.
  await expect.poll(async () => (await getData()).isEnabled).toBe(false);
  await pressShortcut('D');
  await expect.poll(() => engineOf(page)).toBe('filter');
  expect((await getData()).settings.automation).toEqual({ ...automation, enabled: false });
});

test('a held key counts once', async () => {
  await startWithSettings();
  const page = await openPage('site.example.com/');
  await expect.poll(() => engineOf(page)).toBe('filter');
  // If both presses counted, the extension would go off and on again and the page would end with
  // its filter. Ending without a mode shows that one of them was dropped.
  await pressShortcut('D', 2);
  await expect.poll(() => engineOf(page)).toBeUndefined();
});

test.each([
  { path: '', change: { disabledFor: ['site.example.com'], enableForPDF: true } },
  { path: 'report.pdf', change: { disabledFor: [], enableForPDF: false } },
])('a shortcut switches the site of /$path', async ({ path, change }) => {
  // The body is a plain paragraph, so it is the address ending in .pdf that makes the shortcut
  // change enableForPDF and leave the site list empty.
  answer('site.example.com/report.pdf', { body: '<p>Not really</p>' });
  await startWithSettings();
  await openPage(`site.example.com/${path}`);
  await pressShortcut('A');
  await expect.poll(async () => (await getData()).settings).toMatchObject(change);
});

test('a shortcut on a page of the browser puts no site on a list', async () => {
  await startWithSettings();
  await openExtensionPage('noctilumen', '/blank-test-page.html');
  await pressShortcut('A');
  // The first press should change nothing, so no result can be awaited. Without this pause the
  // command might run when the next page is already shown, and count for that one.
  await waitForCommand();
  await openPage('site.example.com/');
  // Shows that the shortcut does work on a site. As the list then holds this host alone, the
  // earlier press has added nothing to it.
  await pressShortcut('A');
  await expect
    .poll(async () => (await getData()).settings.disabledFor)
    .toEqual(['site.example.com']);
});

test('the context menu offers the commands while the user wants it', async () => {
  await startWithSettings({ enableContextMenus: true });
  const page = await openPage('site.example.com/');
  await expect.poll(() => engineOf(page)).toBe('filter');
  // The browser adds the commands in its own time, and never to a menu that is open.
  const openAnew = async () => {
    // An open menu never gains the entries, so polling must close and reopen it until they have
    // arrived.
    await closeContextMenu();
    return openContextMenu(page);
  };
  await expect
    .poll(openAnew)
    .toEqual(['Noctilumen', 'Toggle extension', 'Toggle current site', 'Theme generation mode']);
  await evaluateInBrowserWindow(`document.querySelector('[id$="_switchEngine"]').doCommand()`);
  await closeContextMenu();
  const getEngine = async () => (await getData()).settings.theme.engine;
  await expect.poll(getEngine).toBe('svgFilter');

  await changeSettings({ enableContextMenus: false });
  // Asking for the data gives the background a round trip to take in the change before the menu
  // opens again.
  await getData();
  expect(await openContextMenu(page)).toEqual(['']);
  await closeContextMenu();
});

test('a context menu that is switched on and off at once is gone', async () => {
  const page = await openExtensionPage('noctilumen', '/blank-test-page.html');
  await loadModule(page, 'extensions/dark-theme/background/context-menus.ts');
  const change = page.evaluate(async () => {
    const { ContextMenus } = module;
    // Both calls start before either has finished, so the removal has to win even while the
    // entries are still being registered.
    await Promise.all([ContextMenus.registerContextMenus(), ContextMenus.removeContextMenus()]);
    // The browser rejects an update of an entry that doesn't exist and names its id. The rejection
    // is therefore the proof that "toggle" is gone.
    await browser.contextMenus.update('toggle', {});
  });
  await expect(change).rejects.toThrow('toggle');
});
