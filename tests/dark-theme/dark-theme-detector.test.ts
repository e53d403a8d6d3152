import { beforeAll, expect, test } from 'vitest';
import { answer, openPage, setSystemColorScheme } from '../harness/index.ts';
import { setTheme } from './ask-background.ts';

const dark = 'background: #111; color: #eee';
const light = 'background: #fff; color: #111';

beforeAll(async () => {
  await setSystemColorScheme('light');
  await setTheme({ engine: 'staticTheme' });
});

test.each([
  { page: 'a dark page', body: `<style>html { ${dark} }</style><p>Text`, isLeftAlone: true },
  {
    page: 'a dark narrow column',
    body: `<style>body { ${dark}; width: 20em; margin: auto }</style><p>Text`,
    isLeftAlone: true,
  },
  {
    page: 'a page that names its scheme',
    body: '<meta name="color-scheme" content="dark"><p>Text',
    isLeftAlone: true,
  },
  {
    page: 'a page that follows the system, which is light',
    body: '<meta name="color-scheme" content="light dark"><p>Text',
    isLeftAlone: false,
  },
  { page: 'a light page', body: `<style>body { ${light} }</style><p>Text`, isLeftAlone: false },
  {
    page: 'a light page that changes colours slowly',
    body: `<style>* { transition: all 1s } body { ${light} }</style><p>Text`,
    isLeftAlone: false,
  },
])('$page: left alone $isLeftAlone', async ({ body, isLeftAlone }) => {
  answer('site.example/', { body });
  const page = await openPage('site.example');
  const verdict = () =>
    page.evaluate(() => [
      sessionStorage.getItem('__noctilumen__wasEnabledForHost'),
      document.documentElement.dataset.noctilumenMode,
    ]);
  await expect.poll(verdict).toEqual(isLeftAlone ? ['false', undefined] : ['true', 'static']);
});
