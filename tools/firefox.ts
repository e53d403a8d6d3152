// Starts a real Firefox with both built extensions in it.
import { join } from 'node:path';
import puppeteer, { type Browser } from 'puppeteer-core';
import { findFirefox } from './find-firefox.mjs';

/** Fixed addresses for the extensions' own pages; by default the browser draws them at random. */
export const extensions = {
  noctilumen: {
    folder: 'dark-theme',
    id: 'noctilumen@quillmere',
    uuid: '5a1f3c52-0d4e-4b7e-9c55-6d6f63746900',
  },
  yarrowen: {
    folder: 'reading-assistant',
    id: 'yarrowen@quillmere',
    uuid: '5a1f3c52-0d4e-4b7e-9c55-796172726f77',
  },
} as const;

export type ExtensionName = keyof typeof extensions;

interface FirefoxOptions {
  /** Where the build wrote one folder for each extension. */
  buildFolder: string;
  headless: boolean;
  /** With the port of a stand-in server no request leaves this machine. */
  standInPort?: number;
  preferences?: Record<string, unknown>;
}

export async function startFirefox(options: FirefoxOptions): Promise<Browser> {
  const { headless, standInPort, buildFolder, preferences } = options;
  const executablePath = findFirefox();
  if (!executablePath) throw new Error('No Firefox found: install it or name it in FIREFOX.');
  const browser = await puppeteer.launch({
    browser: 'firefox',
    executablePath,
    headless,
    defaultViewport: null,
    acceptInsecureCerts: standInPort !== undefined,
    args: ['--remote-allow-system-access'],
    extraPrefsFirefox: {
      'extensions.webextensions.uuids': JSON.stringify(
        Object.fromEntries(Object.values(extensions).map(({ id, uuid }) => [id, uuid])),
      ),
      'extensions.webextensions.keepUuidOnUninstall': true,
      ...(standInPort && standInPreferences(standInPort)),
      ...preferences,
    },
  });
  await installExtensions(browser, buildFolder);
  return browser;
}

export async function installExtensions(browser: Browser, buildFolder: string): Promise<void> {
  for (const { folder } of Object.values(extensions)) {
    await browser.installExtension(join(buildFolder, folder));
  }
}

function standInPreferences(port: number) {
  return { 'network.dns.forceResolve': '127.0.0.1', 'network.socket.forcePort': `443=${port}` };
}

export async function uninstallExtensions(browser: Browser): Promise<void> {
  for (const { id } of Object.values(extensions)) await browser.uninstallExtension(id);
}
