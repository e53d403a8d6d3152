/*
 * Compares a pass of the page translators over a long page with nothing for them to do against
 * plain selector searches of the same page. Both sides do their work 20 times in a round, so the
 * ratio sets one pass against nine searches.
 */
import { test } from 'vitest';
import { answer, loadModule, openPage } from '../harness/index.ts';
import { measure, printRatio } from './measure.ts';

declare const module: typeof import('../../extensions/reading-assistant/localisation/page-translators/page-translators.ts');

/** Each of the translators that look at every page would need one. */
const SEARCHES = 9;

test('a pass over a long page that finds nothing to translate', async () => {
  answer('untouched.example/long', {
    body: `<!doctype html><div id="main">${'<p>第<b>一</b>章</p>'.repeat(15_000)}</div>`,
  });
  const page = await openPage('untouched.example/long');
  const folder = 'extensions/reading-assistant/localisation/page-translators';
  await loadModule(page, `${folder}/page-translators.ts`);
  const searchTime = await measure(() =>
    page.evaluate((searches) => {
      const start = performance.now();
      // The number in the name makes 180 different selectors, none of which matches, so each
      // search has to go through the whole page.
      for (let i = 0; i < searches * 20; i++) document.querySelectorAll(`form input[name="${i}"]`);
      return performance.now() - start;
    }, SEARCHES),
  );
  const passTime = await measure(() =>
    page.evaluate(() => {
      const start = performance.now();
      for (let i = 0; i < 20; i++) module.translatePageParts('common');
      return performance.now() - start;
    }),
  );
  printRatio('searching the page for each translator, a pass of them all', passTime, searchTime);
});
