/*
 * Checks that the search for elements awaited by style rules leaves out a rule whose style element
 * was removed. Two rules wait for elements that do not exist, one style goes away, and a new check
 * must search for the other alone.
 */
import { expect, test } from 'vitest';
import { loadModule, openPage } from '../../harness/index.ts';

declare const module: typeof import('../../../extensions/dark-theme/inject/dynamic-theme/images/awaited-elements.ts');

test('looks no longer for the elements of a style that is gone', async () => {
  const page = await openPage('about:blank');
  await page.setContent('<style>.kept {}</style><style>.gone {}</style><p>Text');
  await loadModule(page, 'extensions/dark-theme/inject/dynamic-theme/images/awaited-elements.ts');
  const searches = await page.evaluate(async () => {
    const nextFrames = async () => {
      for (let i = 0; i < 3; i++) await new Promise(requestAnimationFrame);
    };
    const styles = [...document.querySelectorAll('style')];
    for (const { sheet } of styles) void module.waitForElement(sheet!.cssRules[0] as CSSStyleRule);
    await nextFrames();
    const selectors: string[] = [];
    // Replaced after the first searches have had their frames, so the list holds later searches
    // only. Null keeps the elements unfound.
    document.querySelector = (selector: string) => {
      selectors.push(selector);
      return null;
    };
    styles[1]!.remove();
    module.checkImageSelectors(document.body);
    await nextFrames();
    return selectors;
  });
  expect(searches).toEqual(['.kept']);
});
