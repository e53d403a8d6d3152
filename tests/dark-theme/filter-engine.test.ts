/*
 * Checks how pages look and behave when a filter darkens them as a whole, and when they change
 * between that and the other engines. Before each test the extension is switched on with the CSS
 * filter; some tests then choose another engine or switch it off while a page is open. Settings
 * reach a page some time after they are made, so the tests wait for the computed filter or for the
 * mode noted on the root before they go on.
 */
import type { Page } from 'puppeteer-core';
import { beforeEach, expect, test } from 'vitest';
import { answer, openPage, setSystemColorScheme, styleOf, tryAgain } from '../harness/index.ts';
import { changeSettings, setTheme, switchExtension } from './ask-background.ts';
import { visibleColor } from './visible-color.ts';

declare global {
  var wasKept: boolean | undefined;
  /** Whether the extension's sheet held SVG filters, at each change of the page. */
  var sheets: boolean[];
}

// Tests here switch the extension off or change the engine, so both are set again each time.
beforeEach(async () => {
  await switchExtension(true);
  await setTheme({ engine: 'cssFilter' });
});

function isFiltered(page: Page): Promise<boolean> {
  return page.evaluate(() => getComputedStyle(document.documentElement).filter !== 'none');
}

/**
 * The event's flag is true only when the page comes out of the back/forward cache.
 */
const notesReturn = 'onpageshow = (event) => { window.wasKept = event.persisted }';
/**
 * Opening the document for writing removes the handlers that the window had, so the one that notes
 * a return is set after the writing.
 */
const writesItselfAnew = `onload = () => setTimeout(() => {
  document.open();
  document.write('<p>New');
  document.close();
  ${notesReturn};
})`;

test.each([
  { page: 'a page', script: notesReturn },
  { page: 'a page that has written itself anew', script: writesItselfAnew },
])('Back and Forward show $page in the state that holds now', tryAgain, async ({ script }) => {
  const headers = { 'cache-control': 'max-age=60' };
  const body = `<script>${script}</script>`;
  answer('first.example/', { body, headers });
  answer('second.example/', { body, headers });
  const page = await openPage('first.example');
  // A busy browser leaves a page before it has written itself anew.
  await page.waitForFunction(() => window.onpageshow !== null);
  await page.goto('https://second.example/');
  await expect.poll(() => isFiltered(page)).toBe(true);
  // The first page is out of sight now and cannot react, so it has to catch up when it returns.
  await switchExtension(false);
  await expect.poll(() => isFiltered(page)).toBe(false);
  // It waits for a load that pages from the cache don't have.
  page.goBack({ timeout: 1000 }).catch(() => {});
  await expect
    .poll(() => page.evaluate(() => [location.host, globalThis.wasKept]))
    .toEqual(['first.example', true]);
  await expect.poll(() => isFiltered(page)).toBe(false);
  // The same the other way round: the second page was left without a filter and has to gain one on
  // its return.
  await switchExtension(true);
  await expect.poll(() => isFiltered(page)).toBe(true);
  page.goForward({ timeout: 1000 }).catch(() => {});
  await expect.poll(() => page.evaluate(() => location.host)).toBe('second.example');
  await expect.poll(() => isFiltered(page)).toBe(true);
});

test('a page that fades from colour to colour gets and loses its filter at once', async () => {
  // Every property fades here, so a change of colour or filter that is not kept from fading starts
  // a transition of 20 seconds, which the count of animations then shows.
  answer('slow.example/', {
    body: '<style>* { transition: all 20s } body { background: white }</style><p>Text',
  });
  await setTheme({ engine: 'staticTheme' });
  await changeSettings({ detectDarkTheme: false });
  const page = await openPage('slow.example');
  const countAnimations = () => page.evaluate(() => document.getAnimations().length);
  for (const engine of ['staticTheme', 'cssFilter', 'dynamicTheme'] as const) {
    await setTheme({ engine });
    // Gives 'static' for 'staticTheme', 'filter' for 'cssFilter' and 'dynamic' for 'dynamicTheme',
    // the names that the root's attribute uses.
    const mode = engine.replace(/Theme|css/, '').toLowerCase();
    await page.waitForSelector(`[data-noctilumen-mode="${mode}"]`);
    expect(await countAnimations()).toBe(0);
  }
  await setTheme({ engine: 'cssFilter' });
  await page.waitForSelector('[data-noctilumen-mode="filter"]');
  await switchExtension(false);
  // The attribute goes when the extension is switched off, so its absence is the sign to count
  // once more.
  await page.waitForSelector(':root:not([data-noctilumen-mode])');
  expect(await countAnimations()).toBe(0);
});

test('a page stays dark while its SVG filter loads', async () => {
  // The page itself notes the states of the extension's sheet, since the first one may be gone
  // before the test could ask for it.
  answer('plain.example/', {
    body: `<script>
      window.sheets = [];
      new MutationObserver(() => {
        const style = document.getElementById('noctilumen-style');
        if (style) sheets.push(style.textContent.includes('#noctilumen-filter'));
      }).observe(document, { childList: true, subtree: true });
    </script><p>Text`,
  });
  await setTheme({ engine: 'svgFilter' });
  const page = await openPage('plain.example');
  await expect.poll(() => styleOf(page, 'body', 'filter')).toContain('url(');
  // The first sheet must not refer to the SVG filter yet, as that is still loading. The body's
  // filter above shows that the reference does come later.
  expect(await page.evaluate(() => sheets[0])).toBe(false);
});

test('a page that empties its head stays dark', async () => {
  answer('plain.example/', { body: '<title>Old</title><p>Text' });
  const page = await openPage('plain.example');
  await expect.poll(() => isFiltered(page)).toBe(true);
  // This also takes out whatever the extension has put into the head, so the filter has to survive
  // that or come back.
  await page.evaluate(() => document.head.replaceChildren());
  await expect.poll(() => isFiltered(page)).toBe(true);
});

test('the browser goes on showing the tree of an XML document', async () => {
  const source = '<feed><entry>Text</entry></feed>';
  answer('plain.example/feed.xml', { body: source, type: 'application/xml' });
  answer('plain.example/', { body: '<p>Text' });
  // Opened first, so that the extension has had time for the feed as well once the HTML page is
  // filtered. That nothing happens to the feed cannot be waited for by itself.
  const feed = await openPage('plain.example/feed.xml');
  const page = await openPage('plain.example');
  await expect.poll(() => isFiltered(page)).toBe(true);
  // An exact match means that the root has gained no attribute and no element.
  expect(await feed.evaluate(() => document.documentElement.outerHTML)).toBe(source);
});

test('a page hears when its loading screen has faded, whatever the theme does meanwhile', async () => {
  answer('plain.example/', {
    body: `<div style="transition: opacity 2s">Loading</div><script>
      const screen = document.querySelector('div');
      screen.addEventListener('transitionend', () => screen.remove());
    </script><p>Text`,
  });
  const page = await openPage('plain.example');
  await expect.poll(() => isFiltered(page)).toBe(true);
  await page.$eval('div', (screen) => {
    screen.style.opacity = '0';
  });
  // The engine has to change in the middle of the fade. Were the transition cancelled,
  // transitionend would never fire and the loading screen would stay.
  await page.waitForFunction(() => document.getAnimations().length > 0);
  await setTheme({ engine: 'staticTheme' });
  await page.waitForSelector('[data-noctilumen-mode="static"]');
  await expect.poll(() => page.$('div')).toBeNull();
});

test.each(['cssFilter', 'svgFilter'] as const)(
  'the reading assistant is dark under %s where the system is dark too',
  async (engine) => {
    await setSystemColorScheme('dark');
    await setTheme({ engine });
    const page = await openPage('archiveofourown.org/works/1005?show_comments=true');
    // Puppeteer's '>>>' looks into shadow trees, where a plain selector would find nothing.
    const panel = '#yarrowen-host >>> #ao3-trans-settings-panel';
    await page.waitForSelector(panel);
    // Which the filter turns into black.
    await expect.poll(() => styleOf(page, panel, 'background-color')).toBe('rgb(255, 255, 255)');
  },
);

test('a photo behind the page shows through a filter', async () => {
  // The negative z-index puts the box behind the content. It shows as long as the body's
  // background is painted on the canvas; painted on the body itself, it would cover the box.
  answer('photo.example/', {
    body: `<!doctype html><style>body { height: 200px; background: white }
      i { position: absolute; z-index: -1; inset: 0 0 auto; height: 99px; background: #000 }
    </style><i></i>`,
  });
  const page = await openPage('photo.example');
  // The box is black and the page white, and the filter turns dark and light round. A pixel that
  // is light in all channels is therefore the box, while a page painted over it would be dark.
  await expect
    .poll(async () => Math.min(...(await visibleColor(page, 50, 50))))
    .toBeGreaterThan(200);
});
