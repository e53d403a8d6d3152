import type { Page } from 'puppeteer-core';
import { beforeAll, test } from 'vitest';
import { loadModule, openPage } from '../harness/index.ts';
import { addValueStore } from '../reading-assistant/value-store.ts';
import { measure, printRatio } from './measure.ts';

declare const module: typeof import('../reading-assistant/translation-modules.ts');

let page: Page;

beforeAll(async () => {
  page = await openPage('lighthouse.example');
  await addValueStore(page, { ao3_log_level: 'OFF' });
  await startModules();
  await page.evaluate(() => {
    Object.assign(window, { GM_xmlhttpRequest: answerAtOnce });

    /** The service takes no time and gives back what it gets. */
    function answerAtOnce({ data, onload }: Parameters<typeof GM_xmlhttpRequest>[0]) {
      // Data such as `[[["a", "b"], "en"]]` is answered with `[["a", "b"]]`. A request without
      // data gets no response object, only the text below.
      const response = data ? [JSON.parse(data)[0][0]] : null;
      const responseText = `'x-goog-api-key':'${'k'.repeat(39)}'`;
      onload?.({ status: 200, response, responseText } as Parameters<typeof onload>[0]);
    }
  });
});

/** As at the start of a page: whatever an earlier call has kept ready is gone. */
async function startModules(): Promise<void> {
  // Loading the modules again gives them new state, while the page keeps its paragraphs.
  await loadModule(page, 'tests/reading-assistant/translation-modules.ts');
  await page.evaluate(async () => {
    module.Logger.readConfig();
    module.ProfileManager.init();
    await module.TranslationCacheDB.init();
  });
}

/** A term for every number: a name of up to four syllables, found by its word forms or as written. */
async function setGlossary(terms: number): Promise<void> {
  await page.evaluate((count) => {
    const syllables = 'ba de fi go lu ma ne pi ro su'.split(' ');
    const list = Array.from({ length: count }, (_, i) => {
      // Each digit becomes a syllable: 43 gives `lugo` and 23 gives `figo`, which both occur in
      // the paragraphs. Ten thousand terms end at 9999, hence four syllables at most.
      const name = String(i).replace(/\d/g, (digit) => syllables[Number(digit)] ?? '');
      // Even numbers give plain terms and odd ones quoted terms, half of each.
      return i % 2 === 0 ? `${name}: 名${i}` : `"${name}": 名${i}`;
    });
    GM_setValue('ao3_custom_glossaries', [{ name: 'Names', insensitive: list.join(', ') }]);
    // Without this, rules prepared from the previous terms could stay in use.
    module.invalidateGlossaryCache();
  }, terms);
}

/** Fills the page with paragraphs of sixty words, three of them names. */
async function setParagraphs(count: number): Promise<void> {
  await page.evaluate((length) => {
    const words = 'the lamp on a stair went out and nobody had seen who turned it down'.split(' ');
    const paragraphs = Array.from({ length }, (_, i) => {
      const paragraph = document.createElement('p');
      const emphasis = document.createElement('em');
      emphasis.append('Lugo');
      // Paragraph 1 starts with words 7, 8 and 11: `and nobody who`. Paragraphs 15 apart pick the
      // same words, so the number in front is what keeps them distinct.
      const text = Array.from({ length: 57 }, (_word, j) => words[(i * 7 + j * j) % words.length]);
      paragraph.append(`${i} ${text.join(' ')} bade `, emphasis, ' figo.');
      return paragraph;
    });
    document.body.replaceChildren(...paragraphs);
  }, count);
}

const translate = () =>
  page.evaluate(async () => {
    const units = [...document.querySelectorAll('p')];
    const start = performance.now();
    await module.translateParagraphs(units, { skipRateLimit: true });
    return performance.now() - start;
  });

const translateAnew = async () => {
  // Clearing happens before `translate` starts its clock, so it is not counted.
  await page.evaluate(() => module.TranslationCacheDB.clear());
  return translate();
};

const parse = () =>
  page.evaluate(() => {
    // Takes the markup as it stands, so the result depends on the paragraphs set last.
    const markup = document.body.innerHTML;
    const start = performance.now();
    for (let i = 0; i < 10; i++) new DOMParser().parseFromString(markup, 'text/html');
    return performance.now() - start;
  });

test.each([
  { what: 'answering from the cache', run: translate },
  { what: 'translating', run: translateAnew },
])('$what', async ({ what, run }) => {
  const time = async (paragraphs: number, terms: number) => {
    await setParagraphs(paragraphs);
    await setGlossary(terms);
    // An unmeasured run fills the cache, or the first sample of answering from it would include
    // translating. It also gets the new glossary prepared.
    await translate();
    return measure(run, 5);
  };
  const baseline = await time(1000, 2000);
  // Parsing is measured here because the next line replaces the 1,000 paragraphs.
  printRatio(`parsing 1,000 paragraphs ten times, ${what}`, baseline, await measure(parse, 5));
  // Only one amount differs from the baseline in each of these two lines, so growth with
  // paragraphs and growth with terms stay apart.
  printRatio(`that time for 2,000 paragraphs`, await time(2000, 2000), baseline);
  printRatio(`that time for 4,000 terms`, await time(1000, 4000), baseline);
});

test('looking up the first text of a page', async () => {
  await setParagraphs(1);
  const lookUpFirst = () =>
    measure(async () => {
      // Each round starts with new modules, so the look-up meets nothing kept in memory. Only the
      // time from `translate` is returned.
      await startModules();
      return translate();
    });
  await setGlossary(0);
  await translate();
  const baseline = await lookUpFirst();
  await setGlossary(10_000);
  // The paragraph is translated under the new glossary first, so the rounds below measure a
  // look-up.
  await translate();
  printRatio('the first look-up without terms, with 10,000', await lookUpFirst(), baseline);
});

test('protecting terms', async () => {
  const protect = () =>
    page.evaluate(async () => {
      const units = [...document.querySelectorAll('p')];
      // The rules are fetched before the clock starts, so this time holds no compiling.
      const rules = await module.getPreparedGlossaryRules();
      const placeholders = new module.PlaceholderManager();
      const start = performance.now();
      for (const unit of units) module._preprocessParagraph(unit, rules, placeholders);
      return performance.now() - start;
    });
  const compile = () =>
    page.evaluate(async () => {
      // Makes every round compile again instead of getting the rules already prepared.
      module.invalidateGlossaryCache();
      const start = performance.now();
      await module.getPreparedGlossaryRules();
      return performance.now() - start;
    });
  await setParagraphs(1000);
  await setGlossary(100);
  const baseline = await measure(protect);
  await setGlossary(10_000);
  const time = await measure(protect);
  printRatio('protecting the terms of 1,000 paragraphs, with 10,000 terms for 100', time, baseline);
  // The 10,000 terms are still set from above, and both times refer to them.
  printRatio('that time for compiling the 10,000 terms', await measure(compile, 5), time);
});
