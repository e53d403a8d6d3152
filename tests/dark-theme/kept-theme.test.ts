import type { Page } from 'puppeteer-core';
import { beforeEach, expect, test } from 'vitest';
import { DEFAULT_THEME } from '../../extensions/dark-theme/shared/settings.ts';
import { answer, openPage, requestsTo, styleOf } from '../harness/index.ts';
import { setTheme, switchExtension } from './ask-background.ts';
import { visibleColor } from './visible-color.ts';

const DARK_GROUND = 'rgb(24, 26, 27)';
const siteSheet = `:root { --ground: #fff; --line: 1px }
  h1 { border: var(--line) solid #000; border-left-color: #f00 }
  h2 { background-color: var(--mark) }
  h1 { background: var(--ground) }
  .marked { --mark: #ff0 }`;
/** No sheet is read before the page shows something. */
const hiddenBody = '<style>body { visibility: hidden }</style>';
/** Leaves the browser no rest in which to read sheets. */
const work = `<script>
  requestAnimationFrame(function work() {
    const end = performance.now() + 25;
    while (performance.now() < end);
    if (end < 5000) requestAnimationFrame(work);
  });
</script>`;
const slowImage = '<img src="/slow.png">';
const pictureSheet = '.picture { height: 600px; background: url(/light.svg) }';

let page: Page;

const answerSheet = (css: string) => answer('kept.example/site.css', { body: css });

function answerPage(content = ''): void {
  const body = `<link rel="stylesheet" href="/site.css"><h1>Title</h1>${content}`;
  answer('kept.example/', { body });
}

/** Says whether the page shows what earlier ones have left. */
async function visitPage(): Promise<boolean> {
  await page.goto('https://kept.example/', { waitUntil: 'domcontentloaded' });
  await page.waitForSelector('[data-noctilumen-mode]');
  return (await page.$('.noctilumen--kept')) !== null;
}

const getGround = () => styleOf(page, 'h1', 'background-color');

beforeEach(async () => {
  answerSheet(siteSheet + pictureSheet);
  answer('kept.example/light.svg', {
    body: '<svg xmlns="http://www.w3.org/2000/svg" width="900" height="900"><path fill="white" d="M0 0h900v900H0z"/></svg>',
  });
  answer('kept.example/slow.png', { delay: 5000 });
  answerPage();
  await setTheme({ ...DEFAULT_THEME, engine: 'dynamicTheme' });
  page = await openPage('kept.example');
  // A page has to be open for a while.
  await expect.poll(visitPage, { interval: 2000, timeout: 15_000 }).toBe(true);
});

test('a picture that no earlier page had is themed before the page has loaded', async () => {
  answerPage(`<p class="picture">Text${slowImage}`);
  await visitPage();
  const getPicture = () => styleOf(page, '.picture', 'background-image');
  await expect.poll(getPicture, { timeout: 2000 }).toBe('none');
});

test('a page keeps its colours although its sheet imports what is gone', async () => {
  // Themed, the note is light still.
  answerSheet(`@import "https://gone.example/fonts.css"; ${siteSheet}
    p { height: 100px; animation: glow 9s infinite }
    @keyframes glow { from, to { background: #ffc } }`);
  answerPage('<p>Note');
  for (const _visit of ['that keeps the theme', 'that shows it']) {
    await visitPage();
    await page.waitForFunction(() => performance.now() > 3000);
  }
  expect(await page.$('.noctilumen--fallback:not(:empty)')).toBeNull();
});

test('a rule that a page inserts before the sheet has been read is themed at once', async () => {
  answerPage(hiddenBody + slowImage);
  await visitPage();
  await page.$eval('link', ({ sheet }) => sheet!.insertRule('h1 { --ground: #0f0 }', 1));
  await expect.poll(getGround, { timeout: 2000 }).toBe('rgb(51, 204, 0)');
});

test('a sheet that gets a new neighbour before it has been read stays themed', async () => {
  await visitPage();
  await page.$eval('link', (link) => link.after(document.createElement('meta')));
  // By then its own rules have taken over.
  await page.waitForFunction(() => performance.now() > 3000);
  expect(await getGround()).toBe(DARK_GROUND);
});

test('a rule becomes what it is by the text of its sheet and by the rules behind it', async () => {
  answerPage('<h2>Title</h2>');
  await visitPage();
  await page.waitForFunction(() => performance.now() > 3000);
  expect(await styleOf(page, 'h1', 'border-top-color')).not.toBe('rgb(0, 0, 0)');
  expect(await styleOf(page, 'h2', 'background-color')).toBe('rgba(0, 0, 0, 0)');
});

test('a sheet can change, and the theme go and come back, on a page that never rests', async () => {
  answerPage(work);
  await visitPage();
  await page.waitForFunction(() => performance.now() > 1000);
  await page.$eval('link', ({ sheet }) => {
    const [root] = sheet!.cssRules;
    (root as CSSStyleRule).style.setProperty('--ground', '#0f0');
  });
  await expect.poll(getGround, { timeout: 2000 }).toBe('rgb(51, 204, 0)');

  await visitPage();
  await page.waitForFunction(() => performance.now() > 1000);
  await switchExtension(false);
  await expect.poll(getGround).toBe('rgb(255, 255, 255)');
  await switchExtension(true);
  await page.waitForSelector('[data-noctilumen-mode]');
  expect(await getGround()).toBe(DARK_GROUND);
});

test('a page that has turned dark is left alone once it comes back by Back', async () => {
  answer('kept.example/next', { body: 'Next' });
  await page.evaluate(() => document.documentElement.classList.add('dark'));
  await page.goto('https://kept.example/next');
  await page.evaluate(() => history.back());
  await expect.poll(getGround).toBe('rgb(255, 255, 255)');
});

test('a page shows what became of its sheets on the last one, until they have changed', async () => {
  answerPage(hiddenBody);
  answerSheet(siteSheet.replace('#fff', '#00f') + pictureSheet);
  await visitPage();
  expect(await getGround()).toBe(DARK_GROUND);
  await page.evaluate(() => (document.body.style.visibility = 'visible'));
  await expect.poll(getGround).toBe('rgb(0, 0, 204)');
});

test('a painted icon is light before anybody has looked at it, and its page loads no sooner', async () => {
  const body = `<svg xmlns="http://www.w3.org/2000/svg" width="20" height="20">
    <path d="M0 0h20v15H0z"/></svg>`;
  answer('kept.example/a%20b.svg', { body });
  answer('kept.example/slow.png', {});
  answerSheet(`${siteSheet} i { position: absolute; inset: 0; background: url(/a%20b.svg) }`);
  answer('kept.example/', {
    body: `<link rel="stylesheet" href="/site.css"><i></i>${slowImage}`,
    headers: { 'content-security-policy': "img-src 'self'" },
  });
  const readIcon = async () => Math.min(...(await visibleColor(page, 5, 5)));
  await visitPage();
  await expect.poll(readIcon).toBeGreaterThan(180);
  // Until the theme is kept.
  await page.waitForFunction(() => performance.now() > 6000);
  await page.evaluate(() => sessionStorage.clear());
  const answerIcon = (delay: number) =>
    answer('kept.example/a%20b.svg', ({ headers }) => {
      const isOurs = headers['sec-fetch-dest'] === 'empty';
      return { body, delay: isOurs ? 60_000 : delay };
    });
  answerIcon(0);
  await visitPage();
  await expect.poll(readIcon).toBeGreaterThan(180);

  // Asked for later, it would come later than its rule.
  answerIcon(4000);
  answer('kept.example/slow.png', { delay: 2000 });
  await page.reload();
  expect(await page.evaluate(() => performance.now())).toBeGreaterThan(4000);
});

test.each(['img-src *', "style-src 'self'"])(
  'under "%s", a page asks for no icon that only the last one showed, and waits for none that it hides',
  async (policy) => {
    const body = `<svg xmlns="http://www.w3.org/2000/svg" width="20" height="20">
      <path d="M0 0h20v15H0z"/></svg>`;
    const answerIcons = (delay: number) => answer('cdn.example/', { body, delay });
    const answerPageWith = (content: string) =>
      answer('kept.example/', {
        body: `<link rel="stylesheet" href="/site.css">${content}`,
        headers: { 'content-security-policy': policy },
      });
    const getAsked = () => requestsTo('cdn.example/').map(({ url }) => url.search);
    answerIcons(0);
    answerSheet(`${siteSheet} .old { background: url(https://cdn.example/?old) }
      .closed { background: url(https://cdn.example/?closed) }
      .open:hover { background: url(https://cdn.example/?hover) }`);
    const hidden = '<p class="closed" hidden>Text<p class="open">Text';
    answerPageWith(`<p class="old">Text${hidden}`);
    await visitPage();
    // Until the theme is kept.
    await page.waitForFunction(() => performance.now() > 6000);
    expect(getAsked()).toContain('?old');
    const { length } = getAsked();

    answerIcons(60_000);
    answerPageWith(hidden + slowImage);
    await visitPage();
    await page.waitForFunction(() => document.readyState === 'complete', { timeout: 10_000 });
    expect(getAsked().slice(length)).toContain('?hover');
    expect(getAsked().slice(length)).not.toContain('?old');
  },
);

test('a theme with other colours begins anew', async () => {
  await setTheme({ darkSchemeBackgroundColor: '#102030' });
  await page.reload();
  expect(await getGround()).toBe('rgb(16, 32, 48)');
});

test('a variable that no earlier page used for a text gets its colour for that too', async () => {
  answerPage('<style>p { color: var(--ink) }</style><p>Text');
  answerSheet(':root { --ground: #fff; --ink: #000 } h1 { background: var(--ground) }');
  await page.reload();
  await expect.poll(() => styleOf(page, 'p', 'color')).toBe('rgb(232, 230, 227)');
});

test('a site that has turned dark by itself is left alone from then on', async () => {
  const sheet = ':root { --ground: #111 } html, h1 { background: var(--ground); color: #eee }';
  answerSheet(sheet);
  await page.reload();
  await expect.poll(getGround).toBe('rgb(17, 17, 17)');
  await page.reload();
  expect(await getGround()).toBe('rgb(17, 17, 17)');
});

test('a variable that held a colour on earlier pages can hold a picture', async () => {
  answerSheet(
    `:root { --ground: url(/light.svg) } h1 { background: var(--ground); height: 600px }`,
  );
  await page.reload();
  await expect.poll(() => styleOf(page, 'h1', 'background-image')).toBe('none');
});

test('what is kept of a sheet for wider screens changes nothing here, whatever the policy', async () => {
  answer('kept.example/wide.css', { body: 'h1 { background: #00f }' });
  answer('kept.example/late.css', { body: '' });
  answer('kept.example/', {
    body: `<link rel="stylesheet" href="/site.css">
      <link rel="stylesheet" href="/wide.css" media="(width > 9999px)">
      <link rel="stylesheet" href="/late.css"><h1>Title</h1>`,
    headers: { 'content-security-policy': "style-src 'self'" },
  });
  await visitPage();
  await page.waitForFunction(() => performance.now() > 3000);
  // No sheet is read before the page shows something.
  answer('kept.example/late.css', { body: 'body { visibility: hidden }' });
  await visitPage();
  expect(await getGround()).toBe(DARK_GROUND);
});
