/*
 * Puts a style element into a page that has no body yet, then checks that it ends up in a
 * container at the end of the body with its rules intact, and that removing the container leaves
 * no marked element behind.
 */
import { expect, test } from 'vitest';
import { loadModule, openPage, styleOf } from '../../harness/index.ts';

declare const module: typeof import('../../../extensions/dark-theme/inject/dynamic-theme/sheets/style-placement.ts');

test('keeps styles that stand apart at the end of the body, with their rules', async () => {
  const page = await openPage('about:blank');
  await loadModule(page, 'extensions/dark-theme/inject/dynamic-theme/sheets/style-placement.ts');
  await page.evaluate(() => {
    const { body } = document;
    body.remove();
    const style = document.createElement('style');
    module.injectStyleAway(style);
    document.documentElement.append(body);
    return new Promise<void>((resolve) => {
      setTimeout(() => {
        style.sheet!.insertRule('p { color: rgb(1, 2, 3) }');
        body.insertAdjacentHTML('beforeend', '<style>p { color: red }</style><p>text');
        resolve();
      });
    });
  });
  // Moving a style element makes the browser build its sheet anew from the text, so a rule from
  // insertRule lasts only if it is put back.
  await expect.poll(() => styleOf(page, 'p', 'color')).toBe('rgb(1, 2, 3)');
  expect(await page.evaluate(() => document.body.lastElementChild!.className)).toContain(
    'noctilumen-style-container',
  );
  await page.evaluate(() => module.removeStyleContainer());
  expect(await page.$('.noctilumen')).toBeNull();
});
