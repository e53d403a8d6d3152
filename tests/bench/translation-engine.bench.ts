/*
 * Measures three kinds of work on a long chapter: cutting it into units, scrolling it while the
 * engine watches, and deleting its cached translations. The tests share one page, whose log
 * settings and cache database are made ready first, and `setChapter` replaces its body for them.
 * Cutting and deleting are compared between 1,000 and 5,000 paragraphs, scrolling between the same
 * chapter with and without the engine.
 */
import type { Page } from 'puppeteer-core';
import { beforeAll, test } from 'vitest';
import { loadModule, openPage } from '../harness/index.ts';
import { addValueStore } from '../reading-assistant/value-store.ts';
import { measure, printRatio } from './measure.ts';

declare const module: typeof import('../reading-assistant/page-cache-modules.ts');

let page: Page;

beforeAll(async () => {
  page = await openPage('lighthouse.example', { phone: true });
  // The log level is stored before `readConfig` looks for it.
  await addValueStore(page, { ao3_log_level: 'OFF' });
  await loadModule(page, 'tests/reading-assistant/page-cache-modules.ts');
  await page.evaluate(async () => {
    module.Logger.readConfig();
    await module.TranslationCacheDB.init();
  });
});

/** A chapter in paragraphs of their own, or as the lines of a single one. */
async function setChapter(length: number, isLineBroken = false): Promise<void> {
  await page.evaluate(
    (count, isOneParagraph) => {
      const text = 'The lamp on the stair went out, and nobody had seen who turned it down. ';
      const region = document.createElement('div');
      region.className = 'userstuff';
      const paragraph = document.createElement('p');
      for (let i = 0; i < count; i++) {
        const emphasis = document.createElement('em');
        emphasis.append(`Line ${i}.`);
        const parent = isOneParagraph ? paragraph : document.createElement('p');
        parent.append(text, emphasis, text.slice(i % 50));
        if (isOneParagraph) parent.append(document.createElement('br'));
        else region.append(parent);
      }
      // The single paragraph joins the region once it holds all its lines.
      if (isOneParagraph) region.append(paragraph);
      document.body.replaceChildren(region);
      scrollTo(0, 0);
      // Forces the layout now, so that it does not fall into the time measured next.
      document.body.getBoundingClientRect();
    },
    length,
    isLineBroken,
  );
}

test.each([
  { what: 'paragraphs', isLineBroken: false },
  { what: 'lines of one paragraph', isLineBroken: true },
])('cutting $what', async ({ what, isLineBroken }) => {
  const time = (length: number) =>
    measure(async () => {
      // Each round gets a new chapter, since the loop below leaves its marks on the units.
      await setChapter(length, isLineBroken);
      return page.evaluate(async () => {
        const start = performance.now();
        let count = 0;
        // The units are made as the loop asks for them, so the loop itself has to be within the
        // measured time.
        for await (const unit of new module.DOMNormalizer().generateUnits(document.body)) {
          unit.setAttribute('data-dom-index', `${count++}`);
        }
        return performance.now() - start;
      });
    }, 7);
  // Five times the length gives a ratio near 5 if the time grows evenly.
  const baseline = await time(1000);
  printRatio(`cutting 1,000 ${what}, cutting 5,000`, await time(5000), baseline);
});

/** The median time of a frame that scrolls by half a screen. */
const scroll = () =>
  page.evaluate(async () => {
    const times: number[] = [];
    // Each sample starts at the top and takes 100 steps of half a screen, 50 screens in all if the
    // chapter is long enough.
    scrollTo(0, 0);
    for (let frame = 0; frame < 100; frame++) {
      // Starts the clock in a frame callback, so the scroll is drawn in that same frame.
      await new Promise(requestAnimationFrame);
      const start = performance.now();
      scrollBy(0, innerHeight / 2);
      // A message comes once the frame is done.
      const { port1, port2 } = new MessageChannel();
      const done = new Promise((resolve) => (port1.onmessage = resolve));
      port2.postMessage(null);
      await done;
      times.push(performance.now() - start);
    }
    return times.reduce((sum, time) => sum + time) / times.length;
  });

test('scrolling a chapter that is watched', async () => {
  await setChapter(5000);
  // Taken before the engine starts, because nothing here stops it afterwards.
  const baseline = await measure(scroll, 5);
  await page.evaluate(async () => {
    const engine = new module.UniversalEngine({
      containerElement: document.body,
      isCancelled: () => false,
      onRetry: () => {},
    });
    // The service never answers.
    Object.assign(window, { GM_xmlhttpRequest: () => {} });
    await engine.start();
  });
  printRatio('scrolling, with 5,000 paragraphs watched', await measure(scroll, 5), baseline);
});

test('forgetting the cached texts of a chapter', async () => {
  const time = async (length: number) => {
    await setChapter(length);
    // The id stays on the body when later chapters replace its children.
    await page.evaluate(() => (document.body.id = 'chapters'));
    // `forget` stores the records anew in each round, so there is always something to delete.
    return measure(forget, 5);
  };
  const baseline = await time(1000);
  printRatio('forgetting 1,000 cached paragraphs, forgetting 5,000', await time(5000), baseline);
});

const forget = () =>
  page.evaluate(async () => {
    const hashTexts = async () =>
      Promise.all(Array.from(await module.collectSourceTexts(), module.sha256));
    const records = (await hashTexts()).map((textHash) => ({
      hashKey: textHash,
      textHash,
      translatedText: '灯',
      timestamp: Date.now(),
    }));
    await module.TranslationCacheDB.put(records);
    // Storing is left out of the time, but collecting and hashing the texts once more is part of
    // it.
    const start = performance.now();
    const deleted = await module.TranslationCacheDB.deleteByTextHashes(await hashTexts());
    // A deletion that missed records would look fast, so it fails the test instead.
    if (deleted !== records.length) throw new Error(`${deleted} of ${records.length} deleted`);
    return performance.now() - start;
  });
