/*
 * Opens pages under each engine, switches the extension off and on, and counts the frames that
 * carry its marks. Frames are collected once at the start, so the same documents must lose their
 * marks and get them back without a reload.
 */
import { expect, test } from 'vitest';
import { answer, openPage } from '../harness/index.ts';
import { setTheme, switchExtension } from './ask-background.ts';
import { findMarks } from './page-marks.ts';

test.each(['cssFilter', 'svgFilter', 'staticTheme', 'dynamicTheme'] as const)(
  '%s leaves every tab and frame when switched off, and returns',
  async (engine) => {
    answer('plain.example/', { body: '<p style="color: #333">Text</p><iframe src="/frame">' });
    answer('plain.example/frame', { body: '<p>Text' });
    answer('other.example/', { body: '<p>Text' });
    answer('hidden.example/', { body: '<p>Text' });
    await setTheme({ engine });
    const tabs = [
      await openPage('plain.example'),
      await openPage('hidden.example', { background: true }),
      await openPage('other.example'),
    ];
    const frames = tabs.flatMap((tab) => tab.frames());
    const countThemed = async () => {
      const marks = await Promise.all(frames.map(findMarks));
      return marks.filter(({ length }) => length > 0).length;
    };
    // Two frames in the first tab, the page and its inner frame, and one in each of the others,
    // including the tab opened in the background.
    await expect.poll(countThemed).toBe(4);
    await switchExtension(false);
    await expect.poll(countThemed).toBe(0);
    await switchExtension(true);
    await expect.poll(countThemed).toBe(4);
  },
);
