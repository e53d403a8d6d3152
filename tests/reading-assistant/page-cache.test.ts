import { beforeAll, expect, test } from 'vitest';
import { answer, evaluateInBackground, loadModule, openPage } from '../harness/index.ts';
import { addTranslationServices } from '../stand-in-services/index.ts';
import { installWithExposedInterface, waitForInterface } from './exposed-interface.ts';

declare const module: typeof import('./page-cache-modules.ts');

beforeAll(installWithExposedInterface);

test('clearing a page forgets its whole chapter, the title too', async () => {
  await evaluateInBackground('yarrowen', () => browser.storage.local.clear());
  addTranslationServices(answer, () => undefined);
  const page = await openPage('archiveofourown.org/works/1002/chapters/2002', { loggedIn: true });
  await waitForInterface(page);
  await loadModule(page, 'tests/reading-assistant/page-cache-modules.ts');
  const translated = await page.evaluate(async () => {
    GM_setValue('transEngine', 'google_translate');
    const { ProfileManager, TitleTranslationManager, TranslationCacheDB } = module;
    ProfileManager.init();
    await TranslationCacheDB.init();
    // Emptied before the run, so that the counts below come from this chapter alone.
    await TranslationCacheDB.clear();
    const containerElement = document.querySelector('#chapters [role="article"]')!;
    // The title gets its own node and renderer, and joins the run as a node put before the
    // chapter's text.
    const title = TitleTranslationManager.getOrPrepareTitle(containerElement, 'test')!;
    const renderer = TitleTranslationManager.createRenderer(title, () => {});
    // Turns the engine's callbacks into a promise: the test goes on when the run is complete and
    // fails with the engine's error.
    await new Promise((resolve, reject) => {
      module.runUniversalTranslationEngine({
        containerElement,
        isCancelled: () => false,
        onComplete: resolve,
        onError: reject,
        onRetry: () => {},
        prependNodes: [title.tempDiv],
        customRenderers: new Map([[title.tempDiv, renderer]]),
        useObserver: false,
      });
    });
    return document.querySelectorAll('.ao3-translated-title, .ao3-translated-content').length;
  });
  expect(translated).toBeGreaterThan(2);
  const countCached = () => page.evaluate(() => module.TranslationCacheDB.count());
  // Entries may reach the cache after the run has reported its end. Deleting before they arrive
  // could leave late ones behind, so the test waits for them.
  await expect.poll(countCached).toBeGreaterThan(2);
  await page.evaluate(async () => {
    const texts = [...(await module.collectSourceTexts())];
    const hashes = await Promise.all(texts.map((text) => module.sha256(text)));
    await module.TranslationCacheDB.deleteByTextHashes(hashes);
  });
  expect(await countCached()).toBe(0);
});
