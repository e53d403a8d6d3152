/*
 * Loads the language detection module into a browser page and runs it there, on a real document.
 * The first test takes text out of marked regions of a page, the second names the language of
 * plain sentences. Both compare their results with one list, position by position.
 */
import { expect, test } from 'vitest';
import { answer, loadModule, openPage } from '../harness/index.ts';

declare const module: typeof import('../../extensions/reading-assistant/translation/language-detection.ts');

test('judges a region by its own words', async () => {
  answer('regions.example/', {
    body: `<!doctype html><meta charset="utf-8">
      <ul id="tags"><li>标签：</li><li><a class="tag"> Fluff </a></li><li><a class="tag">Angst</a></li></ul>
      <h3 id="title"><a>Chapter 3</a>: <a>黎明</a></h3>
      <h3 id="numbered"><a>第 3 章</a></h3>
      <p id="text">${'长'.repeat(500)}</p>
      <div id="translated"><div class="translate-me-ao3-wrapper">翻译中…</div>
        <p><span class="ao3-original-content">Dawn</span><span class="ao3-translated-content">黎明</span></p></div>`,
  });
  const page = await openPage('regions.example');
  await loadModule(page, 'extensions/reading-assistant/translation/language-detection.ts');
  const samples = await page.evaluate(() => {
    const sample = (id: string, region = {}) =>
      module.LanguageDetectionManager.extractText(document.getElementById(id), region);
    return [
      sample('tags', { isTags: true }),
      sample('title', { isTitle: true }),
      sample('numbered', { isTitle: true }),
      sample('text'),
      sample('translated'),
      sample('missing'),
    ];
  });
  // In the title the link "Chapter 3" drops out and ": 黎明" remains, while "第 3 章" leaves nothing.
  // Of 500 characters 400 are kept. No element has the id "missing", so null goes in and an empty
  // text comes out.
  expect(samples).toEqual(['Fluff Angst', ': 黎明', '', '长'.repeat(400), 'Dawn', '']);
});

test('tells languages apart within the page', async () => {
  const page = await openPage('regions.example');
  await page.evaluate(() => {
    // Whatever the key, the caller gets back its own fallback, so detection runs on default
    // settings.
    Object.assign(window, { GM_getValue: (_key: string, fallback: unknown) => fallback });
  });
  await loadModule(page, 'extensions/reading-assistant/translation/language-detection.ts');
  const texts = ['She did not know what to say.', 'Ella no sabía qué decir.', '她不知道該說什麼。'];
  // Puppeteer sends this function to the page as source text, so the sentence has to come in as an
  // argument.
  const detect = (text: string) => module.LanguageDetector.detect(text);
  const languages = await Promise.all(texts.map((text) => page.evaluate(detect, text)));
  expect(languages).toEqual(['en', 'es', 'zh-TW']);
});
