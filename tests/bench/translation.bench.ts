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
  await loadModule(page, 'tests/reading-assistant/translation-modules.ts');
  await page.evaluate(async () => {
    module.Logger.readConfig();
    module.ProfileManager.init();
    await module.TranslationCacheDB.init();
    Object.assign(window, { GM_xmlhttpRequest: answerAtOnce });

    /** The service takes no time and gives back what it gets. */
    function answerAtOnce({ data, onload }: Parameters<typeof GM_xmlhttpRequest>[0]) {
      const response = data ? [JSON.parse(data)[0][0]] : null;
      const responseText = `'x-goog-api-key':'${'k'.repeat(39)}'`;
      onload?.({ status: 200, response, responseText } as Parameters<typeof onload>[0]);
    }
  });
});

/** A term for every number: a name of up to four syllables, found by its word forms or as written. */
async function setGlossary(terms: number): Promise<void> {
  await page.evaluate((count) => {
    const syllables = 'ba de fi go lu ma ne pi ro su'.split(' ');
    const rules = Array.from({ length: count }, (_, i) => {
      const name = String(i).replace(/\d/g, (digit) => syllables[Number(digit)] ?? '');
      const rule = { type: 'term', replacement: `名${i}` };
      return i % 2 === 0
        ? { ...rule, matchStrategy: 'dom', parts: [[name, `${name}s`]], isGeneral: true }
        : { ...rule, matchStrategy: 'regex', regex: { source: `\\b${name}\\b`, flags: 'g' } };
    });
    const version = GM_getValue('ao3_glossary_state_version', 0) + 1;
    GM_setValue('ao3_glossary_state_version', version);
    GM_setValue('ao3_glossary_rules_cache', { version, engineVersion: 3, rules });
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
  await page.evaluate(() => module.TranslationCacheDB.clear());
  return translate();
};

const parse = () =>
  page.evaluate(() => {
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
    await translate();
    return measure(run, 5);
  };
  const baseline = await time(1000, 2000);
  printRatio(`parsing 1,000 paragraphs ten times, ${what}`, baseline, await measure(parse, 5));
  printRatio(`that time for 2,000 paragraphs`, await time(2000, 2000), baseline);
  printRatio(`that time for 4,000 terms`, await time(1000, 4000), baseline);
});
