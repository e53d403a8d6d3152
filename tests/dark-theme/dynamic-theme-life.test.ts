/*
 * Follows the dynamic theme on open pages: how it comes, adapts to new settings and to changes
 * made by the page, and leaves again. Settings are changed through the background and reach the
 * page later, so tests poll its lightness or computed colours, and compare directly only once a
 * poll has shown that the change arrived. Before each test the extension is switched on and
 * engine, mode and brightness are put back, since tests leave them changed. Expected colours come
 * from `themed`, given the original colour and its role.
 */
import { beforeAll, beforeEach, expect, test } from 'vitest';
import { answer, openPage, setSystemColorScheme, styleOf } from '../harness/index.ts';
import { setTheme, switchExtension } from './ask-background.ts';
import { themed } from './dynamic/themed-page.ts';
import { lightness } from './lightness.ts';
import { findMarks } from './page-marks.ts';

/**
 * Also compared with the head's `innerHTML` after the theme has gone, so it must be written
 * exactly as the browser gives it back, quotes and spaces included.
 */
const head = `<title>Page</title><meta name="theme-color" content="#ffffff">
  <style>body { background: #fff; color: #000 } .box { background: #ffff00 }</style>`;
/**
 * Brings together what a theme has to deal with: a style sheet, an inline colour, and a shadow
 * tree with an inline colour of its own.
 */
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
  // Mode 1 is dark and mode 0 light, as the first test shows.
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
  // Covers the `theme-color` tag as well, whose content the theme changes while it is on.
  expect(await page.evaluate(() => document.head.innerHTML)).toBe(head);
});

test('a component that is out of the page when the theme goes comes back in its own colours', async () => {
  const page = await openPage('plain.example');
  const color = () => styleOf(page, 'section >>> b', 'color');
  await expect.poll(color).not.toBe('rgb(51, 51, 51)');
  // The handle keeps hold of the section while it is outside the document, where `findMarks(page)`
  // does not see it.
  const component = await page.evaluateHandle(() => {
    const section = document.querySelector('section')!;
    section.remove();
    return section;
  });
  await switchExtension(false);
  await expect.poll(() => findMarks(page)).toEqual([]);
  await component.evaluate((section) => document.body.append(section));
  // No poll here: the original #333, which is 51 in each channel, has to be back when the section
  // is inserted, not some time later.
  expect(await color()).toBe('rgb(51, 51, 51)');
});

test('a tab that was opened in the background can get its theme later', async () => {
  // With the filter engine the tab opens without a dynamic theme, which is then asked for only
  // after the tab has become visible.
  await setTheme({ engine: 'cssFilter' });
  const page = await openPage('plain.example', { background: true });
  await page.bringToFront();
  await page.waitForFunction(() => !document.hidden);
  await setTheme({ engine: 'dynamicTheme' });
  await expect.poll(() => page.$('.noctilumen--sync')).not.toBeNull();
});

test('a change of brightness rewrites no style', async () => {
  const page = await openPage('plain.example');
  await expect.poll(() => lightness(page)).toBeLessThan(60);
  const before = await lightness(page);
  await page.evaluate(() => {
    globalThis.changes = 0;
    const count = (records: MutationRecord[]) => (globalThis.changes += records.length);
    // Watching starts once the theme has settled. Added or removed nodes and changed texts count,
    // attributes do not, so the new brightness must take effect without touching any style
    // element's content.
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
  // An entry in `sessionStorage` shows that the extension has been at work on this page. Without
  // that wait, 255 could simply mean that no theme had come yet.
  await expect.poll(() => page.evaluate(() => sessionStorage.length)).toBeGreaterThan(0);
  expect(await lightness(page)).toBe(255);
  const themed = await openPage('plain.example');
  await expect.poll(() => lightness(themed)).toBeLessThan(60);
  // The lock also works on a page that is already themed: adding it takes the theme off.
  await themed.evaluate(() => {
    const lock = document.createElement('meta');
    lock.name = 'noctilumen-lock';
    document.head.append(lock);
  });
  await expect.poll(() => lightness(themed)).toBe(255);
});

test('styles of colours return with all that they hold when the page removes them', async () => {
  // This policy forbids inline styles and scripts, so the page keeps both in files of its own;
  // setting a property through `style.setProperty` is still allowed.
  const headers = { 'content-security-policy': "default-src 'self'" };
  answer('strict.example/site.css', { body: 'body { background: var(--ground) }' });
  answer('strict.example/site.js', {
    body: `document.documentElement.style.setProperty('--ground', '#eee')`,
  });
  answer('strict.example/', {
    body: '<link rel="stylesheet" href="/site.css"><script src="/site.js"></script><p>Text',
    headers,
  });
  const page = await openPage('strict.example');
  await expect.poll(() => lightness(page)).toBeLessThan(60);
  const normal = await lightness(page);
  // Dimmed before the removal, so that styles restored with their first colours would show as
  // `normal` and not as `dimmed`.
  await setTheme({ brightness: 50 });
  await expect.poll(() => lightness(page)).toBeLessThan(normal);
  const dimmed = await lightness(page);
  // Rules inserted by script vanish with the sheet when its element leaves the page, and putting
  // the element back rebuilds the sheet from its text alone. Whatever it held beyond that must be
  // restored too.
  await page.$$eval('.noctilumen--variables, .noctilumen--root-vars', (styles) =>
    styles.forEach((style) => style.remove()),
  );
  await expect.poll(() => lightness(page)).toBe(dimmed);
});

test('a variable that the page takes from its root is gone', async () => {
  const style = '<style>p { background: var(--ground, #000) }</style>';
  answer('live.example/', { body: `<html style="--ground: #fff">${style}<p>Text` });
  const page = await openPage('live.example');
  const ground = () => styleOf(page, 'p', 'background-color');
  await expect.poll(ground).toBe(themed('background', '#fff'));
  // Without the variable the paragraph falls back to #000. A themed copy of the variable left
  // behind would keep the colour made from #fff.
  await page.evaluate(() => document.documentElement.removeAttribute('style'));
  await expect.poll(ground).toBe(themed('background', '#000'));
});

test('a component that renders late finds its shadow tree empty, and is themed', async () => {
  const page = await openPage('plain.example');
  await expect.poll(() => lightness(page)).toBeLessThan(60);
  await page.$eval('.box', (box) => box.attachShadow({ mode: 'open' }));
  // The theme reaches this tree through adopted sheets, which are not nodes. So the component
  // still finds no first child, and its `replaceChildren` cannot wipe the theme out.
  await page.waitForFunction(
    () => document.querySelector('.box')?.shadowRoot?.adoptedStyleSheets.length,
  );
  await page.$eval('.box', ({ shadowRoot }) => {
    if (shadowRoot?.firstChild) throw new Error('There is something in the tree');
    const part = document.createElement('p');
    part.style.background = 'white';
    shadowRoot?.replaceChildren(part);
  });
  await expect.poll(() => lightness(page, '.box >>> p')).toBeLessThan(60);
});

test('a component finds its own style first, and its new text is themed', async () => {
  const page = await openPage('plain.example');
  await expect.poll(() => lightness(page)).toBeLessThan(60);
  await page.$eval('.box', (box) => {
    box
      .attachShadow({ mode: 'open' })
      .append(...['style', 'b'].map((name) => document.createElement(name)));
  });
  // The first round themes the style's first text, the second a change to a style already themed.
  // `querySelector('style')` must return the component's own element both times, so nothing of the
  // theme may stand before it.
  for (const color of ['white', '#eee']) {
    await page.$eval(
      '.box',
      ({ shadowRoot }, value) => {
        shadowRoot!.querySelector('style')!.textContent = `b { background: ${value} }`;
      },
      color,
    );
    await expect
      .poll(() => styleOf(page, '.box >>> b', 'background-color'))
      .toBe(themed('background', color));
  }
});

test('a layer that the page puts before all its styles still wins over the plain look and old attributes', async () => {
  const page = await openPage('plain.example');
  await expect.poll(() => lightness(page)).toBeLessThan(60);
  await page.evaluate(() => {
    document.body.insertAdjacentHTML('beforeend', '<mark></mark><font color="#000"></font>');
    const style = document.createElement('style');
    style.textContent = '@layer base { mark, font { color: red } }';
    // Layers named earlier lose to later ones, and all layers lose to rules outside them. At the
    // very start of the head, `base` is as weak as a page can make it, yet its red must beat both
    // the theme's look for `mark` and the `color` attribute of `font`.
    document.head.prepend(style);
  });
  // Waits until the old `color` attribute has been dealt with; before that, the check on `font`
  // would not put the two against each other.
  await page.waitForSelector('[data-noctilumen-inline-color]');
  for (const name of ['mark', 'font']) {
    await expect.poll(() => styleOf(page, name, 'color')).toBe(themed('text', 'red'));
  }
});

test('text stays readable where all elements inherit its colour, and the root has none', async () => {
  // On the root `inherit` has no parent to take from and gives the initial colour, black. The
  // paragraph must get the themed form of it, while `i` takes over the red of `b`.
  const style = '<style>* { color: inherit } b { color: red }</style>';
  answer('live.example/', { body: `<!doctype html>${style}<p>Text</p><b><i>Red</i></b>` });
  const page = await openPage('live.example');
  await expect.poll(() => styleOf(page, 'p', 'color')).toBe(themed('text', 'black'));
  await expect.poll(() => styleOf(page, 'i', 'color')).toBe(themed('text', 'red'));
});

test("the browser's bars take the colour of the theme", async () => {
  answer('bars.example/', { body: '<!doctype html><p>Text' });
  for (const address of ['plain.example', 'bars.example']) {
    const page = await openPage(address);
    await expect.poll(() => lightness(page)).toBeLessThan(60);
    await page.evaluate(() => {
      // The first page has the tag from the start, the second gets it only after theming, so a tag
      // that arrives late must be coloured as well.
      if (document.querySelector('meta[name="theme-color"]')) return;
      const meta = Object.assign(document.createElement('meta'), { name: 'theme-color' });
      meta.content = '#ffffff';
      document.head.append(meta);
    });
    const color = () => page.$eval('meta[name="theme-color"]', ({ content }) => content);
    await expect.poll(color).toBe('#181a1b');
  }
});

test('a dark mode that the site has from a plug-in stays off', async () => {
  answer('blog.example/', {
    body: `<!doctype html><html class="wp-dark-mode-active" data-wp-dark-mode-preset="1"><script>
      WPDarkMode = { deactivate: () => document.documentElement.classList.add('plug-in-off') };
    </script><p>Text`,
  });
  const page = await openPage('blog.example');
  const classes = () => page.evaluate(() => document.documentElement.className);
  await expect.poll(classes).toBe('plug-in-off');
  // The page switches its dark mode on again, and the class has to go once more.
  await page.evaluate(() => document.documentElement.classList.add('wp-dark-mode-active'));
  await expect.poll(classes).toBe('plug-in-off');
});
