/*
 * Serves small pages with a box and checks its colour while the extension themes them. Where a
 * rule for the box applies, the box has to become dark, whichever way the sheet arrives; where the
 * browser would not apply it, the box must stay without a background. Later tests change a page
 * after it has been themed: they remove the theme's own styles, insert rules by script or swap
 * sheets. The settings are made once for the file, the answers before each test, and colours are
 * mostly polled because theming takes place after loading.
 */
import type { Page } from 'puppeteer-core';
import { beforeAll, beforeEach, expect, test } from 'vitest';
import { answer, openPage, setSystemColorScheme, styleOf } from '../../harness/index.ts';
import { setTheme, switchExtension } from '../ask-background.ts';
import { themed } from './themed-page.ts';

/**
 * `reply` comes last, so it can add a delay or headers and also replace the type.
 */
const css = (body: string, reply = {}) => ({ body, type: 'text/css', ...reply });

/** Each rule of a test paints the box white; where the theme sees it, it is dark. */
function answerPage(head: string, reply = {}): void {
  // The box stands in the body, so a test supplies just the head and, if needed, other reply
  // fields.
  const body = `<!doctype html><head>${head}</head><body><div class="box">Box</div></body>`;
  answer('page.example/', { body, ...reply });
}

/** The browser lets us read no foreign sheet of such a page. */
const unnamedEncoding = { type: 'text/html' };

const boxRule = '.box { background: #fff }';
/**
 * Seeing this colour proves that the rule was found and themed; the page alone would show white.
 */
const darkBox = themed('background', '#fff');
const boxColor = (page: Page) => styleOf(page, '.box', 'background-color');

// No test in this file changes these settings again.
beforeAll(async () => {
  await setSystemColorScheme('light');
  await switchExtension(true);
  await setTheme({ engine: 'dynamicTheme', mode: 1 });
});

beforeEach(() => {
  answer('page.example/own.css', css(boxRule));
  // Arrives 300 ms late, so the theme may already be at work when the sheet loads.
  answer('page.example/slow.css', css(boxRule, { delay: 300 }));
  // A sheet of the page's own origin whose one rule lies on another origin.
  answer('page.example/importing.css', css('@import "https://cdn.example/all.css";'));
  answer('cdn.example/all.css', css(boxRule));
  answer(
    'cdn.example/private.css',
    css(boxRule, { headers: { 'cross-origin-resource-policy': 'same-origin' } }),
  );
  // The relative address counts from the importing sheet and so means cdn.example/all.css, not a
  // file of the page.
  answer('cdn.example/importing.css', css('@import "all.css" (min-width: 1px);'));
  // No answer is set up here for gone.css. The rule after the import has to count all the same.
  answer('cdn.example/incomplete.css', css('@import "gone.css"; .box { background: #fff }'));
  // Imports unclosed.css, which imports this sheet again, so following the imports has to end
  // somewhere.
  answer('cdn.example/circle.css', css('@import "unclosed.css"; .box { background: #fff }'));
  // Ends inside a print group. Were its text joined unclosed to that of circle.css, the box rule
  // after it would fall into the group and be lost.
  answer('cdn.example/unclosed.css', css('@import "circle.css"; @media print { p { top: 0'));
});

// One box rule reaches the page in different ways, and the result has to be the same dark box.
test.each([
  { what: 'a style element', head: `<style>${boxRule}</style>` },
  { what: 'a link', head: '<link rel="stylesheet" href="own.css">' },
  { what: 'a slow link', head: '<link rel="stylesheet" href="slow.css">' },
  {
    what: 'a link to another origin',
    head: '<link rel="stylesheet" href="//cdn.example/all.css">',
  },
  { what: 'a foreign import', head: '<style>@import "//cdn.example/all.css";</style>' },
  {
    what: 'a foreign import of an own sheet',
    head: '<link rel="stylesheet" href="importing.css">',
  },
  {
    what: 'an import of a foreign sheet',
    head: '<link rel="stylesheet" href="//cdn.example/importing.css">',
  },
  {
    what: 'foreign sheets that import each other and end too early',
    head: '<link rel="stylesheet" href="//cdn.example/circle.css">',
  },
  {
    what: 'a foreign sheet that imports what is gone',
    head: '<link rel="stylesheet" href="//cdn.example/incomplete.css">',
    reply: unnamedEncoding,
  },
])('themes $what', async ({ head, reply }) => {
  answerPage(head, reply);
  const page = await openPage('page.example');
  await expect.poll(() => boxColor(page)).toBe(darkBox);
});

// The counterpart of the table above: the browser does not apply these sheets to the screen, so
// the theme must not bring their colours in. The box rule in them would show as a background.
test.each([
  { what: 'a print style', head: `<style media="print">${boxRule}</style>` },
  { what: 'an import for print', head: '<style>@import "//cdn.example/all.css" print;</style>' },
  {
    what: 'an alternate sheet',
    head: '<link rel="alternate stylesheet" title="Other" href="own.css">',
  },
  {
    what: 'a sheet that the page forbids',
    head: '<link rel="stylesheet" href="//cdn.example/all.css">',
    reply: { headers: { 'content-security-policy': `style-src 'self' 'unsafe-inline'` } },
  },
  {
    what: 'a sheet that its host keeps to itself',
    head: '<link rel="stylesheet" href="//cdn.example/private.css">',
    reply: unnamedEncoding,
  },
  {
    what: 'a sheet with another content than the page expects',
    head: `<link rel="stylesheet" href="//cdn.example/all.css" integrity="sha256-${'A'.repeat(43)}=">`,
    reply: unnamedEncoding,
  },
])('$what adds no color', async ({ head, reply }) => {
  // The white border is a signal: the theme has to change it, which shows that it has reached the
  // page.
  answerPage(`${head}<style>.box { border: 1px solid #fff }</style>`, reply);
  const page = await openPage('page.example');
  // A missing background proves nothing while the theme is still at work, so this waits for the
  // border first.
  await expect.poll(() => styleOf(page, '.box', 'border-top-color')).not.toBe('rgb(255, 255, 255)');
  // By then all has been read.
  await page.waitForSelector('.noctilumen--fallback:empty');
  expect(await boxColor(page)).toBe('rgba(0, 0, 0, 0)');
});

// Covers two ways to disturb the theme's styles: removing them, and putting something between one
// of them and its source.
test('stays when the page tidies up its head', async () => {
  answerPage(`<style id="source">${boxRule}</style>`);
  const page = await openPage('page.example');
  await expect.poll(() => boxColor(page)).toBe(darkBox);
  // Afterwards the box would be white, so the next poll passes only once the styles are back.
  await page.$$eval('.noctilumen--sync', (styles) => styles.forEach((style) => style.remove()));
  await expect.poll(() => boxColor(page)).toBe(darkBox);
  // The new element lands directly after the source and so pushes the theme's style one place
  // away.
  await page.$eval('#source', (source) => source.after(document.createElement('meta')));
  // `+` matches the next sibling only, so the style has to return to its place right behind the
  // source.
  await expect.poll(() => page.$('#source + .noctilumen--sync')).not.toBeNull();
  await expect.poll(() => boxColor(page)).toBe(darkBox);
});

// In a rule with a variable in `background` and a separate size, the browser shows the colour as
// empty. The theme has to learn it in another way, also for rules written while the page was still
// loading.
test('reads all of what scripts write into sheets, also before there is a theme', async () => {
  // The script runs during parsing and fills one sheet by insertRule and another by replaceSync.
  // Neither leaves a trace in the text of an element.
  answerPage(`<style>:root { --ground: #080 }</style><style id="source"></style><script>
    source.sheet.insertRule('.box { background: var(--ground); background-size: cover }');
    const adopted = new CSSStyleSheet();
    adopted.replaceSync('p { background: var(--ground); background-size: cover }');
    document.adoptedStyleSheets.push(adopted);
  </script><p>Text`);
  const page = await openPage('page.example');
  const ground = themed('background', '#080');
  await expect.poll(() => boxColor(page)).toBe(ground);
  await expect.poll(() => styleOf(page, 'p', 'background-color')).toBe(ground);
  await page.$eval('#source', (source) => {
    const { sheet } = source as HTMLStyleElement;
    // Index 1 puts the rule behind the first one for the box, so it wins. It uses a variable that
    // does not exist yet.
    sheet!.insertRule('.box { background: var(--later); background-size: cover }', 1);
    // Defines the variable after its first use and goes in at 0, which moves the other rules back
    // by one.
    sheet!.insertRule(':root { --later: #00c }');
  });
  await expect.poll(() => boxColor(page)).toBe(themed('background', '#00c'));
});

/** What a page does to a style that first paints the box green and then white. */
const changes: Record<string, (source: HTMLStyleElement) => void> = {
  'new text': (source) => {
    source.textContent = '.box { background: #fff }';
  },
  'edited text': (source) => {
    // Changes the text node and leaves the element's list of children as it was.
    source.firstChild!.nodeValue = '.box { background: #fff }';
  },
  'an import as text': (source) => {
    source.textContent = '@import "//cdn.example/all.css";';
  },
  'an inserted rule': ({ sheet }) => {
    // The source holds the green rule at 0 and an empty media group at 1. At index 1 the white
    // rule comes after the green one and wins.
    sheet!.insertRule('.box { background: #fff }', 1);
  },
  'a declaration': ({ sheet }) => {
    (sheet!.cssRules[0] as CSSStyleRule).style.background = '#fff';
  },
  'a declaration that is set by name': ({ sheet }) => {
    (sheet!.cssRules[0] as CSSStyleRule).style.setProperty('background', '#fff');
  },
  'a rule in a group': ({ sheet }) => {
    // The group at index 1 stands behind the green rule, so its white rule wins.
    (sheet!.cssRules[1] as CSSMediaRule).insertRule('.box { background: #fff }');
  },
  'a replaced rule, while more and more are added': ({ sheet }) => {
    // Appends at the end, where the rule affects neither the box nor the indexes in front.
    const addRule = () => sheet!.insertRule('p { top: 0 }', sheet!.cssRules.length);
    for (let i = 0; i < 9; i++) addRule();
    setInterval(addRule, 100);
    // Runs between the first additions and the interval's first turn. The sheet has 2 + 9 = 11
    // rules before and 12 after, the same growth as from one plain addition, so the count does not
    // show that rule 0 is another one.
    setTimeout(() => {
      sheet!.deleteRule(0);
      sheet!.insertRule('.box { background: #fff }');
      addRule();
    }, 50);
  },
  'another medium of a sheet': (source) => {
    source.textContent = '';
    // Changes the medium through the sheet object, while the element's attribute keeps the old
    // one.
    document.querySelector<HTMLStyleElement>('#for-phones')!.sheet!.media.mediaText = 'screen';
  },
  'another medium of a sheet for print': (source) => {
    source.textContent = '';
    document.querySelector<HTMLStyleElement>('#for-print')!.sheet!.media.mediaText = 'screen';
  },
  'another medium': (source) => {
    source.textContent = '';
    const other = document.querySelector<HTMLStyleElement>('#for-print')!;
    // Unlike the case before, this sets the attribute of the element.
    other.media = 'screen';
  },
  'an enabled sheet': (source) => {
    source.textContent = '';
    // The flag belongs to the sheet object, and no attribute of the element tells of it.
    source.sheet!.disabled = true;
    document.querySelector<HTMLStyleElement>('#disabled')!.sheet!.disabled = false;
  },
  'a new address': (source) => {
    source.textContent = '';
    // The link moves from an empty sheet to one that takes 300 ms, so the box has no rule in
    // between.
    document.querySelector('link')!.href = 'slow.css';
  },
  'another element': (source) => {
    const style = document.createElement('style');
    style.textContent = '.box { background: #fff }';
    // The source leaves the document together with its sheet, and an element that the theme has
    // not met takes its place.
    source.replaceWith(style);
  },
};

test.each(Object.keys(changes))('follows %s', async (change) => {
  answer('page.example/empty.css', css(''));
  // Besides the source, three styles hold the white box rule but do not apply: for print, for
  // narrow windows and disabled. The source stands last, so its green wins until a change takes it
  // away.
  answerPage(`<link rel="stylesheet" href="empty.css">
    <style id="for-print" media="print">${boxRule}</style>
    <style id="for-phones" media="(max-width: 99px)">${boxRule}</style>
    <style id="disabled">${boxRule}</style>
    <script>document.querySelector('#disabled').sheet.disabled = true</script>
    <style id="source">.box { background: #080 } @media screen {}</style>`);
  const page = await openPage('page.example');
  // Waits for the green first, so the change meets a page that is already themed.
  await expect.poll(() => boxColor(page)).toBe(themed('background', '#080'));
  // The function is sent to the page as source text. It can use nothing from this file, which is
  // why the changes spell out the box rule instead of using `boxRule`.
  await page.$eval('#source', changes[change] as (source: Element) => void);
  await expect.poll(() => boxColor(page)).toBe(darkBox);
});
