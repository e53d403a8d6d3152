/*
 * Opens chapters and lists of works, mostly with full-page translation on, and checks what is sent
 * to the translation service, what then stands in the page and what is left after a stop.
 * serveTranslations sets how the service answers and returns a list that grows with the requests,
 * so that the texts asked for can be held against the translations shown. Calling it again begins
 * a new list with new answers. Stops and changes of mode are raised as events on the document,
 * except in the last two tests, which use the real button and panel.
 */
import type { Page } from 'puppeteer-core';
import { expect, test } from 'vitest';
import { loadModule } from '../harness/index.ts';
import { tap, useMetaViewport } from '../harness/phone-screen.ts';
import { getBox, inLayer } from './panel-page.ts';
import {
  countTranslations,
  openChapter,
  openSitePage,
  serveTranslations,
} from './translated-page.ts';

/**
 * What loadModule has loaded last, as the functions passed to evaluate see it inside the page.
 */
declare const module: typeof import('./reading-format-module.ts');

const fullPage = { ao3_translation_mode: 'full_page', ao3_auto_translate: true };

/**
 * Sends an event to the extension as its own parts do. The name and detail travel into the page as
 * arguments, because a function passed to evaluate cannot see the variables around it here.
 */
const raise = (page: Page, name: string, detail = {}) =>
  page.evaluate(
    (...[type, data]) => document.dispatchEvent(new CustomEvent(type, { detail: data })),
    name,
    detail,
  );
const pressFloatingButton = (page: Page) => raise(page, 'ao3-fab-clicked');
/**
 * Counts whatever translation leaves in the page: states, language marks, buttons, wrappers and
 * translated text. Zero means that the page is back to what the site sent, so a new kind of mark
 * has to be added here to be noticed.
 */
const countMarks = (page: Page) =>
  page.$$eval(
    '[data-translation-state], [data-translation-rule], [data-detected-lang], [data-dom-index], ' +
      '[class*="ao3-trans"], [class*="ao3-orig"], [class*="ao3-tag"], .translate-me-ao3-wrapper',
    ({ length }) => length,
  );

test('translates all that users wrote, as the reader comes to it', async () => {
  const asked = serveTranslations();
  const page = await openSitePage('/works/1002/chapters/2005?show_comments=true', fullPage);
  await page.waitForSelector('h2 > .ao3-translated-title');
  await page.waitForSelector('h3 > .ao3-translated-title');
  await page.waitForSelector('dd.fandom .ao3-tag-translation');
  expect(await page.$$('.translate-me-ao3-wrapper')).toEqual([]);
  // The comments are still below the screen, so nothing may have been done for them yet. Scrolling
  // to them is what sets them off.
  expect(await page.$$('.comment .ao3-translated-content')).toEqual([]);
  await page.$eval('.comment', (comment) => comment.scrollIntoView());
  await page.waitForSelector('.comment .ao3-translated-content');
  await page.evaluate(() => {
    const comment = document.querySelector('li.comment')!;
    const added = comment.cloneNode(true) as Element;
    added.querySelector('.userstuff')!.innerHTML = '<p>Just posted</p>';
    // A copy takes the marks of the original along. Without removing the states, the new text
    // would pass for one that is already dealt with.
    for (const element of added.querySelectorAll('*')) {
      element.removeAttribute('data-translation-state');
    }
    comment.before(added);
    added.scrollIntoView();
  });
  await expect.poll(() => asked.at(-1)?.texts).toContain('Just posted');

  await pressFloatingButton(page);
  // After the stop, a new hash and a new node must not start the translation again.
  await page.evaluate(() => {
    location.hash = '#footnote';
    document.body.append('The site changes something');
  });
  expect(await countMarks(page)).toBe(0);
  // From here on no request may be added: the second start has to show the title and tags from the
  // answers it already had.
  const { length } = asked;
  await page.evaluate(() => scrollTo(0, 0));
  await pressFloatingButton(page);
  await page.waitForSelector('h2 > .ao3-translated-title');
  await page.waitForSelector('dd.fandom .ao3-tag-translation');
  expect(asked).toHaveLength(length);
});

test('the tags in view do not wait for those of the works before them', async () => {
  const asked = serveTranslations();
  const oneRequestInTwoSeconds = { transEngine: 'openai', openai_keys_array: ['key'] };
  const page = await openSitePage('/tags/The%20Lantern%20Coast%20(TV)/works', {
    ...fullPage,
    ...oneRequestInTwoSeconds,
  });
  await expect.poll(() => asked.length).toBeGreaterThan(0);
  // Passes over the whole list, 800 pixels to a frame, so that works come into view and leave it
  // long before a slow service could answer for them. The height is read again in each turn, as
  // the page may grow meanwhile.
  await page.evaluate(async () => {
    for (let top = 0; top < document.body.scrollHeight; top += 800) {
      scrollTo(0, top);
      await new Promise(requestAnimationFrame);
    }
  });
  const countWaiting = () =>
    page.$$eval('[data-translation-state="processing"]', ({ length }) => length);
  // The works scrolled past have to give up their place in the queue, or far more tags than those
  // in view would be waiting.
  await expect.poll(countWaiting).toBeLessThan(8);
  const lastWorks = 'li.blurb:nth-last-child(-n + 3)';
  await page.waitForSelector(`${lastWorks} .ao3-tag-translation`, { timeout: 12_000 });
  // The last three works have their tags by now. If the works before them had been served first,
  // this would have taken more requests.
  expect(asked.length).toBeLessThan(8);
});

test('a text that grows and one without paragraphs are translated, one in Chinese is not', async () => {
  const asked = serveTranslations();
  // The first </div> ends the element around the bare words, and the last blockquote stands in a
  // div that is left open. This gives three texts: one without paragraphs, one in Chinese and one
  // in English.
  const page = await openChapter(
    `Bare words of the tide
    </div><div class="notes"><blockquote class="userstuff"><p>潮水慢慢地退去，留下了一片沙滩。</p></blockquote>
    </div><div class="summary"><blockquote class="userstuff"><p>The gulls had gone home.</p></blockquote>`,
    { ...fullPage, from_lang: 'script_auto' },
  );
  await expect.poll(() => countTranslations(page)).toBe(2);
  // Being skipped is a state of its own. Waiting for it makes sure that the Chinese text has been
  // looked at, not just left for later.
  await page.waitForSelector('.notes > [data-translation-state="skipped"]');
  await page.$eval('.summary > .userstuff', (text) => {
    text.insertAdjacentHTML('beforeend', '<p>Then one came back.</p>');
  });
  // Two before, and one for the added paragraph: the first paragraph of the summary keeps its
  // translation and is not counted twice.
  await expect.poll(() => countTranslations(page)).toBe(3);
  expect(asked.flatMap(({ texts }) => texts).join()).not.toMatch(/潮水/);
});

test('a paragraph in italics that is tried again is sent and shown once', async () => {
  serveTranslations(() => 'cut-off-json');
  const page = await openChapter('<p><em>The whole reef</em></p>', fullPage, '');
  await page.waitForSelector('.retry-translation-button');
  // Set before the click, so that the second try gets a whole answer and the new list holds
  // nothing of the failed one.
  const asked = serveTranslations();
  await page.click('.retry-translation-button');
  await page.waitForSelector('p .ao3-translated-content[lang]');
  // Leaves time for a second request or a second translation to turn up, which the checks below
  // would otherwise miss.
  await page.evaluate(() => new Promise((resolve) => setTimeout(resolve, 500)));
  expect(await countTranslations(page)).toBe(1);
  expect(asked.flatMap(({ texts }) => texts)).toEqual(['<em>The whole reef</em>']);
});

// The interface translation may put a Chinese word in place of a name it knows. The service must
// still get "Gifts" and not that word.
test('a chapter with a word of the site for a name is sent in English', async () => {
  const asked = serveTranslations();
  const page = await openChapter('<p>Driftwood</p>', fullPage, 'Gifts');
  await page.waitForSelector('h3 > .ao3-translated-title');
  expect(asked.flatMap(({ texts }) => texts)).toContain('Gifts');
});

// Both kinds of text start out below the screen. The first paragraph holds the same word but is a
// different text, so the two requests can be told apart.
test.each([
  { what: 'paragraph', start: '<p id="waiting">', text: 'Sandbank' },
  {
    what: 'text without paragraphs',
    start: '</div><div class="notes"><blockquote id="waiting" class="userstuff">',
    text: 'Skerry',
  },
])('a link that a script adds to a waiting $what is a part of it', async ({ start, text }) => {
  const asked = serveTranslations();
  // The margin of 4000 pixels keeps the second text out of view, which is why just one translation
  // is expected at first.
  const page = await openChapter(
    `<p style="margin-bottom: 4000px">Shoal off ${text}</p>${start}${text}`,
    fullPage,
    '',
  );
  await expect.poll(() => countTranslations(page)).toBe(1);
  // Runs within the page, frame by frame, to add the link as soon as the text is marked and before
  // it is sent. From outside, the way to the browser and back could take longer than that gap.
  await page.$eval('#waiting', async (element) => {
    element.scrollIntoView();
    while (!element.hasAttribute('data-dom-index')) await new Promise(requestAnimationFrame);
    element.insertAdjacentHTML('beforeend', ' <a href="/">with seals</a>');
  });
  await page.waitForSelector('#waiting .ao3-translated-content');
  await page.evaluate(() => new Promise((resolve) => setTimeout(resolve, 500)));
  expect(await countTranslations(page)).toBe(2);
  expect(asked.flatMap(({ texts }) => texts)).toEqual([
    `Shoal off ${text}`,
    `${text} <a href="/">with seals</a>`,
  ]);
});

test('a link that a script adds to a translated text is not translated apart', async () => {
  const asked = serveTranslations();
  const page = await openChapter(
    '</div><div class="notes"><blockquote id="plain" class="userstuff">Skerry',
    fullPage,
    '',
  );
  await page.waitForSelector('#plain > .ao3-translated-content');
  // The link comes first and the paragraph second. Once the paragraph is translated, the link has
  // been seen as well, and its absence from the requests means that it was left alone.
  await page.$eval('#plain', (text) => {
    const original = text.querySelector('.ao3-original-content');
    original?.insertAdjacentHTML('beforeend', ' <a href="/">with seals</a>');
    text.insertAdjacentHTML('beforeend', '<p>A gull came.</p>');
  });
  await expect.poll(() => countTranslations(page)).toBe(2);
  expect(asked.flatMap(({ texts }) => texts)).toEqual(['Skerry', 'A gull came.']);
});

test('a stop within a slow answer leaves one run, which takes that answer, and a change of mode none', async () => {
  const asked = serveTranslations(() => 'slow-answer');
  const page = await openChapter('<p>Ebb one</p><p>Ebb two</p>', fullPage, '');
  await expect.poll(() => asked.length).toBe(1);
  // The first press stops the run while its answer is on the way, the second starts a new one. Two
  // translations from a single request show that the new run took the old answer.
  await pressFloatingButton(page);
  await pressFloatingButton(page);
  await expect.poll(() => countTranslations(page)).toBe(2);
  expect(asked).toHaveLength(1);

  await raise(page, 'ao3-mode-changed', { mode: 'unit' });
  // Not polled: the event must have cleared the page by the time its dispatch returns.
  expect(await countTranslations(page)).toBe(0);
  await page.waitForSelector('.translate-me-ao3-wrapper');
  serveTranslations(() => 'slow-answer');
  // The changed paragraph no longer fits the answer that came before, so the click has to send a
  // new request, and the change of mode falls within it.
  await page.$eval('p', (paragraph) => paragraph.append(' and more'));
  await page.click('.translate-me-ao3-button');
  await page.waitForSelector('p[data-translation-state="translating"]');
  await raise(page, 'ao3-mode-changed', { mode: 'full_page' });
  await raise(page, 'ao3-auto-translate-changed', { enabled: false });
  expect(await countMarks(page)).toBe(0);
});

test('what a reader has stopped stays so when the page is loaded again', async () => {
  serveTranslations();
  const page = await openChapter('<p>Backwash</p>', fullPage, '');
  await expect.poll(() => countTranslations(page)).toBe(1);
  await pressFloatingButton(page);
  await page.reload();
  // Without this wait the count could be zero merely because the extension had not started yet.
  // Stored settings still ask for automatic translation.
  await page.waitForFunction(() => window.yarrowen_running);
  expect(await countMarks(page)).toBe(0);
});

test('the line being read stays where it is when the display changes and translations go', async () => {
  serveTranslations();
  // Line breaks part the one paragraph into blocks, and counting from 0 lets block 50 hold "Verse
  // 50".
  const lines = Array.from({ length: 100 }, (_, i) => `Verse ${i} of the tide`);
  const page = await openChapter(`<p>${lines.join('<br>')}</p>`, fullPage, '');
  const scrollToLine = (number: number) =>
    page.evaluate((i) => {
      document.getElementsByClassName('ao3-text-block')[i]!.scrollIntoView();
    }, number);
  await expect.poll(() => countTranslations(page)).toBeGreaterThan(20);
  await scrollToLine(50);
  await page.waitForSelector('.ao3-text-block:nth-of-type(60) > .ao3-translated-content');
  await scrollToLine(50);
  const getTopLine = () =>
    page.evaluate(() => document.caretPositionFromPoint(30, 30)?.offsetNode.textContent);
  // One line up or down is allowed for, as a translation or a gap may lie at the point that is
  // read.
  const place = /Verse (?:49|50|51) /;
  expect(await getTopLine()).toMatch(place);
  await loadModule(page, 'tests/reading-assistant/reading-format-module.ts');
  for (const mode of ['translation_only', 'bilingual']) {
    await page.evaluate((chosen) => module.applyDisplayModeChange(chosen), mode);
    expect(await getTopLine()).toMatch(place);
  }
  await pressFloatingButton(page);
  expect(await getTopLine()).toMatch(place);
});

test('a tap on the floating button starts and ends it, and a light tells how it goes', async () => {
  serveTranslations(() => 'slow-answer');
  const page = await openChapter('<p>Flotsam</p>', { ao3_translation_mode: 'full_page' }, '');
  await useMetaViewport(page);
  // The tap goes to fixed coordinates and hits nothing unless the button is there.
  await getBox(page, '#ao3-trans-fab');
  const tapButton = async () => {
    await tap(page, { x: 394, y: 686 });
    // Else the next one would count as a slip.
    await page.evaluate(() => new Promise((resolve) => setTimeout(resolve, 300)));
  };
  // The state is the last part of the class name, after the final hyphen.
  const getLight = () =>
    page.$eval(inLayer('#ao3-fab-status-light'), ({ className }) => className.split('-').at(-1));
  expect(await getLight()).toBe('idle');
  await tapButton();
  await expect.poll(getLight).toBe('translating');
  await tapButton();
  await expect.poll(getLight).toBe('idle');
  expect(await countMarks(page)).toBe(0);
  serveTranslations(() => 'cut-off-json');
  // Else the slow answer would do for it.
  await page.$eval('p', (paragraph) => paragraph.append(' and jetsam'));
  await tapButton();
  await expect.poll(getLight).toBe('error');
  // The slow answer has to be in place before the click, as it keeps the light at "retrying" long
  // enough to be read.
  serveTranslations(() => 'slow-answer');
  await page.click('.retry-translation-button');
  await expect.poll(getLight).toBe('retrying');
});

test('readers switch the buttons on and off in the panel', async () => {
  serveTranslations(() => 'slow-answer');
  const page = await openChapter('<p>Jetsam</p>', { enable_transDesc: false }, '');
  // Clicks from within the page, which works on an input even where a styled switch covers it.
  const press = () =>
    page.$eval(inLayer('#setting-master-switch'), (input) => (input as HTMLInputElement).click());
  await press();
  await page.waitForSelector('.translate-me-ao3-button');
  await page.click('.translate-me-ao3-button');
  await page.waitForSelector('p[data-translation-state="translating"]');
  // Switched off in the middle of a translation: both the buttons and the unfinished paragraph
  // have to leave no mark.
  await press();
  expect(await countMarks(page)).toBe(0);
});
