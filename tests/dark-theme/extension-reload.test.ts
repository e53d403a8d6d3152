import { expect, test } from 'vitest';
import { extensions } from '../../tools/firefox.ts';
import { answer, openPage } from '../harness/index.ts';
import { evaluateInBrowserWindow } from '../harness/session.ts';
import { setTheme, switchExtension } from './ask-background.ts';
import { lightness } from './lightness.ts';
import { findMarks } from './page-marks.ts';

test('after a reload of the extension its new copy takes the open pages over', async () => {
  const body = '<!doctype html><style>body { background: #fff }</style><p style="color: #333">Text';
  answer('plain.example/', { body });
  const page = await openPage('plain.example');
  await expect.poll(() => lightness(page)).toBeLessThan(60);
  const marker = () => page.$eval('meta[name="noctilumen"]', (meta) => meta.outerHTML);
  const oldMarker = await marker();

  await evaluateInBrowserWindow(`
    AddonManager.getAddonByID('${extensions.noctilumen.id}').then((addon) => addon.reload())`);
  await expect.poll(marker).not.toBe(oldMarker);
  for (const mode of [0, 1, 0, 1] as const) {
    await setTheme({ mode });
    await expect.poll(async () => (await lightness(page)) < 60).toBe(mode === 1);
  }
  await switchExtension(false);
  await expect.poll(() => findMarks(page)).toEqual([]);
});
