/*
 * Checks that the reader's place holds when translations come or go, the format changes, the phone
 * turns or the page loads again. A test typically opens a long chapter, moves to a known place,
 * changes something and measures again by paragraph number, letter or pixels. Changes of the
 * layout have to be finished before a measurement, so the helpers wait for translations and for
 * scrolling to end. Some tests hold a page in the middle of loading with a stream that stays open
 * until push(null) ends it.
 */
import { Readable } from 'node:stream';
import type { Page } from 'puppeteer-core';
import { expect, test } from 'vitest';
import { answer } from '../harness/index.ts';
import { resizeScreen, swipe, tap, useMetaViewport } from '../harness/phone-screen.ts';
import { afterUse, evaluateInBrowserWindow, getBrowser } from '../harness/session.ts';
import { addToStorage } from './extension-storage.ts';
import { countTranslations, openChapter, serveTranslations } from './translated-page.ts';

const address = 'https://archiveofourown.org/works/77/chapters/78';
const fullPage = { ao3_translation_mode: 'full_page', ao3_auto_translate: true };

/** A long chapter; its texts are no other test's. */
function writeChapter(word: string): string {
  // Paragraphs hold one to four sentences in turn, so their heights differ. The number makes each
  // text unique, which the count of texts asked for twice relies on. The colon lets a search tell
  // paragraph 6 from paragraph 60.
  const paragraphs = Array.from({ length: 120 }, (_, i) => {
    const sentence = `The ${word} went out and left the gulls to walk about like clerks. `;
    return `<p>${word} ${i}: ${sentence.repeat(1 + (i % 4))}</p>`;
  });
  return paragraphs.join('');
}

/** Reads on until the given paragraph stands at the top, translated as all before it. */
async function readTo(page: Page, number: number): Promise<void> {
  // Steps are five paragraphs long, or shorter for a number below five: 40 gives 0, 5, 10 and so
  // on to 40, and 1 gives 0 and 1. The number must be at least 1, since 0 would make the step 0.
  // Above five it has to be a multiple of five, or the loop stops short of it.
  for (let i = 0; i <= number; i += Math.min(5, number)) {
    await page.$$eval('p', (paragraphs, index) => paragraphs[index]!.scrollIntoView(), i);
    // The index counts from 0 and nth-of-type from 1, hence the added 1.
    await page.waitForSelector(`p:nth-of-type(${i + 1}) > .ao3-translated-content`);
  }
  const isWaiting =
    'p:is([data-translation-state="queued"], [data-translation-state="translating"])';
  // A translation that arrived later could still move the text after the caller has measured it.
  await expect.poll(() => page.$(isWaiting)).toBeNull();
}

/** The number of the paragraph at the top of the screen. */
const getTopParagraph = (page: Page) =>
  page.$$eval('p', (paragraphs) =>
    paragraphs.findIndex(
      (paragraph) => paragraph.getBoundingClientRect().bottom > visualViewport!.offsetTop + 6,
    ),
  );

/** Uses the browser's "Find in page". */
const findInPage = (text: string) =>
  evaluateInBrowserWindow(`new Promise((resolve) => {
    const { finder } = gBrowser.selectedBrowser;
    finder.addResultListener({ onFindResult: resolve });
    finder.fastFind('${text}', false, false);
  })`);

async function reloadTab(page: Page): Promise<Page> {
  await page.reload();
  return page;
}

/** Does what phones do with tabs behind others when they need the memory, and comes back to it. */
async function dropTab(page: Page): Promise<Page> {
  await page.bringToFront();
  // A selected tab cannot be discarded, so another one is opened and selected first. The flush
  // hands the tab's latest state to the session store before its content is thrown away, and
  // selecting the tab again restores it from there.
  await evaluateInBrowserWindow(`(async () => {
    const { TabStateFlusher } = ChromeUtils.importESModule(
      'resource:///modules/sessionstore/TabStateFlusher.sys.mjs',
    );
    const tab = gBrowser.selectedTab;
    const other = gBrowser.addTrustedTab('about:blank');
    gBrowser.selectedTab = other;
    await TabStateFlusher.flush(tab.linkedBrowser);
    gBrowser.discardBrowser(tab, true);
    gBrowser.selectedTab = tab;
    gBrowser.removeTab(other);
  })()`);
  // The restored tab gets a new page object, so it is looked up by its address, and callers must
  // go on with the page returned here.
  const findPage = async () => {
    const pages = await (await getBrowser()).pages();
    return pages.find((restored) => restored.url() === address);
  };
  await expect.poll(findPage).toBeDefined();
  const restored = (await findPage())!;
  // The page that is closed after the test is the one before.
  afterUse(() => restored.close());
  return restored;
}

test('the paragraph at the top stays there when the display or the format changes', async () => {
  serveTranslations();
  const page = await openChapter(writeChapter('Tide'), fullPage, '');
  await readTo(page, 30);
  const getHeight = () => page.evaluate(() => document.documentElement.scrollHeight);
  for (const change of [
    { translation_display_mode: 'translation_only' },
    { translation_display_mode: 'bilingual' },
    { ao3_formatting_profiles: [{ id: 'fmt_default', params: { fontSize: '150' } }] },
    { ao3_formatting_profiles: [{ id: 'fmt_default', params: { margins: '20' } }] },
  ]) {
    // The height shows when a change has reached the layout. Without this wait the paragraph could
    // be checked before anything has moved. Each change in the list must therefore alter the
    // height, which is why the display goes to translations alone and then back.
    const height = await getHeight();
    await addToStorage(change);
    await expect.poll(getHeight).not.toBe(height);
    // The top paragraph is the first whose lower edge lies more than 6 pixels below the top of the
    // screen, so a sliver of the one before does not count.
    expect(await getTopParagraph(page), JSON.stringify(change)).toBe(30);
  }
});

test.each([
  { what: 'a reload', mode: 'unit', display: 'bilingual', word: 'Ebb', restore: reloadTab },
  {
    what: 'the phone has dropped the tab',
    mode: 'full_page',
    display: 'translation_only',
    word: 'Flood',
    restore: dropTab,
  },
])('after $what the reader is where she was', async ({ mode, display, word, restore }) => {
  // The list keeps growing through the reload, so it holds the requests from before and after it.
  const asked = serveTranslations();
  const page = await openChapter(
    writeChapter(word),
    {
      ao3_translation_mode: mode,
      translation_display_mode: display,
    },
    '',
  );
  // Unit mode is started with a button in the page, full-page mode with the event that is sent
  // here directly.
  if (mode === 'unit') await page.click('.translate-me-ao3-button');
  else await page.evaluate(() => document.dispatchEvent(new CustomEvent('ao3-fab-clicked')));
  await readTo(page, 40);
  const count = await countTranslations(page);
  const restored = await restore(page);
  // The place is compared only once as many translations are back as before, because they push the
  // text down as they come in.
  await expect.poll(() => countTranslations(restored)).toBeGreaterThanOrEqual(count);
  await expect.poll(() => getTopParagraph(restored)).toBe(40);
  const texts = asked.flatMap((request) => request.texts);
  // A set drops repeated texts. If a restored paragraph were sent again, the list would be longer
  // than the set.
  expect(texts, 'nothing is paid for twice').toHaveLength(new Set(texts).size);
});

test('a page that still arrives shows the line she was at, and lets her go on from there', async () => {
  serveTranslations();
  const script = 'slow.example/script.js';
  // The first load gets a complete script and can finish. Only the reload meets the open stream.
  answer(script, { body: '' });
  const page = await openChapter(
    `${writeChapter('Spring')}<script src="https://${script}"></script>`,
    fullPage,
    '',
  );
  await readTo(page, 40);
  // A stream that yields nothing keeps the script unfinished. The parser waits for it, so the
  // document stays in the loading state with the chapter already there.
  const rest = new Readable({ read() {} });
  answer(script, { body: rest });
  // Waiting here would block the test, since the reload is done only when the page has loaded, and
  // the stream that holds it up is ended further down.
  const reload = page.reload();
  await page.waitForFunction(() => document.readyState === 'loading');
  await expect.poll(() => getTopParagraph(page)).toBe(40);
  // The touch and the scrolling after it are the reader going on. From then on paragraph 60
  // counts, and a page that still held on to 40 would pull her back.
  await tap(page, { x: 200, y: 400 });
  await page.$$eval('p', (paragraphs) => paragraphs[60]!.scrollIntoView());
  rest.push(null);
  await reload;
  await page.waitForSelector('p:nth-of-type(61) > .ao3-translated-content');
  expect(await getTopParagraph(page)).toBe(60);
});

test.each([
  {
    what: 'a picture',
    markup: `<img src="data:image/svg+xml,<svg xmlns='http://www.w3.org/2000/svg' width='300' height='700'/>">`,
  },
  { what: 'a gap', markup: '<b style="display: block; padding-bottom: 500px">Soundings</b>' },
])('with $what at the top, the reader is back there after a reload', async ({ what, markup }) => {
  serveTranslations();
  const lastPicture = 'slow.example/last.png';
  // The hidden picture at the end delays only the load event, not the parsing, so the text is
  // complete while the page still counts as loading.
  answer(lastPicture, { body: '' });
  const page = await openChapter(
    `${writeChapter(what)}<div id="chart">${markup}</div><p style="margin-bottom: 2000px">After ${what}</p>
      <img hidden src="https://${lastPicture}">`,
    fullPage,
    '',
  );
  const getTop = () => page.$eval('#chart', (chart) => chart.getBoundingClientRect().top);
  const isNextTranslated = '#chart + p > .ao3-translated-content';
  await page.$eval('#chart', (chart) => chart.scrollIntoView());
  await page.waitForSelector(isNextTranslated);
  // Listening starts before the scrolling, so that its end cannot be missed. If the chart stands
  // at 30, the page moves by 130, which leaves its top 100 pixels above the window.
  await page.$eval('#chart', async (chart) => {
    const end = new Promise((resolve) => document.addEventListener('scrollend', resolve));
    scrollBy(0, chart.getBoundingClientRect().top + 100);
    await end;
  });
  // A busy machine may take longer for the translations than the place is kept after the load.
  const rest = new Readable({ read() {} });
  answer(lastPicture, { body: rest });
  // Waiting for the load event would never end while the picture is open.
  await page.reload({ waitUntil: 'domcontentloaded' });
  await page.waitForSelector(isNextTranslated);
  // A precision of -1 allows a difference of less than 5 pixels: -96 passes and -106 does not.
  await expect.poll(getTop).toBeCloseTo(-100, -1);
  rest.push(null);
});

/**
 * Neither way sends the page a touch, a turn of the wheel or a key, so the reader's leaving has to
 * be noticed without them.
 */
const departures: { way: string; go: (page: Page) => Promise<unknown> }[] = [
  {
    way: 'a link that a script follows',
    go: (page) => page.$eval('a[href="#last"]', (link) => (link as HTMLElement).click()),
  },
  {
    way: 'the browser’s search',
    go: () => findInPage('The last line'),
  },
];
test.each(departures)('$way leads away while a page loads again', async ({ way, go }) => {
  const picture = 'slow.example/picture.png';
  answer(picture, { body: '' });
  const page = await openChapter(
    `${writeChapter(way)}<a href="#last">End</a><p id="last">The last line</p>
      <img hidden src="https://${picture}">`,
    {},
    '',
  );
  await page.evaluate(async () => {
    // As in the site's own links to chapters. The browser selects the start of that part.
    location.hash = 'workskin';
    const end = new Promise((resolve) => document.addEventListener('scrollend', resolve));
    document.querySelectorAll('p')[40]!.scrollIntoView();
    await end;
  });
  const rest = new Readable({ read() {} });
  answer(picture, { body: rest });
  await page.reload({ waitUntil: 'domcontentloaded' });
  await page.waitForFunction(() => window.yarrowen_running);
  // Moving to the top and finding paragraph 40 there again shows that the place is still being
  // held. Only then does it mean something that the departure below succeeds.
  await page.evaluate(() => scrollTo(0, 0));
  await expect.poll(() => getTopParagraph(page)).toBe(40);
  await go(page);
  // The page hears of it with the next frame.
  await page.evaluate(() => new Promise(requestAnimationFrame));
  // The last line lies far below paragraph 40, so it is in the window only if the page let go of
  // the old place.
  const isShown = await page.$eval(
    '#last',
    (last) => last.getBoundingClientRect().top < innerHeight,
  );
  expect(isShown).toBe(true);
  rest.push(null);
});

/**
 * Counted in letters, as the tolerance for being at the same line. The long texts below have 500
 * sentences of 33 letters, 16,500 in all, so this is less than one percent.
 */
const lineLength = 110;

/**
 * Gives the offset of the letter in the middle of the window, 15 pixels below its top. Offsets
 * count within one text node, so they can be compared only where the paragraph is a single run of
 * text.
 */
const getTopLetter = (page: Page) =>
  page.evaluate(() => document.caretPositionFromPoint(innerWidth / 2, 15)!.offset);

const readToLastFifth = (page: Page) =>
  page.evaluate(async () => {
    const end = new Promise((resolve) => document.addEventListener('scrollend', resolve));
    scrollTo(0, 0.8 * document.documentElement.scrollHeight);
    await end;
  });

test.each([
  { what: 'paragraph', settings: {} },
  { what: 'translation', settings: fullPage },
])('a phone turned again and again shows the same line of a long $what', async (row) => {
  serveTranslations();
  const page = await openChapter(
    `<p>${'The tide left the gulls to walk. '.repeat(500)}</p>`,
    row.settings,
    '',
  );
  await useMetaViewport(page);
  if (row.what === 'translation') await page.waitForSelector('.ao3-translated-content');
  await readToLastFifth(page);
  const letter = await getTopLetter(page);
  // The letter is compared with the one from before the first turn, not with the last result. A
  // small shift at each turn would add up over six turns and fail.
  for (const width of [800, 400, 800, 400, 800, 400]) {
    await resizeScreen(page, width, 1200 - width);
    await expect
      .poll(async () => Math.abs((await getTopLetter(page)) - letter))
      .toBeLessThan(lineLength);
  }
});

test('who reads on in a long translation is at the same line of the text when it goes', async () => {
  serveTranslations();
  const text = 'The tide left the gulls to talk. '.repeat(500);
  const page = await openChapter(`<p>${text}</p>`, fullPage, '');
  await page.waitForSelector('.ao3-translated-content');
  await readToLastFifth(page);
  // At four fifths of the height the window is past the original and within the translation below
  // it. If both are equally high, that is 60 percent of the way through the translation.
  const letter = await getTopLetter(page);
  await page.evaluate(() => document.dispatchEvent(new CustomEvent('ao3-fab-clicked')));
  await expect.poll(() => countTranslations(page)).toBe(0);
  // The letter was counted in the translation and is now counted in the original, so the
  // comparison works only while both are about equally long.
  expect(Math.abs((await getTopLetter(page)) - letter)).toBeLessThan(lineLength);
});

test('a footnote is found where only translations are shown', async () => {
  serveTranslations();
  // The wide margins keep the note off the screen while the link is in view, so only a real jump
  // can bring it to the top.
  const page = await openChapter(
    `<p>Kelp<a href="#note">1</a></p><hr style="margin: 2000px 0">
    <p>It <a id="note">grows</a> fast.</p><hr style="margin: 2000px 0">`,
    { ...fullPage, translation_display_mode: 'translation_only' },
    '',
  );
  await readTo(page, 1);
  // With translations alone on show, the original text that holds the target is hidden, and the
  // browser cannot scroll to something that has no box.
  await page.$eval('.ao3-translated-content > a[href]', (link) => {
    scrollTo(0, 0);
    (link as HTMLElement).click();
  });
  expect(await getTopParagraph(page)).toBe(1);
});

/** Translates the page, or clears it, and tells how far a paragraph moves on the screen by that. */
async function toggleTranslation(page: Page, number: number): Promise<number> {
  // The offset of the visual viewport is taken off, so the distance is right for a reader who has
  // zoomed in, too.
  const getTop = () =>
    page.$$eval(
      'p',
      (paragraphs, i) => paragraphs[i]!.getBoundingClientRect().top - visualViewport!.offsetTop,
      number,
    );
  const isTranslated = (await countTranslations(page)) > 0;
  const top = await getTop();
  await page.evaluate(() => document.dispatchEvent(new CustomEvent('ao3-fab-clicked')));
  const translation = `p:nth-of-type(${number + 1}) > .ao3-translated-content`;
  // Waits for the translation to vanish if the page had any, and to appear if it had none. The
  // paragraph must be near the screen, since it has to be translated for this to end.
  await page.waitForSelector(translation, { hidden: isTranslated });
  return Math.abs((await getTop()) - top);
}

/** The finger rests before it lifts, so that the page stops with it. */
const swipeUp = (page: Page) =>
  swipe(
    page,
    [600, 550, 500, 500, 500, 500, 500, 500, 500, 500].map((y) => ({ x: 200, y })),
  );

async function scrollToRest(page: Page, scroll: (page: Page) => Promise<unknown>): Promise<void> {
  const start = await page.evaluate(() => visualViewport!.pageTop);
  await scroll(page);
  // Scrolling is over when the place differs from the start and stays the same for 100 ms. Without
  // the first condition, a page that has not begun to move would already count as resting.
  await page.waitForFunction(
    async (before) => {
      const top = visualViewport!.pageTop;
      await new Promise((resolve) => setTimeout(resolve, 100));
      return top !== before && top === visualViewport!.pageTop;
    },
    {},
    start,
  );
}

test.each(['bilingual', 'translation_only'])(
  'what is found in the page stays on the screen (%s)',
  async (display) => {
    serveTranslations();
    const settings = { ao3_translation_mode: 'full_page', translation_display_mode: display };
    const page = await openChapter(writeChapter(display), settings, '');
    await findInPage(`${display} 6:`);
    // Less than 2 pixels leaves room for rounding, but not for a line of text.
    expect(await toggleTranslation(page, 6)).toBeLessThan(2);
  },
);

test.each<{ way: string; scroll: (page: Page) => Promise<unknown> }>([
  {
    way: 'finger',
    scroll: swipeUp,
  },
  { way: 'wheel', scroll: (page) => page.mouse.wheel({ deltaY: 100 }) },
  { way: 'key', scroll: (page) => page.keyboard.press('ArrowDown') },
])(
  'who scrolls on by $way from what she has found keeps her line, until she finds it again',
  async ({ way, scroll }) => {
    serveTranslations();
    const page = await openChapter(writeChapter(way), { ao3_translation_mode: 'full_page' }, '');
    await findInPage(`${way} 6:`);
    await scrollToRest(page, scroll);
    const line = await getTopParagraph(page);
    expect(await toggleTranslation(page, line)).toBeLessThan(2);
    // This clears the translations again, so that the search and the last measurement start from
    // the same state as the first.
    await toggleTranslation(page, line);
    await findInPage(`${way} 6:`);
    // The scrolling had made another line the one to keep. After the new search it must be the
    // found paragraph again.
    expect(await toggleTranslation(page, 6)).toBeLessThan(2);
  },
);

test.each([
  { where: 'further up', number: 2 },
  { where: 'further down', number: 110 },
])('who goes back from what she has found $where keeps her line', async ({ where, number }) => {
  serveTranslations();
  const page = await openChapter(writeChapter(where), { ao3_translation_mode: 'full_page' }, '');
  // Changing the hash adds an entry to the history, and the one before it remembers paragraph 60.
  // Going back therefore leads there, from a find above it at 2 or below it at 110.
  await page.evaluate(() => {
    document.querySelectorAll('p')[60]!.scrollIntoView();
    location.hash = 'workskin';
  });
  await findInPage(`${where} ${number}:`);
  await scrollToRest(page, () => page.goBack());
  // It is paragraph 60 that must stay, although the search was the last thing to select text.
  expect(await toggleTranslation(page, 60)).toBeLessThan(2);
});

/** Does what two fingers do. The screen then shows the middle of the window. */
const zoomIn = () =>
  evaluateInBrowserWindow(`new Promise((resolve) => {
    const { messageManager } = gBrowser.selectedBrowser;
    messageManager.addMessageListener('zoomed', resolve);
    messageManager.loadFrameScript(\`data:,{
      const { windowUtils } = content;
      windowUtils.setResolutionAndScaleTo(2.5);
      windowUtils.scrollToVisual(100, content.scrollY + 250, 0, 0);
      sendAsyncMessage('zoomed');
    }\`, false);
  })`);

test('a reader who has zoomed in keeps her line', async () => {
  serveTranslations();
  const page = await openChapter(writeChapter('Zoom'), { ao3_translation_mode: 'full_page' }, '');
  await useMetaViewport(page);
  await page.waitForFunction(() => window.yarrowen_running);
  await zoomIn();
  await scrollToRest(page, swipeUp);
  const line = await getTopParagraph(page);
  // At the very start of the chapter there is little above the line that could move it, so the
  // reader has to be further down for the test to mean anything.
  expect(line).toBeGreaterThan(1);
  expect(await toggleTranslation(page, line)).toBeLessThan(2);
  // The same line must also come back after a reload, once as many translations are there as
  // before.
  const count = await countTranslations(page);
  await page.reload();
  await expect.poll(() => countTranslations(page)).toBeGreaterThanOrEqual(count);
  await expect.poll(() => getTopParagraph(page)).toBe(line);
});
