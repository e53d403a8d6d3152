/*
 * Reloads the extension under pages that are already themed, and checks that they obey the new
 * copy. One page is open during the reload; others wait in the back/forward cache and return
 * afterwards, either to a running extension or to one that is switched off. Changes of the theme
 * and the lightness of the page show whether it follows, with 60 as the line between dark and
 * light.
 */
import type { Page } from 'puppeteer-core';
import { expect, test } from 'vitest';
import { extensions } from '../../tools/firefox.ts';
import { answer, evaluateInBackground, openPage, tryAgain } from '../harness/index.ts';
import { evaluateInBrowserWindow } from '../harness/session.ts';
import { setTheme, switchExtension } from './ask-background.ts';
import { lightness } from './lightness.ts';
import { findMarks } from './page-marks.ts';

const reloadExtension = () =>
  evaluateInBrowserWindow(`
    AddonManager.getAddonByID('${extensions.noctilumen.id}').then((addon) => addon.reload())`);

const isStoredAsDisabled = () =>
  evaluateInBackground('noctilumen', async () => {
    // A setting that was never stored is undefined, which counts as not disabled.
    const { enabled } = await browser.storage.sync.get('enabled');
    return enabled === false;
  });

/** A page that was out of sight during the reload, and comes back as it was. */
async function returnAfterReload(change?: () => Promise<unknown>): Promise<Page> {
  const headers = { 'cache-control': 'max-age=60' };
  const body = '<style>body { background: #fff }</style><p style="color: #333">Text';
  answer('first.example/', { body, headers });
  answer('second.example/', { body, headers });
  const page = await openPage('first.example');
  await expect.poll(() => lightness(page)).toBeLessThan(60);
  // The title is set only in this document, so finding it again proves that the page came from the
  // cache and was not loaded anew.
  await page.evaluate(() => (document.title = 'kept'));
  await page.goto('https://second.example/');
  await expect.poll(() => lightness(page)).toBeLessThan(60);
  await reloadExtension();
  // The change is made while the page is still out of sight, so the page can react to it only on
  // its return.
  await change?.();
  // It waits for a load that pages from the cache don't have.
  page.goBack({ timeout: 1000 }).catch(() => {});
  await expect.poll(() => page.title()).toBe('kept');
  return page;
}

test(
  'a page that was out of sight during the reload follows again when it comes back',
  tryAgain,
  async () => {
    const page = await returnAfterReload();
    for (const mode of [0, 1] as const) {
      // Mode 0 has to make the page light and mode 1 dark again, so a page stuck with its old
      // theme fails in the first round.
      await setTheme({ mode });
      await expect.poll(async () => (await lightness(page)) < 60).toBe(mode === 1);
    }
  },
);

test('a page loses the theme of an earlier copy when it comes back to none', tryAgain, async () => {
  try {
    const page = await returnAfterReload(() => switchExtension(false));
    await expect.poll(() => findMarks(page)).toEqual([]);
  } finally {
    // Runs after a failure too, as the test that follows needs the extension switched on.
    await switchExtension(true);
    // Settings are stored a second after they change, and the next reload takes what is stored.
    await expect.poll(isStoredAsDisabled).toBe(false);
  }
});

test('after a reload of the extension its new copy takes the open pages over', async () => {
  const body = '<!doctype html><style>body { background: #fff }</style><p style="color: #333">Text';
  answer('plain.example/', { body });
  const page = await openPage('plain.example');
  await expect.poll(() => lightness(page)).toBeLessThan(60);
  const marker = () => page.$eval('meta[name="noctilumen"]', (meta) => meta.outerHTML);
  const oldMarker = await marker();

  await reloadExtension();
  // A different marker shows that the new copy has arrived. Until then the page still carries that
  // of the old one, and a theme set now would prove nothing about the new.
  await expect.poll(marker).not.toBe(oldMarker);
  // Two rounds show that the page goes on following, and not just once.
  for (const mode of [0, 1, 0, 1] as const) {
    await setTheme({ mode });
    await expect.poll(async () => (await lightness(page)) < 60).toBe(mode === 1);
  }
  await switchExtension(false);
  await expect.poll(() => findMarks(page)).toEqual([]);
});
