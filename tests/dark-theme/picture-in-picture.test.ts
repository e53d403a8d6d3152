/*
 * Checks that a picture-in-picture window receives the font rules of the page that opened it. The
 * window's document has another base than the style sheet, so the relative address of the font has
 * to arrive in full.
 */
import { expect, test } from 'vitest';
import { answer, openPage } from '../harness/index.ts';
import { lightness } from './lightness.ts';

declare global {
  var pictureWindow: Window | undefined;
}

test('a picture-in-picture window gets the fonts of its page', async () => {
  const css = '@font-face { font-family: Icons; src: url(icons.woff2) } body { background: #fff }';
  answer('call.example/assets/site.css', { body: css });
  answer('call.example/', {
    body: '<!doctype html><link rel="stylesheet" href="/assets/site.css"><button>Detach</button>',
  });
  const page = await openPage('call.example');
  // The page has to be dark first, which shows that the extension is at work on it.
  await expect.poll(() => lightness(page)).toBeLessThan(60);
  await page.evaluate(() => {
    document.querySelector('button')!.addEventListener('click', () => {
      void documentPictureInPicture.requestWindow().then((opened) => {
        globalThis.pictureWindow = opened;
      });
    });
  });
  // The browser grants such a window only upon a user's action, so requestWindow is called from a
  // real click and not from evaluate.
  await page.click('button');
  const readStyle = () =>
    page.evaluate(() => globalThis.pictureWindow?.document.querySelector('style')?.textContent);
  await expect.poll(readStyle).toContain('url("https://call.example/assets/icons.woff2")');
});
