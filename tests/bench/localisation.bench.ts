import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { inject, test } from 'vitest';
import type * as Localisation from '../../extensions/reading-assistant/localisation/localise.ts';
import { answer, loadModule, openPage, withoutExtensions } from '../harness/index.ts';
import { getMedian, measure, printRatio } from './measure.ts';

declare const module: typeof Localisation;

const listing = 'https://archiveofourown.org/tags/The%20Lantern%20Coast%20(TV)/works';

test('putting a listing of 20 works into Chinese', async () => {
  await withoutExtensions(async () => {
    const page = await openPage(listing, { loggedIn: true });
    const parseTimes: number[] = [];
    const passTime = await measure(async () => {
      // A page that is already translated would leave the next pass less to do, so each round
      // starts from a new document.
      await page.reload();
      await loadModule(page, 'extensions/reading-assistant/localisation/localise.ts');
      const [parse, pass] = await page.evaluate(() => {
        // Taken before the clock starts and before the pass, so the parse sees the untranslated
        // page and the writing of the markup is not timed.
        const markup = document.documentElement.outerHTML;
        const start = performance.now();
        new DOMParser().parseFromString(markup, 'text/html');
        const parsed = performance.now();
        module.localisePage();
        return [parsed - start, performance.now() - parsed] as const;
      });
      parseTimes.push(parse);
      return pass;
    });
    const parseTime = getMedian(parseTimes);
    printRatio("Firefox's own parse of a listing, its first pass", passTime, parseTime);
  });
});

/**
 * The least that the scripts need to start outside a userscript manager. Each read gives the
 * fallback, as if nothing were stored, and writes do nothing.
 */
const userscriptInterface = `
  const GM_getValue = (key, fallback) => fallback;
  const GM_setValue = () => {}, GM_deleteValue = () => {}, GM_addValueChangeListener = () => {};
  const GM_info = { script: { version: '1' } };`;
/**
 * Declares the names that the userscript expects from the dictionary, so that it starts without
 * the dictionary's text.
 */
const emptyDictionary = `
  const I18N = {
    'conf': { ignoreSelectorPage: {}, characterDataPage: [], rePagePath: /^$/ },
    'zh-CN': { title: { static: {}, regexp: [] }, public: {}, flexible: {}, users_common: {} },
  };
  const translateKudosSection = () => {}, translatePageParts = () => {}, REWRITTEN_PARTS = 'x';
  const translateNominationRule = () => {};`;

test('starting the page script with the dictionary', async () => {
  const read = (file: string) =>
    readFile(join(inject('buildFolder'), 'reading-assistant', file), 'utf8');
  answer('untouched.example/', { body: '<!doctype html>' });
  const page = await openPage('untouched.example');
  // Both scripts get the same interface in front, so its cost is in both times. The property is
  // configurable because each round defines it again on the same document.
  const measureStart = (script: string) =>
    measure(() =>
      page.evaluate((text) => {
        // The script then waits for the end of parsing, which never comes.
        Object.defineProperty(document, 'readyState', { value: 'loading', configurable: true });
        // The function around the text keeps its constants local. At the top level, the second
        // round would fail because they are already declared.
        const element = document.createElement('script');
        // The browser keeps what it has compiled of a text.
        element.textContent = `(() => {'use strict';\n${text}\n})(); // ${Math.random()}`;
        const start = performance.now();
        // An inline script runs as soon as it is appended, so the span covers both compiling and
        // running it.
        document.documentElement.append(element);
        return performance.now() - start;
      }, userscriptInterface + script),
    );
  const whole = await measureStart(await read('page-script.js'));
  const baseline = await measureStart(emptyDictionary + (await read('remote/yarrowen.user.js')));
  printRatio('the start without the dictionary, the start with it', whole, baseline);
});
