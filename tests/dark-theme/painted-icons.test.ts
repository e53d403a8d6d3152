// Icons that the page's scripts may not read, or in whose place its policy allows none of ours.
import type { Page } from 'puppeteer-core';
import { expect, test } from 'vitest';
import { answer, openPage, requestsTo, styleOf } from '../harness/index.ts';
import { evaluateInBrowserWindow } from '../harness/session.ts';
import { setTheme, switchExtension } from './ask-background.ts';
import { findMarks } from './page-marks.ts';
import { visibleColor } from './visible-color.ts';

/**
 * The size part decides what the browser can measure: width and height give the picture a size of
 * its own, a viewBox alone gives no more than proportions. The stroke is nearly black, so it has
 * to be turned light to be seen on a darkened page.
 */
const createIcon = (size: string) => `<svg xmlns="http://www.w3.org/2000/svg" ${size}>
  <path d="M3 7l7 7 7-7M3 2h14" fill="none" stroke="#222" stroke-width="2"/></svg>`;

const icons = {
  'icon.svg': createIcon('width="20" height="20"'),
  'shape.svg': createIcon('viewBox="0 0 20 20"'),
  'stretched.svg': createIcon('viewBox="0 0 20 20" preserveAspectRatio="none"'),
  'large.svg': createIcon('viewBox="0 0 20 20" width="200" height="200"'),
};

/** Styles of one element each. */
const uses = [
  'background: #eee url(icon.svg) no-repeat right 8px center',
  'background: url(icon.svg?a%20b) no-repeat -5px 3px',
  'background: #eee url(large.svg) no-repeat center / 1.5em',
  'background: #eee url(large.svg) no-repeat center / contain',
  'background: #eee url(shape.svg) no-repeat center / 16px',
  'background: #eee url(shape.svg) no-repeat right',
  'background: #eee url(shape.svg) no-repeat center',
  'background: #eee url(stretched.svg) no-repeat',
  'background: #eee url(stretched.svg) no-repeat center / 100% 100%',
  'background-color: #eee; background-image: url(shape.svg); width: 30px',
  'background: #eee url(shape.svg) no-repeat right / 100% 100%',
  'background: #eee url(shape.svg) no-repeat; &:not(i) { background-size: cover }',
  'background: #eee url(shape.svg) no-repeat; &:not(i) { background-position: right }',
  'background: url(icon.svg) no-repeat center, linear-gradient(#fff, #ddd)',
  'background: #eee image-set(url(icon.svg) 1x, url(icon.svg?2) 2x) no-repeat center',
  'background: #eee var(--icon) no-repeat center',
  'background: #eee var(--shape) no-repeat center',
  '&::before { content: var(--sign) }',
];

/**
 * Every use gets a paragraph of exactly 60 by 30 pixels without margins. Thus the uses stack up
 * evenly, and a height in the picture tells which one is meant.
 */
const styleSheet = `:root { --icon: url(icon.svg); --sign: url(icon.svg); --shape: url(shape.svg) }
  body { margin: 0 } p { width: 60px; height: 30px; margin: 0 }
  ${uses.map((use, i) => `.use${i} { ${use} }`).join('\n')}`;

/**
 * The page itself always comes from site.example; the host only says where the icons and the style
 * sheet come from. With another host they are of a foreign origin, and the headers can add a
 * policy to the page.
 */
async function openIcons(host: string, headers = {}): Promise<Page> {
  for (const [name, body] of Object.entries(icons)) answer(`${host}/${name}`, { body });
  answer(`${host}/site.css`, { body: styleSheet });
  const elements = uses.map((_use, i) => `<p class="use${i}"></p>`).join('');
  const body = `<!doctype html><link rel="stylesheet" href="https://${host}/site.css">${elements}`;
  answer('site.example/', { body, headers });
  // Sets of images have to choose the sharp one from the beginning.
  const page = await openPage('site.example', { phone: true });
  // The viewport holds the paragraphs and nothing else, which findDifferences relies on when it
  // turns a pixel into an index.
  await page.setViewport({ width: 60, height: 30 * uses.length, deviceScaleFactor: 3 });
  await page.waitForFunction(() =>
    Array.from(document.querySelectorAll('p')).every((element) => {
      const shown = getComputedStyle(element).backgroundImage;
      // Waits until no background names its icon directly any more. Addresses with a query, such
      // as icon.svg?2, don't match this text and are not waited for.
      return !shown.includes('.svg")') && getComputedStyle(element, '::before').content !== '';
    }),
  );
  return page;
}

/** Gives the uses that don't look as in the other picture. */
async function findDifferences(page: Page, other: string): Promise<string[]> {
  // Base64 is used because arguments of evaluate have to be plain values that can be sent to the
  // page.
  const picture = await page.screenshot({ encoding: 'base64' });
  const indices = await page.evaluate(
    async (pictures, count) => {
      const [pixels, otherPixels] = await Promise.all(
        pictures.map(async (base64) => {
          // The bytes go straight into a bitmap, with no address to load, so the img-src policy of
          // the strict page doesn't stand in the way.
          const bytes = Uint8Array.from(atob(base64), (character) => character.charCodeAt(0));
          const bitmap = await createImageBitmap(new Blob([bytes], { type: 'image/png' }));
          const context = new OffscreenCanvas(bitmap.width, bitmap.height).getContext('2d')!;
          context.drawImage(bitmap, 0, 0);
          return context.getImageData(0, 0, bitmap.width, bitmap.height).data;
        }),
      );
      // A set, since one wrong icon differs in many pixels but should be reported once.
      const different = new Set<number>();
      // Goes through single channel values, four to a pixel. Both pictures must have the same size
      // for the positions to match, which the fixed viewport of openIcons sees to.
      pixels!.forEach((value, i) => {
        // What is inverted is a little darker than what is painted.
        const isDifferent = Math.abs(value - otherPixels![i]!) > 40;
        // Values run from the top row down, so the share of the way through them gives the use. In
        // a picture of 180 by 1620 pixels there are 1,166,400 values, which is 64,800 for each of
        // the 18 uses; value 100,000 gives 1.54 and so belongs to index 1.
        if (isDifferent) different.add(Math.floor((i * count) / pixels!.length));
      });
      return [...different];
    },
    [picture, other],
    uses.length,
  );
  // The styles themselves are returned, so that a failing test prints the declaration that looks
  // wrong.
  return indices.map((i) => uses[i]!);
}

test('icons of another host, and under a policy, look as those of the site do', async () => {
  await setTheme({ engine: 'dynamicTheme', mode: 1 });
  const page = await openIcons('site.example');
  // This point lies on the bar of the first icon. The icon is 20 wide and ends 8 before the right
  // edge of 60, so its middle is at 42; it starts 5 below the top, and its bar covers heights 6 to
  // 8. The picture is taken only once the bar is light.
  await expect
    .poll(async () => Math.min(...(await visibleColor(page, 42, 6))))
    .toBeGreaterThan(180);
  // Icons of the site's own host, without a policy, set the standard for the two harder cases.
  const wanted = await page.screenshot({ encoding: 'base64' });
  const otherPage = await openIcons('cdn.example');
  await expect.poll(() => findDifferences(otherPage, wanted)).toEqual([]);
  // 'self' lets the site's own icons load but no data: or blob: address, so a recoloured copy
  // can't simply be put in their place.
  const strictPage = await openIcons('site.example', {
    'content-security-policy': "img-src 'self'",
  });
  await expect.poll(() => findDifferences(strictPage, wanted)).toEqual([]);
});

test('an icon of a custom property also shows in content of which a later sheet tells', async () => {
  answer('cdn.example/icon.svg', { body: createIcon('width="20" height="20"') });
  const style = `:root { --icon: url(https://cdn.example/icon.svg) } p { background: var(--icon) }`;
  answer('site.example/', { body: `<!doctype html><style>${style}</style><p>Text` });
  await setTheme({ engine: 'dynamicTheme', mode: 1 });
  const page = await openPage('site.example');
  // The background has to be replaced before the new sheet comes, or the test would not cover a
  // property that was dealt with for backgrounds alone.
  await expect.poll(() => styleOf(page, 'p', 'background-image')).toContain('-moz-element');
  await page.addStyleTag({ content: 'p::before { content: var(--icon) }' });
  const getSign = () => page.$eval('p', (p) => getComputedStyle(p, '::before').content);
  // The new rule reads the same custom property, which therefore must still lead to the icon's
  // address for content.
  await expect.poll(getSign).toContain('icon.svg');
});

test('the page loads without waiting for an icon that it hides', async () => {
  // The delay of a minute stands for an icon that never comes in time: a load that waited for it
  // would hold up openPage below.
  answer('cdn.example/icon.svg', { body: createIcon(''), delay: 60_000 });
  const style = 'p:hover { background: url(https://cdn.example/icon.svg) }';
  // The icon is asked for before the other picture has come.
  answer('site.example/slow.png', { delay: 3000 });
  answer('site.example/', {
    body: `<!doctype html><style>${style}</style><p>Text<img src="/slow.png">`,
  });
  await setTheme({ engine: 'dynamicTheme', mode: 1 });
  await openPage('site.example');
  // Without this the test would also pass if the hidden icon were never requested at all.
  expect(requestsTo('cdn.example/icon.svg')).not.toEqual([]);
});

test("neither the page's scripts nor screen readers get hold of painted icons", async () => {
  answer('cdn.example/icon.svg', { body: createIcon('width="20" height="20"') });
  // The script stands before the style, so its setter is in place early. It records each image
  // whose src is set through the page's own prototype and then does what the original setter did.
  const watch = `const images = [];
    const { set } = Object.getOwnPropertyDescriptor(HTMLImageElement.prototype, 'src');
    Object.defineProperty(HTMLImageElement.prototype, 'src', {
      set(address) { images.push(this); set.call(this, address); },
    });`;
  const style = 'p { background: url(https://cdn.example/icon.svg) }';
  answer('site.example/', {
    body: `<!doctype html><script>${watch}</script><style>${style}</style><p>Text`,
  });
  await setTheme({ engine: 'dynamicTheme', mode: 1 });
  const page = await openPage('site.example');
  await expect.poll(() => styleOf(page, 'p', 'background-image')).toContain('-moz-element');
  // Recorded images are allowed as long as none is in the document, where the page could reach it.
  expect(await page.evaluate('images.filter((image) => image.isConnected).length')).toBe(0);
  // The single role means that the paragraph is all there is in the page for a screen reader; an
  // exposed gallery would add another. While the page has no accessible object the result is an
  // empty string, and the poll tries again.
  await expect.poll(() => evaluateInBrowserWindow(listRoles)).toBe('paragraph');
});

/** Of what a screen reader finds in the page. */
const listRoles = `(() => {
  const { classes, interfaces } = Components;
  const service = classes['@mozilla.org/accessibilityService;1']
    .getService(interfaces.nsIAccessibilityService);
  const page = service.getAccessibleFor(gBrowser.selectedBrowser)?.firstChild;
  return [...(page?.children.enumerate(interfaces.nsIAccessible) ?? [])]
    .map(({ role }) => service.getStringRole(role)).join();
})()`;

test('painted icons stay while the page changes, and go with the theme', async () => {
  answer('cdn.example/icon.svg', { body: createIcon('width="20" height="20"') });
  answer('site.example/site.css', {
    body: 'body { margin: 0 } p { height: 20px; background: url(https://cdn.example/icon.svg) }',
  });
  const body = '<!doctype html><link rel="stylesheet" href="/site.css"><p style="margin: 0">';
  answer('site.example/', { body });
  await setTheme({ engine: 'dynamicTheme', mode: 1 });
  const page = await openPage('site.example');
  // Gives back the poll itself, so that each call can choose its own matcher. The point 10, 2 is
  // on the bar of the first tile, which runs from 3 to 17 across and from 1 to 3 down.
  const expectLightness = () =>
    expect.poll(async () => Math.min(...(await visibleColor(page, 10, 2))));
  await expectLightness().toBeGreaterThan(180);
  // Many scripts take the page's first one, or wait until all elements are defined.
  expect(await page.$('div, span, :not(:defined)')).toBeNull();
  // attachInternals would hand out even a closed shadow root, and with it the painted icons. The
  // element has to refuse the call, which shows as an error that speaks of something disabled.
  const openGallery = page.$eval('noctilumen-gallery', (element) => {
    return (element as HTMLElement).attachInternals().shadowRoot;
  });
  await expect(openGallery).rejects.toThrow('disabled');
  // A page may clear away elements that it doesn't know; the icons have to stay light all the
  // same.
  await page.$eval('noctilumen-gallery', (element) => element.remove());
  await expectLightness().toBeGreaterThan(180);
  // Writing the document anew throws away everything in it, the gallery included. JSON.stringify
  // turns the markup into a literal that the evaluated script can hold.
  await page.evaluate(`document.open(); document.write(${JSON.stringify(body)}); document.close()`);
  await expectLightness().toBeGreaterThan(180);
  await switchExtension(false);
  // With the extension off the bar has its own colour again, #222 or 34 in each channel, well
  // below 60.
  await expectLightness().toBeLessThan(60);
  expect(await findMarks(page)).toEqual([]);
});
