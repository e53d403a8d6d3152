/*
 * Serves small pages, opens them in the browser and checks whether the extension takes them for
 * dark and leaves them alone, or puts its theme on them. The verdict is read from the page itself,
 * from an entry in `sessionStorage` and the mode attribute of the root element. It comes some time
 * after loading, and a theme may be on while the search still runs, so the tests poll or hold back
 * parts of the page to fix the order of events.
 */
import { beforeAll, describe, expect, test } from 'vitest';
import { answer, openPage, setSystemColorScheme } from '../harness/index.ts';
import { changeSettings, setTheme } from './ask-background.ts';
import { engineOf } from './engine-of.ts';
import { lightness } from './lightness.ts';

const dark = 'background: #111; color: #eee';
const light = 'background: #fff; color: #111';

// Under a dark system the page with "light dark" and the one with a dark media query would really
// be dark, and their expected results would no longer hold.
beforeAll(() => setSystemColorScheme('light'));

describe.each(['static', 'dynamic'] as const)('under the %s theme', (engine) => {
  beforeAll(() => setTheme({ engine: `${engine}Theme` }));

  test.each([
    { page: 'a dark page', body: `<style>html { ${dark} }</style><p>Text`, isLeftAlone: true },
    {
      page: 'a dark narrow column',
      body: `<style>body { ${dark}; width: 20em; margin: auto }</style><p>Text`,
      isLeftAlone: true,
    },
    {
      page: 'a page that keeps its colours in variables',
      body: `<style>
        :root { --ground: #111; --ink: #eee }
        body { background-color: var(--ground); color: var(--ink) }
      </style><p>Text`,
      isLeftAlone: true,
    },
    {
      page: 'a page that carries its colours itself',
      body: `<style>p { margin: 0 }</style><body style="${dark}"><p>Text`,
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
    {
      page: 'a light page with dark parts',
      body: `<style>
        body { ${light} }
        code { ${dark} }
        @media (prefers-color-scheme: dark) { body { ${dark} } }
      </style><p>Text <code>Code</code>`,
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
    // Both values are compared together: "false" with no mode for a page left alone, "true" with
    // the engine's name for a themed one.
    await expect.poll(verdict).toEqual(isLeftAlone ? ['false', undefined] : ['true', engine]);
  });

  test('no colour of a light page moves', async () => {
    // The script counts transitions that start. The link lies 3000 pixels down, out of view, and
    // reading `offsetWidth` makes the browser compute its light colours at once; without such a
    // first state there would be nothing to move from, and the count would prove little.
    answer('site.example/', {
      body: `<script>
        globalThis.moves = 0;
        document.addEventListener('transitionrun', () => moves++);
      </script>
      <style>body { ${light} } a { color: #123; background: #def; transition: all 1s }</style>
      <p>Text<p style="margin-top: 3000px"><a href="#">Out of sight</a>
      <script>document.querySelector('a').offsetWidth</script>`,
    });
    const page = await openPage('site.example');
    await expect.poll(() => lightness(page)).toBeLessThan(60);
    // Ten frames give a late transition time to start before the count is read.
    await page.evaluate(async () => {
      for (let i = 0; i < 10; i++) await new Promise(requestAnimationFrame);
    });
    expect(await page.evaluate('moves')).toBe(0);
  });
});

test('a light page that changes its colours slowly does not count as dark', async () => {
  answer('site.example/', {
    body: `<style>
      * { transition: all 100ms }
      body { ${light}; transition: all 100ms !important }
    </style><p>Text`,
  });
  // Every element changes colour over 100 ms, so after the theme's style is replaced the body is
  // still dark for a while from the theme before. Taken for the page's own colour, that would end
  // the theme.
  await setTheme({ engine: 'staticTheme', brightness: 80 });
  const page = await openPage('site.example');
  await expect.poll(() => lightness(page)).toBeLessThan(60);
  const firstStyle = await page.$('#noctilumen-style');
  await setTheme({ brightness: 90 });
  // The old style has to be gone first, or the last check could still see the theme from before
  // the change to 90.
  await page.waitForFunction((style) => !style?.isConnected, {}, firstStyle);
  expect(await engineOf(page)).toBe('static');
});

test('a dark page is left alone as soon as its style sheets are there', async () => {
  answer('site.example/slow.css', { body: `body { ${dark} }`, delay: 300 });
  answer('site.example/slow.png', { body: '', delay: 3000 });
  answer('site.example/', {
    body: `<style>p { margin: 0 }</style><link rel="stylesheet" href="/slow.css">
      <p>Text<img src="/slow.png">`,
  });
  const page = await openPage('about:blank');
  // The load event would wait three seconds for the picture, so navigation ends with the parsed
  // document.
  await page.goto('https://site.example/', { waitUntil: 'domcontentloaded' });
  const verdict = () =>
    page.evaluate(() => [
      sessionStorage.getItem('__noctilumen__wasEnabledForHost'),
      document.readyState,
    ]);
  // "interactive" shows that the verdict came after the sheet's 300 ms but before the picture was
  // complete.
  await expect.poll(verdict).toEqual(['false', 'interactive']);
});

test('a search for a dark theme ends when it is no longer wanted', async () => {
  // The promise's callback runs at once, so the placeholder is already replaced by the real
  // `resolve` when the test calls it.
  let finishLoading = () => {};
  const loading = new Promise<void>((resolve) => (finishLoading = resolve));
  answer('site.example/slow.png', () => loading.then(() => ({ body: '' })));
  answer('site.example/', { body: '<html class="dark"><img src="/slow.png">' });
  const page = await openPage('about:blank');
  await page.goto('https://site.example/', { waitUntil: 'domcontentloaded' });
  // The theme is on although the root has the class "dark": the picture keeps the page loading.
  // Detection is switched off in that gap, and the end of loading must then not remove the theme.
  await page.waitForSelector('[data-noctilumen-mode]');
  await changeSettings({ detectDarkTheme: false });
  finishLoading();
  await page.waitForFunction(() => document.readyState === 'complete');
  expect(await engineOf(page)).toBe('static');
});
