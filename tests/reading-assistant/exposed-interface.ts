// Lets tests call the userscript interface, which the page script otherwise has to itself.
import { cp, mkdtemp, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Page } from 'puppeteer-core';
import { inject } from 'vitest';
import { afterUse, getBrowser } from '../harness/session.ts';

const operations = [
  'GM_getValue',
  'GM_setValue',
  'GM_deleteValue',
  'GM_addValueChangeListener',
  'GM_xmlhttpRequest',
  'GM_registerMenuCommand',
  'GM_unregisterMenuCommand',
  'GM_notification',
  'GM_getResourceURL',
  'GM_info',
];

/**
 * Installs the built extension with a page script that does nothing but put the interface on the
 * window. The next test file gets the real one back.
 */
export async function installWithExposedInterface(): Promise<void> {
  const folder = await mkdtemp(join(tmpdir(), 'exposed-interface-'));
  afterUse(() => rm(folder, { recursive: true, force: true }));
  await cp(join(inject('buildFolder'), 'reading-assistant'), folder, { recursive: true });
  await writeFile(
    join(folder, 'page-script.js'),
    `Object.assign(window, { ${operations.join()} });`,
  );
  const browser = await getBrowser();
  await browser.installExtension(folder);
}

/** A page has the interface a moment after it has loaded. */
export async function waitForInterface(page: Page): Promise<void> {
  await page.waitForFunction(() => typeof GM_getValue === 'function');
}
