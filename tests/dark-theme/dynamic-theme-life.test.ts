import { beforeAll, beforeEach, expect, test } from 'vitest';
import { answer, openPage, setSystemColorScheme } from '../harness/index.ts';
import { setTheme, switchExtension } from './ask-background.ts';
import { lightness } from './lightness.ts';
import { findMarks } from './page-marks.ts';

const head = `<title>Page</title><meta name="theme-color" content="#ffffff">
  <style>body { background: #fff; color: #000 } .box { background: #ffff00 }</style>`;
const source = `<!doctype html><html lang="en"><head>${head}</head><body><p style="color: #333">Text</p><div class="box">Box</div>
  <section><template shadowrootmode="open"><b style="color: #333">Text</b></template></section>
  </body></html>`;

declare global {
  var changes: number;
}

beforeAll(() => setSystemColorScheme('light'));

beforeEach(async () => {
  answer('plain.example/', { body: source });
  await switchExtension(true);
  await setTheme({ engine: 'dynamicTheme', mode: 1, brightness: 100 });
});

test('a page turns dark, light again and back, and keeps no trace', async () => {
  const page = await openPage('plain.example');
  await expect.poll(() => lightness(page)).toBeLessThan(60);
  expect(await lightness(page, '.box')).toBeLessThan(200);
  await setTheme({ mode: 0 });
  await expect.poll(() => lightness(page)).toBeGreaterThan(200);
  await setTheme({ mode: 1 });
  await expect.poll(() => lightness(page)).toBeLessThan(60);
  await switchExtension(false);
  await expect.poll(() => findMarks(page)).toEqual([]);
  expect(await lightness(page)).toBe(255);
  expect(await page.evaluate(() => document.head.innerHTML)).toBe(head);
});

test('a change of brightness rewrites no style', async () => {
  const page = await openPage('plain.example');
  await expect.poll(() => lightness(page)).toBeLessThan(60);
  const before = await lightness(page);
  await page.evaluate(() => {
    globalThis.changes = 0;
    const count = (records: MutationRecord[]) => (globalThis.changes += records.length);
    new MutationObserver(count).observe(document, {
      childList: true,
      subtree: true,
      characterData: true,
    });
  });
  await setTheme({ brightness: 50 });
  await expect.poll(() => lightness(page)).toBeLessThan(before);
  expect(await page.evaluate(() => changes)).toBe(0);
  expect(await page.$('[data-noctilumen-mode="dynamic"]')).not.toBeNull();
});

test('a page that carries the lock stays as it is', async () => {
  answer('locked.example/', {
    body: source.replace('<title>', '<meta name="noctilumen-lock"><title>'),
  });
  const page = await openPage('locked.example');
  await expect.poll(() => page.evaluate(() => sessionStorage.length)).toBeGreaterThan(0);
  expect(await lightness(page)).toBe(255);
  const themed = await openPage('plain.example');
  await expect.poll(() => lightness(themed)).toBeLessThan(60);
  await themed.evaluate(() => {
    const lock = document.createElement('meta');
    lock.name = 'noctilumen-lock';
    document.head.append(lock);
  });
  await expect.poll(() => lightness(themed)).toBe(255);
});
