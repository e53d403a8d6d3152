// What browser tests are written with: open a page, act on it, look at it.
import type { EvaluateFunc, Page } from 'puppeteer-core';
import { assert, vi } from 'vitest';
import { bundleToText } from '../../tools/bundles.mjs';
import { extensions, type ExtensionName } from '../../tools/firefox.ts';
import { logInCookie, type Answer, type StandInRequest } from '../../tools/stand-in-server.ts';
import { blankPage } from './build.ts';
import {
  afterUse,
  colorSchemePreference,
  colorSchemes,
  evaluateInBrowserWindow,
  getBrowser,
  server,
  setPreference,
} from './session.ts';

export { withoutExtensions } from './session.ts';
export type { Reply, StandInRequest } from '../../tools/stand-in-server.ts';

/** For tests of Back: the browser keeps no page that is left while anything in it still loads. */
export const tryAgain = { retry: 2 };

interface PageOptions {
  /** A phone's screen, touch and user agent. */
  phone?: boolean;
  /** In a tab of its own behind the one that is shown. */
  background?: boolean;
  /** The reading site as its logged-in readers see it. */
  loggedIn?: boolean;
}

const phone = {
  viewport: { width: 412, height: 915, deviceScaleFactor: 2 },
  userAgent: 'Mozilla/5.0 (Android 15; Mobile; rv:153.0) Gecko/153.0 Firefox/153.0',
};

/**
 * Opens an address, which the stand-in server answers for whatever host it names. The extensions
 * leave pages of `untouched.example` alone.
 */
export async function openPage(address: string, options: PageOptions = {}): Promise<Page> {
  const page = await newPage(options);
  if (options.loggedIn) await logIn(page);
  await page.goto(withScheme(address));
  return page;
}

/** Opens a page of an extension; its path begins with a slash. */
export async function openExtensionPage(
  extension: ExtensionName,
  path: string,
  options: PageOptions = {},
): Promise<Page> {
  const page = await newPage(options);
  // The browser never reports the end of such a navigation.
  page.goto(`moz-extension://${extensions[extension].uuid}${path}`).catch(() => {});
  await vi.waitFor(async () => assert(await page.$('body > *')), { timeout: 10_000 });
  return page;
}

/** The browser doesn't report the end of this either. */
export async function reloadExtensionPage(page: Page): Promise<void> {
  await page.evaluate(() => {
    document.documentElement.dataset.old = '';
    location.reload();
  });
  await page.waitForSelector('html:not([data-old]) > body > *');
}

/**
 * Sets the stand-in server's reply for an address: host and path, of any scheme. Without a query in
 * it, it holds for every query.
 */
export function answer(address: string, reply: Answer): void {
  server.answer(address, reply);
  afterUse(() => server.forget(address));
}

/** What the browser has asked of addresses that begin so, in the running test. */
export function requestsTo(addressPrefix: string): StandInRequest[] {
  return server.requestsTo(addressPrefix);
}

/** It is light until a test says otherwise. Settles once all open pages have heard of it. */
export async function setSystemColorScheme(scheme: 'dark' | 'light'): Promise<void> {
  const set = (value: number) =>
    evaluateInBrowserWindow(`Services.prefs.setIntPref('${colorSchemePreference}', ${value})`);
  await set(colorSchemes[scheme]);
  afterUse(() => set(colorSchemes.light));
  const pages = await (await getBrowser()).pages();
  const query = `matchMedia('(prefers-color-scheme: ${scheme})').matches`;
  // A page that closes meanwhile has nothing to hear.
  await Promise.allSettled(pages.map((page) => page.waitForFunction(query)));
}

/** The computed value of a CSS property of the first element that matches. */
export function styleOf(page: Page, selector: string, property: string): Promise<string> {
  return page.$eval(
    selector,
    (element, name) => getComputedStyle(element).getPropertyValue(name),
    property,
  );
}

/**
 * Runs a function in an otherwise empty page of the extension, which has the same interfaces as
 * its background.
 */
export async function evaluateInBackground<
  Arguments extends unknown[],
  Action extends EvaluateFunc<Arguments>,
>(
  extension: ExtensionName,
  action: Action,
  ...args: Arguments
): Promise<Awaited<ReturnType<Action>>> {
  let page = blankPages.get(extension);
  if (!page) {
    page = openExtensionPage(extension, blankPage, { background: true });
    blankPages.set(extension, page);
    afterUse(() => blankPages.delete(extension));
  }
  return (await page).evaluate(action, ...args);
}

const blankPages = new Map<ExtensionName, Promise<Page>>();

/**
 * Bundles a module (its path begins at the project's root) and adds it to the page as the global
 * `module`.
 */
export async function loadModule(page: Page, file: string): Promise<void> {
  const { text } = await bundleToText(file, 'globalThis.module');
  await page.evaluate(text);
}

async function newPage({ background, phone: isPhone }: PageOptions): Promise<Page> {
  const browser = await getBrowser();
  const page = await browser.newPage({ background });
  // The test or the extension may have closed it already.
  afterUse(() => page.close().catch(() => {}));
  if (isPhone) await actAsPhone(page);
  return page;
}

/** Gives the page, which has to be the selected tab's or an extension's, what a phone has. */
export async function actAsPhone(page: Page): Promise<void> {
  await page.setViewport(phone.viewport);
  await page.setUserAgent({ userAgent: phone.userAgent });
  // Puppeteer's own switch for touch does nothing in Firefox.
  await evaluateInBrowserWindow(
    `gBrowser.selectedBrowser.browsingContext.touchEventsOverride = 'enabled'`,
  );
  // Pages of an extension have touch events only by this.
  await setPreference('dom.w3c_touch_events.enabled', 1);
}

async function logIn(page: Page): Promise<void> {
  const [name = '', value = ''] = logInCookie.split('=');
  const cookie = { name, value, domain: 'archiveofourown.org' };
  await page.browserContext().setCookie(cookie);
  afterUse(() => page.browserContext().deleteMatchingCookies(cookie));
}

function withScheme(address: string): string {
  return address.includes(':') ? address : `https://${address}`;
}
