import { Readable } from 'node:stream';
import { expect, test } from 'vitest';
import type * as PageCurtain from '../../../extensions/reading-assistant/page-curtain.ts';
import { answer, loadModule, openPage } from '../../harness/index.ts';
import { answerSlowly } from '../slow-answer.ts';
import { sitePages } from './site-pages.ts';

declare const module: typeof PageCurtain;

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
  const look = () => {
    requestAnimationFrame(look);
    if (!window.monthMap || !document.body) return;
    const texts: string[] = [];
    const walker = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT);
    while (walker.nextNode()) {
      const { data, parentElement } = walker.currentNode as Text;
      const isShown = parentElement?.checkVisibility({ opacityProperty: true });
      if (isShown && /[a-z]{3}/i.test(data)) texts.push(data.trim());
    }
    window.englishInFrames.push(texts);
  };
  requestAnimationFrame(look);
}

test.each([
  { path: '/' },
  { path: '/about' },
  { path: '/invite_requests' },
  { path: '/works/search?commit=Search&work_search%5Bquery%5D=lamp' },
  { path: '/tags/The%20Lantern%20Coast%20(TV)/works', loggedIn: true },
  { path: '/users/saltmarsh_owl', loggedIn: true },
  { path: '/works/1001', loggedIn: true },
])('$path arrives slowly and shows no English that turns Chinese', async (row) => {
  const { path, loggedIn = false } = row;
  const { markup } = sitePages.find((page) => page.path === path && page.loggedIn === loggedIn)!;
  // Takes long enough to arrive that the assistant is there before the page.
  const delay = `<!--${' '.repeat(40_000)}-->`;
  const script = `<script>(${String(watchFrames)})()</script>`;
  const watched = markup.replace('<head>', `<head>${script}${delay}`);
  answerSlowly(`archiveofourown.org${path}`, watched);
  const page = await openPage(`archiveofourown.org${path}`, { loggedIn });
  await page.waitForFunction(() => window.yarrowen_running);
  const frames = await page.evaluate(() => window.englishInFrames);
  expect(frames.filter((texts) => texts.length > 0).length).toBeGreaterThan(2);
  // What stays to the end are names.
  const final = await page.$eval('body', ({ textContent }) => textContent);
  const replaced = frames.flat().filter((text) => !final.includes(text));
  expect(new Set(replaced)).toEqual(new Set());
});

test('the menu is in Chinese while the main part is still to come', async () => {
  const { markup } = sitePages.find(({ path }) => path === '/works/search')!;
  const start = markup.indexOf('<div id="main"');
  let sendRest = () => {};
  const isAwaited = new Promise<void>((resolve) => (sendRest = resolve));
  async function* send() {
    yield markup.slice(0, start);
    await isAwaited;
    yield markup.slice(start);
  }
  answer('archiveofourown.org/works/search', () => ({ body: Readable.from(send()) }));
  const page = await openPage('archiveofourown.org/works');
  void page.goto('https://archiveofourown.org/works/search').catch(() => {});
  await expect
    .poll(() =>
      page.evaluate(() => {
        const isOpen =
          document.readyState === 'loading' && getComputedStyle(document.body).opacity === '1';
        return isOpen && document.querySelector('#header .dropdown > a')?.textContent.trim();
      }),
    )
    .toBe('同人圈');
  sendRest();
});

test('no style of the page shows it before it is in Chinese', async () => {
  const body = '<!doctype html><body><style>html, body { opacity: 1 !important }</style>';
  answer('untouched.example/', { body });
  const page = await openPage('untouched.example');
  await loadModule(page, 'extensions/reading-assistant/page-curtain.ts');
  const opacity = await page.evaluate(() => {
    module.hidePage();
    return getComputedStyle(document.body).opacity;
  });
  expect(opacity).toBe('0');
});
