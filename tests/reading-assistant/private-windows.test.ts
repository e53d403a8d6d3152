import type { Page } from 'puppeteer-core';
import { expect, test, vi } from 'vitest';
import { extensions } from '../../tools/firefox.ts';
import { afterUse, evaluateInBrowserWindow, getBrowser } from '../harness/session.ts';
import { readStorage } from './extension-storage.ts';

/** Allows the extension there, as readers do, and gives the page of a new private window. */
async function openPrivately(address: string): Promise<Page> {
  await evaluateInBrowserWindow(`(async () => {
    const load = (name) => ChromeUtils.importESModule('resource://gre/modules/' + name + '.sys.mjs');
    const { ExtensionPermissions } = load('ExtensionPermissions');
    const { AddonManager } = load('AddonManager');
    const permissions = ['internal:privateBrowsingAllowed'];
    await ExtensionPermissions.add('${extensions.yarrowen.id}', { permissions, origins: [] });
    await (await AddonManager.getAddonByID('${extensions.yarrowen.id}')).reload();
    window.privateWindow = OpenBrowserWindow({ private: true });
    await new Promise((resolve) => {
      privateWindow.addEventListener('load', resolve, { once: true });
    });
    await privateWindow.delayedStartupPromise;
    privateWindow.openTrustedLinkIn('${address}', 'current');
  })()`);
  afterUse(() => evaluateInBrowserWindow('privateWindow.close()'));
  const browser = await getBrowser();
  return vi.waitUntil(async () => (await browser.pages()).find((page) => page.url() === address), {
    timeout: 10_000,
  });
}

test('a page in a private window leaves no log behind', async () => {
  const page = await openPrivately('https://archiveofourown.org/works/1001');
  await page.waitForFunction(() => window.yarrowen_running);
  // The log is saved two seconds after its last entry.
  await page.evaluate(() => {
    reportError(new Error('A script of the site has failed'));
    return new Promise((resolve) => setTimeout(resolve, 2100));
  });
  expect(await readStorage('ao3_export_templates')).toBeDefined();
  expect(await readStorage('ao3_log_history')).toBeUndefined();
});
