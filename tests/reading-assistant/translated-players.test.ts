import type { Page } from 'puppeteer-core';
import { expect, test } from 'vitest';
import { answer, requestsTo, styleOf } from '../harness/index.ts';
import { countTranslations, openChapter, serveTranslations } from './translated-page.ts';

const player = (name: string) =>
  `<iframe src="/player?${name}" style="width: 12em; height: 4em"></iframe>`;
/** A second of sound: samples of one byte, 8,000 a second, after the head of a WAV file. */
const silence = `data:audio/wav;base64,${Buffer.concat([
  Buffer.from(
    '524946466400000057415645666d74201000000001000100401f0000401f00000100080064617461401f0000',
    'hex',
  ),
  Buffer.alloc(8000, 128),
]).toString('base64')}`;
const text = `
  <p>Listen <b style="font-size: 20px">to <a href="/song">this</a></b> ${player('paragraph')} song</p>
  <p>One<br>Two ${player('line')}<br>Three</p>
  <blockquote><p>Four</p>Five ${player('beside-blocks')}</blockquote>
  <p>Six <audio controls loop muted src="${silence}"></audio></p>
  <p><b class="film"><iframe src="/player?film"></iframe></b> Seven</p>
  <p><b style="line-height: 2em">Eight ${player('words')}</b></p>
  <details><summary><a name="note">Nine</a></summary></details>`;
/** Gives a player its size, and says who speaks. */
const skin = `
  .film { position: relative; display: inline-block; width: 12em; }
  .film::before { display: block; padding-top: 50%; content: ''; }
  .film iframe { position: absolute; inset: 0; width: 100%; height: 100%; border: 0; }
  b::after { font: 20px serif; content: 'Ann'; }`;

async function openTranslated(display: string, values: object = {}): Promise<Page> {
  serveTranslations();
  answer('archiveofourown.org/player', { body: '<!doctype html>Player' });
  const page = await openChapter(text, { translation_display_mode: display, ...values });
  const button = await page.waitForSelector('.translate-me-ao3-button');
  await page.focus('[role="article"] a');
  await page.$eval('audio', (audio) => audio.play());
  // A tap would take the focus.
  await button!.evaluate((element) => (element as HTMLElement).click());
  await expect.poll(() => countTranslations(page)).toBe(10);
  return page;
}

const isLinkFocused = (page: Page) => page.evaluate(() => document.activeElement?.matches('p a'));
const isPlaying = (page: Page) => page.$eval('audio', ({ paused }) => !paused);

test('players go on and a link keeps the focus while their text is translated and cleared', async () => {
  const page = await openTranslated('bilingual');
  expect(await page.$$eval('iframe, audio', ({ length }) => length)).toBe(6);
  expect(await isLinkFocused(page)).toBe(true);
  expect(await isPlaying(page)).toBe(true);
  await page.evaluate(() => {
    const detail = { mode: 'unit' };
    document.dispatchEvent(new CustomEvent('ao3-mode-changed', { detail }));
  });
  await expect.poll(() => countTranslations(page)).toBe(0);
  expect(await isLinkFocused(page)).toBe(true);
  expect(await isPlaying(page)).toBe(true);
  // Whatever a frame loads again would ask for its page once more.
  await page.evaluate(() => fetch('/player?end'));
  const queries = requestsTo('archiveofourown.org/player').map(({ url }) => new URL(url).search);
  const names = ['beside-blocks', 'end', 'film', 'line', 'paragraph', 'words'];
  expect(queries.toSorted()).toEqual(names.map((name) => `?${name}`));
});

test('a translation alone has the player of its original, and nothing else of it', async () => {
  const page = await openTranslated('translation_only');
  await page.addStyleTag({ content: skin });
  const originals = await page.$$eval('.ao3-original-content:has(iframe, audio)', (parts) =>
    parts.map((part) => {
      const shown = part.querySelector('iframe, audio')!;
      return {
        isPlayerShown: shown.clientWidth > 0 && shown.checkVisibility({ visibilityProperty: true }),
        room: part.getBoundingClientRect().height - shown.getBoundingClientRect().height,
        text: (part as HTMLElement).innerText.trim(),
      };
    }),
  );
  expect(originals).toEqual(
    Array.from({ length: 6 }, () => ({ isPlayerShown: true, room: 0, text: '' })),
  );
  expect(await page.$('.ao3-translated-content .film')).toBeNull();
  await page.focus('.ao3-original-content a');
  expect(await isLinkFocused(page)).toBe(false);
});

test('players above translations alone have the whole width, however lines are indented', async () => {
  const page = await openTranslated('translation_only', {
    ao3_formatting_profiles: [{ id: 'fmt_default', params: { indent: 'force_indent' } }],
  });
  expect(await styleOf(page, '.ao3-translated-content', 'text-indent')).toBe('32px');
  const indents = await page.$$eval('iframe, audio', (players) =>
    players.map((player) => {
      const paragraph = player.closest('p, blockquote')!;
      return player.getBoundingClientRect().left - paragraph.getBoundingClientRect().left;
    }),
  );
  expect(indents).toEqual([0, 0, 0, 0, 0, 0]);
  // The original of a failed one is there to be read.
  await page.$eval('p', (paragraph) => (paragraph.dataset['translationState'] = 'error'));
  expect(await styleOf(page, '.ao3-original-content', 'margin-left')).toBe('32px');
});

test('a translation alone stands beside the arrow that opens it, though links lead to its original', async () => {
  const page = await openTranslated('translation_only');
  const getHeight = () => page.$eval('summary', ({ clientHeight }) => clientHeight);
  const height = await getHeight();
  // The browser need not lay out the rest, which can be a whole book.
  const keptTexts = await page.$$eval('.ao3-original-content:not(:has(iframe, audio))', (parts) =>
    parts.filter((part) => part.checkVisibility()).map((part) => part.textContent),
  );
  expect(keptTexts).toEqual(['Nine']);
  await page.$eval('summary .ao3-original-content', (original) => original.remove());
  expect(height).toBe(await getHeight());
});
