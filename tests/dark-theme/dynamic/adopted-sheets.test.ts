/*
 * Changes constructed style sheets from inside live pages and checks by computed colours that the
 * dark theme keeps up. A test opens a page, edits a sheet or the list that adopts it, and then
 * usually polls, since the theme may answer a change some time later. Steps within a test build on
 * the state that earlier ones left, so their order matters.
 */
import { expect, test } from 'vitest';
import { styleOf } from '../../harness/index.ts';
import { evaluateInBrowserWindow } from '../../harness/session.ts';
import { setTheme, switchExtension } from '../ask-background.ts';
import { openLivePage } from './live-page.ts';
import { themed } from './themed-page.ts';

/**
 * Callbacks given to page.evaluate run in the page, where this global lives. The declaration
 * serves the types alone, so a page has to set the variable before a callback reads it.
 */
declare global {
  var shared: CSSStyleSheet;
}

/** Two components with one sheet, and a document that adopts it too. */
const components = `<a-box></a-box><a-box></a-box><i>text</i><script nonce="1">
  globalThis.shared = new CSSStyleSheet();
  shared.replaceSync('i { background-color: white }');
  customElements.define('a-box', class extends HTMLElement {
    connectedCallback() {
      this.attachShadow({ mode: 'open' }).innerHTML = '<i>text</i>';
      this.shadowRoot.adoptedStyleSheets = [shared];
    }
  });
  document.adoptedStyleSheets.push(shared);
</script>`;

test.each([
  { kind: 'a page that allows scripts of ours', headers: undefined },
  {
    kind: 'a page that forbids them',
    headers: { 'content-security-policy': "script-src 'nonce-1'; style-src 'self'" },
  },
])('follows a sheet that several roots share on $kind', async ({ headers }) => {
  const page = await openLivePage(components, headers);
  const colors = () =>
    page.evaluate(() => {
      // A query on the document does not look into shadow roots, so each root is asked for its own
      // element.
      const hosts = [...document.querySelectorAll('a-box')];
      const elements = [document, ...hosts.map(({ shadowRoot }) => shadowRoot!)].map((root) =>
        root.querySelector('i')!,
      );
      // The set folds equal colours into one. A list with one entry thus means that all roots
      // agree, while a root left behind would add a second colour.
      return [...new Set(elements.map((element) => getComputedStyle(element).backgroundColor))];
    });
  const expectColor = (color: string, change = {}) =>
    expect.poll(colors).toEqual([themed('background', color, change)]);

  await expectColor('white');
  // Both rules have the same selector, so the later one at index 1 wins until it is deleted below.
  await page.evaluate(() => shared.insertRule('i { background-color: #ffd0d0 }', 1));
  await expectColor('#ffd0d0');
  await page.evaluate(() => shared.deleteRule(1));
  await page.evaluate(() => {
    const { style } = shared.cssRules[0] as CSSStyleRule;
    style.setProperty('background-color', '#d0ffd0');
    style.setProperty('color', 'black');
  });
  await expectColor('#d0ffd0');
  // The new host adopts the sheet as it connects, long after the first theming, and must still get
  // the same colour as the others.
  await page.evaluate(() => document.body.append(document.createElement('a-box')));
  await expectColor('#d0ffd0');
  await setTheme({ mode: 0 });
  await expectColor('#d0ffd0', { mode: 0 });
  await setTheme({ mode: 1 });
  await expectColor('#d0ffd0');

  await switchExtension(false);
  // The page's own edit has to outlive the theme: #d0ffd0 is rgb(208, 255, 208).
  await expect.poll(colors).toEqual(['rgb(208, 255, 208)']);
  // The page adopted one sheet in each of these roots, so a higher count would mean that theming
  // left something behind.
  expect(
    await page.evaluate(() => [
      document.adoptedStyleSheets.length,
      document.querySelector('a-box')!.shadowRoot!.adoptedStyleSheets.length,
    ]),
  ).toEqual([1, 1]);
});

test.each([
  "style-src 'unsafe-inline'",
  // Our own style elements may not show there.
  "style-src-elem 'nonce-own'",
])('a page can list its sheets anew, and change the first, under "%s"', async (policy) => {
  const page = await openLivePage(
    '<style nonce="own">body { background-color: white }</style><i>text</i>',
    { 'content-security-policy': policy },
  );
  const expectColors = (...colors: string[]) =>
    expect
      .poll(() => Promise.all(['body', 'i'].map((it) => styleOf(page, it, 'background-color'))))
      .toEqual(colors.map((color) => themed('background', color)));

  await page.evaluate(() => {
    globalThis.shared = new CSSStyleSheet();
    shared.replaceSync('i { background-color: #d0ffd0 }');
    document.adoptedStyleSheets = [shared];
  });
  await expectColors('white', '#d0ffd0');
  // A new list drops whatever stood beside the page's sheet, although the sheet itself is the same
  // object.
  await page.evaluate(() => (document.adoptedStyleSheets = [shared]));
  await expectColors('white', '#d0ffd0');
  // The page finds its sheet by index here. If another sheet came first, the new text would land
  // in that one.
  await page.evaluate(() =>
    document.adoptedStyleSheets[0]!.replaceSync('i { background-color: #ffd0d0 }'),
  );
  await expectColors('white', '#ffd0d0');
});

test('waits for a sheet whose text the browser still reads', async () => {
  const page = await openLivePage('<p>Text</p><a-box></a-box>');
  const color = await page.evaluate(async () => {
    const root = document.querySelector('a-box')!.attachShadow({ mode: 'open' });
    const sheet = new CSSStyleSheet();
    // The text is read asynchronously, and until that ends the sheet refuses changes such as
    // insertRule.
    const reading = sheet.replace('i { background-color: white }');
    root.adoptedStyleSheets = [sheet];
    root.append(document.createElement('i'));
    await reading;
    return getComputedStyle(root.querySelector('i')!).backgroundColor;
  });
  expect(color).toBe('rgb(255, 255, 255)');
  await expect
    .poll(() => styleOf(page, 'a-box >>> i', 'background-color'))
    .toBe(themed('background', 'white'));
});

test('follows a page that writes itself anew, and prints in its colors', async () => {
  const page = await openLivePage('<p>Text</p>');
  await page.evaluate(() => {
    document.open();
    document.write('<i>Text</i>');
    document.close();
  });
  const adopt = (color: string) =>
    page.evaluate((value) => {
      const sheet = new CSSStyleSheet();
      sheet.replaceSync(`i { background-color: ${value} }`);
      document.adoptedStyleSheets = [sheet];
    }, color);
  const color = () => styleOf(page, 'i', 'background-color');
  for (const source of ['white', '#ffd0d0']) {
    await adopt(source);
    await expect.poll(color).toBe(themed('background', source));
  }
  await evaluateInBrowserWindow(`
    void (gBrowser.selectedBrowser.browsingContext.mediumOverride = 'print')`);
  // The last round left #ffd0d0, which is rgb(255, 208, 208), so print has to show the source
  // colour.
  expect(await color()).toBe('rgb(255, 208, 208)');
});
