/*
 * Checks how a page of the extension is started: it is drawn once its data has come, drawn again
 * when the settings change, and replaced by a message when the data can't be had. Both tests run
 * the module inside a browser page with a tiny body of their own.
 */
import { expect, test } from 'vitest';
import { setTheme } from '../ask-background.ts';
import { openModulePage } from './module-page.ts';

declare const module: typeof import('../../../extensions/dark-theme/ui/start-page.ts');

const text = () => document.body.textContent;

test('a page is drawn at its start and at every change', async () => {
  const page = await openModulePage('start-page.ts');
  await page.evaluate(() => {
    // The counter goes up whenever the page asks for its own data, so the text proves that a
    // change of the theme fetches this data anew and doesn't just redraw.
    let count = 0;
    return module.startPage(
      ({ data, drawing }) => ({
        type: 'body',
        props: { class: 'page' },
        children: [`${data.settings.theme.brightness} in drawing ${drawing}`],
      }),
      async () => ({ drawing: ++count }),
    );
  });
  expect(await page.evaluate(text)).toBe('100 in drawing 1');
  await setTheme({ brightness: 80 });
  await expect.poll(() => page.evaluate(text)).toBe('80 in drawing 2');
});

test('a page that gets no data says so', async () => {
  const page = await openModulePage('start-page.ts');
  await page.evaluate(() =>
    module.startPage(
      () => ({ type: 'body', props: {}, children: [] }),
      () => Promise.reject(new Error('On purpose')),
    ),
  );
  expect(await page.evaluate(text)).toContain('can’t show this page');
});
