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
