// The one Firefox and stand-in server that all browser tests of a worker share.
import type { Browser } from 'puppeteer-core';
import { inject } from 'vitest';
import { installExtensions, startFirefox, uninstallExtensions } from '../../tools/firefox.ts';
import { StandInServer } from '../../tools/stand-in-server.ts';

/** Says what pages take for the system's colour scheme; by default it follows the window's theme. */
export const colorSchemePreference = 'layout.css.prefers-color-scheme.content-override';
export const colorSchemes = { dark: 0, light: 1 };

/** No extension may run in pages of this host: the place to test a module, or the page itself. */
const untouchedHost = 'untouched.example';

export const server = new StandInServer();
let startedBrowser: Promise<Browser> | undefined;

export function getBrowser(): Promise<Browser> {
  return (startedBrowser ??= startBrowser());
}

async function startBrowser(): Promise<Browser> {
  const standInPort = await server.start();
  return startFirefox({
    buildFolder: inject('buildFolder'),
    headless: true,
    standInPort,
    preferences: {
      [colorSchemePreference]: colorSchemes.light,
      'extensions.webextensions.restrictedDomains': untouchedHost,
      // As on phones. Without a screen, Firefox draws the other kind white in every scheme.
      'ui.useOverlayScrollbars': 1,
      // Until its icon has come, a page that is left is not kept for Back.
      'browser.chrome.site_icons': false,
    },
  });
}

type Cleanup = () => unknown;
const cleanups: Cleanup[] = [];

/** Undoes something at the end of the running test, or of the file when no test is running. */
export function afterUse(cleanup: Cleanup): void {
  cleanups.push(cleanup);
}

export function countCleanups(): number {
  return cleanups.length;
}

export async function cleanUpTo(count: number): Promise<void> {
  while (cleanups.length > count) await cleanups.pop()?.();
}

/** Gives the next test file extensions as newly installed and sites without cookies or data. */
export async function renewSession(): Promise<void> {
  if (!startedBrowser) return;
  // What a link has opened is nobody's. The next file's extensions would enter it when they are
  // installed, and it would write into their storage.
  const [, ...leftPages] = await (await startedBrowser).pages();
  await Promise.allSettled(leftPages.map((page) => page.close()));
  await withoutExtensions(() =>
    evaluateInBrowserWindow(`new Promise((resolve) => {
      Services.clearData.deleteData(Ci.nsIClearDataService.CLEAR_ALL, { onDataDeleted: resolve });
    })`),
  );
}

/** Afterwards the extensions are there again as newly installed. */
export async function withoutExtensions<Result>(action: () => Promise<Result>): Promise<Result> {
  const browser = await getBrowser();
  await uninstallExtensions(browser);
  try {
    return await action();
  } finally {
    await installExtensions(browser, inject('buildFolder'));
  }
}

interface BidiReply {
  type?: string;
  result?: { value?: unknown };
  contexts?: { context: string }[];
  exceptionDetails?: { text: string };
}

/** Runs an expression with the browser's own rights, in its main window. */
export async function evaluateInBrowserWindow(expression: string): Promise<unknown> {
  const browser = await getBrowser();
  const { connection } = browser as unknown as {
    connection: { send(method: string, params: object): Promise<{ result: BidiReply }> };
  };
  const tree = await connection.send('browsingContext.getTree', { 'moz:scope': 'chrome' });
  const reply = await connection.send('script.evaluate', {
    expression,
    target: { context: tree.result.contexts?.[0]?.context },
    awaitPromise: true,
  });
  if (reply.result.exceptionDetails) throw new Error(reply.result.exceptionDetails.text);
  return reply.result.result?.value;
}

/** Sets one of the browser's preferences until the test, or its file, is over. */
export async function setPreference(name: string, value: boolean | number | string): Promise<void> {
  const type = typeof value === 'boolean' ? 'Bool' : typeof value === 'number' ? 'Int' : 'String';
  const values = `'${name}', ${JSON.stringify(value)}`;
  await evaluateInBrowserWindow(`Services.prefs.set${type}Pref(${values})`);
  afterUse(() => evaluateInBrowserWindow(`Services.prefs.clearUserPref('${name}')`));
}
