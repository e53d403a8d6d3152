import { beforeAll, expect, test } from 'vitest';
import { answer, openPage, setSystemColorScheme } from '../harness/index.ts';
import { setTheme } from './ask-background.ts';
import { visibleColor } from './visible-color.ts';

declare global {
  /** Whether the page was covered or themed at its first script and in every frame since. */
  var looks: boolean[];
}

const watchLooks = `
  globalThis.looks = [];
  (function look() {
    const root = document.documentElement;
    const isCovered = getComputedStyle(root).backgroundColor === 'rgb(24, 26, 27)';
    looks.push(isCovered || root.hasAttribute('data-noctilumen-mode'));
    requestAnimationFrame(look);
  })();`;

beforeAll(() => setSystemColorScheme('dark'));

test.each([
  { engine: 'cssFilter', policy: 'default-src *' },
  { engine: 'cssFilter', policy: "default-src 'self'" },
  { engine: 'svgFilter', policy: "default-src 'self'" },
  { engine: 'staticTheme', policy: "default-src 'self'" },
  { engine: 'dynamicTheme', policy: 'default-src *' },
  { engine: 'dynamicTheme', policy: "default-src 'self'" },
] as const)('$engine never lets a light page through under $policy', async ({ engine, policy }) => {
  answer('plain.example/look.js', { body: watchLooks });
  answer('plain.example/', {
    body: '<script src="/look.js"></script><p>Text',
    headers: { 'content-security-policy': policy },
  });
  await setTheme({ engine });
  const page = await openPage('plain.example');
  await page.waitForSelector('[data-noctilumen-mode]');
  expect(Math.max(...(await visibleColor(page, 600, 10)))).toBeLessThan(60);
  expect(await page.evaluate(() => looks)).not.toContain(false);
});

test('colours that fade are there at once when the page is uncovered', async () => {
  answer('slow.example/late.css', {
    body: 'body { background: white } a { color: #123; transition: color 100s }',
    delay: 100,
  });
  answer('slow.example/late.js', { body: '', delay: 1000 });
  answer('slow.example/', {
    body: `<link rel="stylesheet" href="/late.css"><p><a href="#">Text</a></p>
      <script src="/late.js"></script>`,
  });
  await setTheme({ engine: 'dynamicTheme' });
  const page = await openPage('slow.example');
  await page.waitForFunction(
    () => document.querySelector('.noctilumen--fallback')?.textContent === '',
  );
  await expect.poll(() => page.evaluate(() => document.getAnimations().length)).toBe(0);
});
