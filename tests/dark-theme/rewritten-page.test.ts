/*
 * Checks that theming survives a page that replaces parts of itself: a rewritten frame, a swapped
 * head and body, a missing head, a link with a new address. Each test first waits until the
 * original page is themed, then makes the change inside the page and polls, since the extension
 * reacts in its own time.
 */
import { expect, test } from 'vitest';
import { answer, openPage } from '../harness/index.ts';
import { setTheme } from './ask-background.ts';
import { lightness } from './lightness.ts';
import { findMarks } from './page-marks.ts';

test.each(['cssFilter', 'dynamicTheme'] as const)(
  '%s returns to a frame that its page writes anew',
  async (engine) => {
    await setTheme({ engine });
    const body = `<iframe></iframe><script>
    function write(text) {
      const { contentDocument } = document.querySelector('iframe');
      contentDocument.open();
      contentDocument.write(text);
      contentDocument.close();
    }
  </script>`;
    answer('editor.example/', { body });
    const page = await openPage('editor.example');
    const frame = page.frames()[1]!;
    await expect.poll(() => findMarks(frame)).not.toEqual([]);
    await page.evaluate('write("<p>Written")');
    // `open()` had emptied the old document before `evaluate` returned, so marks found here belong
    // to the written text.
    await expect.poll(() => findMarks(frame)).not.toEqual([]);
  },
);

test('a page that renders its whole document anew stays themed', async () => {
  answer('app.example/', { body: '<style>body { background: #fff }</style><p>Text' });
  await setTheme({ engine: 'dynamicTheme' });
  const page = await openPage('app.example');
  await expect.poll(() => lightness(page)).toBeLessThan(60);
  await page.evaluate(() => {
    const parsed = new DOMParser().parseFromString(
      '<style>body { background: #eee }</style><p>New',
      'text/html',
    );
    // The document and its root element stay; only the children are swapped, so no navigation
    // tells the extension to start again.
    document.documentElement.replaceChildren(parsed.head, parsed.body);
  });
  await expect.poll(() => lightness(page)).toBeLessThan(60);
});

test('what comes while a page has no head is themed', async () => {
  answer('app.example/', { body: '<p style="color: #000">Text' });
  await setTheme({ engine: 'dynamicTheme' });
  const page = await openPage('app.example');
  await page.waitForSelector('p[data-noctilumen-inline-color]');
  await page.evaluate(() => {
    // All three changes happen in one task, so whatever watches the page learns of the new element
    // when the head is already gone.
    document.head.remove();
    document.documentElement.style.setProperty('--ground', '#eee');
    document.body.insertAdjacentHTML('beforeend', '<b style="color: #000">New</b>');
  });
  await page.waitForSelector('b[data-noctilumen-inline-color]');
});

test('a link that changes its address is themed anew', async () => {
  answer('app.example/one.css', { body: 'body { background: #fff }' });
  answer('app.example/two.css', { body: 'body { background: #f00 }' });
  answer('app.example/', { body: '<link rel="stylesheet" href="/one.css"><p>Text' });
  await setTheme({ engine: 'dynamicTheme' });
  const page = await openPage('app.example');
  await expect.poll(() => lightness(page)).toBeLessThan(60);
  await page.$eval('link', (link) => {
    link.href = '/two.css';
  });
  // The first sheet gave a value under 60, so one above 100 shows that the second is in use.
  // Untouched `#f00` has a channel at 255, hence the upper bound that follows.
  await expect.poll(() => lightness(page)).toBeGreaterThan(100);
  expect(await lightness(page)).toBeLessThan(255);
});
