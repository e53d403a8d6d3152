/*
 * Sends pages to the browser in pieces and checks what a reader sees on the way. The first test
 * records the visible English while a page arrives and compares it with the finished page, then
 * with the same page sent at once. The second holds back the main part to look at the menu alone,
 * and the third tries the curtain against styles that oppose it.
 */
import { Readable } from 'node:stream';
import { expect, test } from 'vitest';
import type * as PageCurtain from '../../../extensions/reading-assistant/page-curtain.ts';
import { answer, loadModule, openPage } from '../../harness/index.ts';
import { answerSlowly } from '../slow-answer.ts';
import { sitePages } from './site-pages.ts';

declare const module: typeof PageCurtain;

declare global {
  /** The English that each frame has shown. */
  var englishInFrames: string[][] | undefined;
}

function noteEnglish(): void {
  const texts: string[] = [];
  const walker = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT);
  while (walker.nextNode()) {
    const { data, parentElement } = walker.currentNode as Text;
    // checkVisibility takes no account of clip-path, so text hidden that way is looked for by the
    // inline style of its ancestors.
    const isShown =
      parentElement?.checkVisibility() && !parentElement.closest('[style*=clip-path]');
    // Three letters in a row make a word, so "AO3" does not count as English.
    if (isShown && /[a-z]{3}/i.test(data)) texts.push(data.trim());
  }
  (window.englishInFrames ??= []).push(texts);
}

test.each([
  { path: '/' },
  { path: '/about' },
  { path: '/invite_requests' },
  { path: '/works/1099' },
  { path: '/users/quietlantern/muted/users', loggedIn: true, stallsAfter: 'will not:' },
  { path: '/collections', loggedIn: true, stallsAfter: 'Sun</abbr>' },
  { path: '/works/search?commit=Search&work_search%5Bquery%5D=lamp' },
  { path: '/tags/The%20Lantern%20Coast%20(TV)/works', loggedIn: true },
  { path: '/users/saltmarsh_owl', loggedIn: true },
  { path: '/works/1001', loggedIn: true },
])('$path arrives slowly and shows no English that turns Chinese', async (row) => {
  const { path, loggedIn = false, stallsAfter = '</h2>' } = row;
  const { markup } = sitePages.find((page) => page.path === path && page.loggedIn === loggedIn)!;
  // It stalls once more on the way.
  const delay = `<!--${' '.repeat(40_000)}-->`;
  // Only the first place is replaced, so the extra 40,000 spaces come once.
  const stalling = markup.replace(stallsAfter, `${stallsAfter}${delay}`);
  answerSlowly(`archiveofourown.org${path}`, stalling, noteEnglish);
  const page = await openPage(`archiveofourown.org${path}`, { loggedIn });
  await page.waitForFunction(() => window.yarrowen_running);
  const frames = await page.evaluate(() => window.englishInFrames!);
  // Guards the check below, which would pass with nothing recorded.
  expect(frames.filter((texts) => texts.length > 0).length).toBeGreaterThan(2);
  // What stays to the end are names.
  const readText = () => page.$eval('body', ({ textContent }) => textContent);
  const final = await readText();
  // English that was visible in some frame but is gone from the final text has been translated too
  // late.
  const replaced = frames.flat().filter((text) => !final.includes(text));
  expect(new Set(replaced)).toEqual(new Set());

  answer(`archiveofourown.org${path}`, { body: markup });
  await page.reload();
  await page.waitForFunction(() => window.yarrowen_running);
  expect(final, 'It reads as if it had come at once').toBe(await readText());
});

test('the menu is in Chinese while the main part is still to come', async () => {
  const { markup } = sitePages.find(({ path }) => path === '/works/search')!;
  const start = markup.indexOf('<div id="main"');
  // The promise puts its own resolve function here at once, before the generator can wait for it.
  let sendRest = () => {};
  const isAwaited = new Promise<void>((resolve) => (sendRest = resolve));
  async function* send() {
    yield markup.slice(0, start);
    await isAwaited;
    yield markup.slice(start);
  }
  answer('archiveofourown.org/works/search', () => ({ body: Readable.from(send()) }));
  const page = await openPage('archiveofourown.org/works');
  // Not awaited, since the page can't finish loading until sendRest is called below.
  void page.goto('https://archiveofourown.org/works/search').catch(() => {});
  await expect
    .poll(() =>
      page.evaluate(() => {
        const menu = document.querySelector('#header .dropdown > a');
        // The state "loading" proves that the rest has not arrived yet.
        const isShown = document.readyState === 'loading' && !menu?.closest('[style*=clip-path]');
        return isShown && menu?.textContent.trim();
      }),
    )
    .toBe('同人圈');
  sendRest();
});

test('no style of the page shows it before it is in Chinese', async () => {
  const style = 'html, body { opacity: 1 !important; clip-path: none !important }';
  answer('untouched.example/', { body: `<!doctype html><style>${style}</style><p>English` });
  const page = await openPage('untouched.example');
  await loadModule(page, 'extensions/reading-assistant/page-curtain.ts');
  const shown = await page.evaluate(() => {
    // Measured before the page is hidden, so both looks go to the same point.
    const { left, top } = document.querySelector('p')!.getBoundingClientRect();
    const look = () => document.elementFromPoint(left, top)?.tagName;
    module.hidePage();
    const before = look();
    module.showPage();
    // Six characters are enough to show that no attribute stays behind on the root element.
    return [before, look(), document.documentElement.outerHTML.slice(0, 6)];
  });
  expect(shown).toEqual(['HTML', 'P', '<html>']);
});
