// Lets tests call the userscript interface, which the page script otherwise has to itself.
import { cp, mkdtemp, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Page } from 'puppeteer-core';
import { inject } from 'vitest';
import { bundleToText } from '../../tools/bundles.mjs';
import { afterUse, getBrowser } from '../harness/session.ts';

/**
 * Installs the built extension with a page script that does nothing but put the interface on the
 * window. The next test file gets the real one back.
 */
export async function installWithExposedInterface(): Promise<void> {
  const folder = await mkdtemp(join(tmpdir(), 'exposed-interface-'));
  afterUse(() => rm(folder, { recursive: true, force: true }));
  await cp(join(inject('buildFolder'), 'reading-assistant'), folder, { recursive: true });
  const { text } = await bundleToText('tests/reading-assistant/exposing-page-world.ts');
  await writeFile(join(folder, 'page-world.js'), text);
  const browser = await getBrowser();
  await browser.installExtension(folder);
}

/** A page has the interface a moment after it has loaded. */
export async function waitForInterface(page: Page): Promise<void> {
  await page.waitForFunction(() => typeof GM_getValue === 'function');
}
