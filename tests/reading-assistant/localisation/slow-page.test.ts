import { expect, test } from 'vitest';
import { openPage } from '../../harness/index.ts';
import { answerSlowly } from '../slow-answer.ts';
import { sitePages } from './site-pages.ts';

declare global {
  /** The English that each frame has shown. */
  var englishInFrames: string[][];
}

/**
 * Runs in the page from its first line on, and looks just before each frame is painted: from when the
 * assistant is there, as a busy machine may bring it late.
 */
function watchFrames(): void {
  window.englishInFrames = [];
  const places = '#header a, label, dt, button, .navigation a, .actions a, .landmark';
  const look = () => {
    requestAnimationFrame(look);
    if (!window.monthMap || !document.getElementById('main')) return;
    const shown = [...document.querySelectorAll(places)].filter((element) =>
      element.checkVisibility({ opacityProperty: true }),
    );
    const texts = shown.map(({ textContent }) => textContent.trim());
    window.englishInFrames.push(texts.filter((text) => /[a-z]{3}/i.test(text)));
  };
  requestAnimationFrame(look);
}

test('a page that arrives slowly shows no English menu, label or button on its way', async () => {
  const { path, markup } = sitePages.find(({ path }) => path.endsWith('Coast%20(TV)/works'))!;
  const watched = markup.replace('<head>', `<head><script>(${String(watchFrames)})()</script>`);
  answerSlowly(`archiveofourown.org${path}`, watched);
  const page = await openPage(`archiveofourown.org${path}`, { loggedIn: true });
  await page.waitForFunction(() => window.yarrowen_running);
  const frames = await page.evaluate(() => window.englishInFrames);
  expect(frames.filter((texts) => texts.length > 0).length).toBeGreaterThan(2);
  // What stays to the end are names.
  const final = await page.$eval('body', ({ textContent }) => textContent);
  const replaced = frames.flat().filter((text) => !final.includes(text));
  expect(new Set(replaced)).toEqual(new Set());
});
