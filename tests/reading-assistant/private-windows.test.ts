/*
 * Runs the extension in a private Firefox window and then searches its stored values for signs of
 * when the reader was there. Answers for the glossary are set up first, and the storage is filled
 * before a reload so that the page starts with those settings. The test then opens glossary views
 * and raises a script error, so that the extension has something to record, and reads the storage
 * from the background last.
 */
import type { Page } from 'puppeteer-core';
import { expect, test, vi } from 'vitest';
import { RAW_FILES_URL } from '../../extensions/reading-assistant/core/project-addresses.ts';
import { extensions } from '../../tools/firefox.ts';
import { answer, evaluateInBackground } from '../harness/index.ts';
import { afterUse, evaluateInBrowserWindow, getBrowser } from '../harness/session.ts';
import { replaceStorage } from './extension-storage.ts';
import { inLayer } from './panel-page.ts';
import { openPanel } from './settings-page.ts';
import { serveTranslations } from './translated-page.ts';

/** Allows the extension there, as readers do, and gives the page of a new private window. */
async function openPrivately(address: string): Promise<Page> {
  // The permission is added before the extension is reloaded, because Firefox applies it when an
  // extension starts.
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
  // The window was kept as a property of the browser window, so this later script can still reach
  // it by name.
  afterUse(() => evaluateInBrowserWindow('privateWindow.close()'));
  const browser = await getBrowser();
  // Browser code opened this tab, so no call hands back its page. It is looked up by its exact
  // address until it appears.
  return vi.waitUntil(async () => (await browser.pages()).find((page) => page.url() === address), {
    timeout: 10_000,
  });
}

test('a page in a private window leaves no trace of when it was read', async () => {
  serveTranslations();
  const glossary = 'https://raw.githubusercontent.com/owner/repo/main/River.txt';
  answer(glossary, { body: 'Version: 2\nTerms\nriver: 河' });
  answer(`${RAW_FILES_URL}/glossaries/glossary-index.json`, {
    body: JSON.stringify([{ name: 'River' }]),
  });
  answer('github.com/owner/repo/issues/new', { body: '' });
  const page = await openPrivately('https://archiveofourown.org/works/1001');
  await replaceStorage({
    transEngine: 'bing_translator',
    ao3_translation_mode: 'full_page',
    ao3_auto_translate: true,
    ao3_log_level: 'ERROR',
    ao3_glossary_last_action: 'online_manage',
    ao3_glossary_metadata: { [glossary]: { version: '1' } },
  });
  await page.reload();
  await page.waitForSelector('.ao3-translated-content');
  await openPanel(page);
  await page.click(inLayer('#btn-view-imported-glossary'));
  await page.click(inLayer('#gv-btn-cancel'));
  await page.click(inLayer('#btn-open-online-library'));
  await page.waitForSelector(inLayer('.lib-item'), { visible: true });
  // The log is saved two seconds after its last entry.
  await page.evaluate(() => {
    // reportError raises an uncaught error in the page without making this call fail. The wait is
    // 100 ms longer than the delay of the log.
    reportError(new Error('A script of the site has failed'));
    return new Promise((resolve) => setTimeout(resolve, 2100));
  });
  const stored = await evaluateInBackground('yarrowen', () => browser.storage.local.get());
  // The metadata started at version 1 and the served file says 2, so this proves that an update
  // was stored. Without it, the next check could pass on a storage that nobody had written to.
  expect(stored).toMatchObject({ ao3_glossary_metadata: { [glossary]: { version: '2' } } });
  // Finds 13 digits in a row, the present length of a time in milliseconds, the start of an ISO
  // date, and eyJ, which is how a JSON object begins in base64.
  const tellsTime = (value: unknown) =>
    // Tokens hold one, too.
    /\b\d{13}\b|\b\d{4}-\d\d-\d\d|\beyJ\w+/.test(JSON.stringify(value));
  // Whole entries are compared with an empty list, so a failure shows the key and its value.
  expect(Object.entries(stored).filter(([, value]) => tellsTime(value))).toEqual([]);
});
