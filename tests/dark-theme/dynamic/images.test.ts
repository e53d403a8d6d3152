import type { Page } from 'puppeteer-core';
import { beforeAll, beforeEach, expect, test } from 'vitest';
import {
  answer,
  openPage,
  requestsTo,
  setSystemColorScheme,
  styleOf,
  type StandInRequest,
} from '../../harness/index.ts';
import { setTheme, switchExtension } from '../ask-background.ts';
import { visibleColor } from '../visible-color.ts';

const dark = '#111';
const light = '#eee';

function createSVG(content: string, size = 'width="20" height="20"'): string {
  return `<svg xmlns="http://www.w3.org/2000/svg" ${size}>${content}</svg>`;
}

/** Shows its colour in the middle and nothing at the sides. */
function createIcon(color: string, size?: string): string {
  return createSVG(`<path d="M5 0h10v20H5z" fill="${color}"/>`, size);
}

const paper = createSVG(`<path d="M0 0h20v20H0z" fill="${light}"/><path d="M0 0h9v1H0z"/>`);

beforeAll(() => setSystemColorScheme('light'));

beforeEach(async () => {
  const images = {
    'site.example/icon.svg': createIcon(dark),
    'site.example/images/icon.svg': createIcon(dark),
    'site.example/paper.svg': paper,
    'cdn.example.com/icon.svg': createIcon(dark),
    'cdn.example.com/paper.svg': paper,
  };
  for (const [address, body] of Object.entries(images)) answer(address, { body });
  await switchExtension(true);
  await setTheme({ engine: 'dynamicTheme', mode: 1, brightness: 100 });
});

/** Opens a page with one element, which fills its upper left corner. */
async function openBox(css: string, headers: Record<string, string> = {}): Promise<Page> {
  const size = 'position: absolute; left: 0; top: 0; width: 20px; height: 20px;';
  answer('site.example/style/page.css', {
    body: `.box, .box::before { content: ""; ${size} } ${css}`,
  });
  const head = '<link rel="stylesheet" href="style/page.css">';
  const body = `<!doctype html><html><head>${head}</head><body><div class="box"></div></body></html>`;
  answer('site.example/', { body, headers });
  return openPage('site.example');
}

/** Waits until the strongest channel in the middle of the element, 0 to 255, is as expected. */
function expectLightness(page: Page) {
  const read = async (): Promise<number> => Math.max(...(await visibleColor(page, 10, 10)));
  return expect.poll(read);
}

function createDataURL(svg: string): string {
  return `data:image/svg+xml,${encodeURIComponent(svg)}`;
}

const viewBoxIcon = createIcon(dark, 'viewBox="0 0 20 20"');
const wideIcon = createSVG(`<path d="M99 0h780v960h-780z"/>`, 'viewBox="0 0 960 960"');
const quotedIcon = viewBoxIcon.replace('#', '%23').replaceAll('"', String.raw`\"`);
const white = createSVG('<path d="M0 0h20v20H0z" fill="#fff"/>');

test.each([
  ['an icon of the site', '.box { background: url(../icon.svg) }'],
  [
    'an icon of another origin',
    '.box { background: url(https://cdn.example.com/icon.svg) no-repeat }',
  ],
  ['an icon in the style itself', `.box { background: url("${createDataURL(viewBoxIcon)}") }`],
  [
    'an icon of many units on a button',
    `.box { background: #eee url("${createDataURL(wideIcon)}") center / contain }`,
  ],
  ['an icon with quotes', `.box { background: url("data:image/svg+xml;utf8,${quotedIcon}") }`],
  [
    'an icon among other rules of a group',
    `p { color: red } @media screen {
      p { color: red }
      @media (width > 0) { p { color: red } .box { background: url(../icon.svg) } }
      p { color: red }
    }`,
  ],
  ['an icon before the text', '.box::before { background: url(../icon.svg) }'],
  ['an icon in a variable', ':root { --icon: url(/icon.svg) } .box { background: var(--icon) }'],
  [
    'an icon in a variable of another name',
    ':root { --icon: url(/icon.svg); --sign: var(--icon) } .box { background: var(--sign) }',
  ],
  [
    'an icon over a gradient',
    '.box { background: url(../icon.svg), linear-gradient(white, white) }',
  ],
])('%s turns light', async (_name, css) => {
  const page = await openBox(css);
  await expectLightness(page).toBeGreaterThan(200);
});

test('a drawing that fills boxes of any shape still does', async () => {
  const wave = createSVG(
    `<path d="M0 0h9v20H0z" fill="${dark}"/>`,
    'viewBox="0 0 20 20" preserveAspectRatio="none"',
  );
  const page = await openBox(`.box { background: url("${createDataURL(wave)}") 0 0 / 100% 100%;
    width: 100px; height: 20px }`);
  await expectLightness(page).toBeGreaterThan(200);
});

test.each([
  ['paper', '.box { background: url(../paper.svg) }'],
  [
    'paper of another origin',
    '.box { background: url(https://cdn.example.com/paper.svg) no-repeat }',
  ],
  ['a texture of another origin', '.box { background: url(https://cdn.example.com/paper.svg) }'],
  [
    'paper of another origin over a ground',
    '.box { background: #eee url(https://cdn.example.com/paper.svg) no-repeat }',
  ],
  ['a white image', `.box { background: url("${createDataURL(white)}") }`],
  ['a gradient with hard stops', '.box { background: linear-gradient(#fff 0 50%, #fafafa 50%) }'],
  [
    'a gradient below an address that names one',
    '.box { background: url(gradient/none.png), conic-gradient(white, white) }',
  ],
])('%s turns dark', async (_name, css) => {
  const page = await openBox(css);
  await expectLightness(page).toBeLessThan(80);
});

test('an image that the site takes from elsewhere is themed, but not given to its scripts', async () => {
  const location = 'https://cdn.example.com/paper.svg';
  answer('site.example/moved.svg', { status: 302, headers: { location } });
  const page = await openBox('.box { background: url(../moved.svg) no-repeat }');
  await expectLightness(page).toBeLessThan(80);
  expect(await styleOf(page, '.box', 'background-image')).not.toContain('data:');
});

test("an image from the reader's own network is not looked at", async () => {
  answer('site.example/moved.svg', {
    status: 302,
    headers: { location: 'https://printer.local/white.svg' },
  });
  answer('printer.local/white.svg', { body: white });
  const page = await openBox('.box { background: url(../moved.svg) no-repeat }');
  const isOurs = ({ headers }: StandInRequest) => headers['sec-fetch-dest'] === 'empty';
  const count = () => requestsTo('printer.local').filter(isOurs).length;
  await expect.poll(count).toBe(1);
  await setTheme({ mode: 0 });
  await setTheme({ mode: 1 });
  // What is known of an image is kept, and this one had to be asked for again.
  await expect.poll(count).toBeGreaterThan(1);
  await expectLightness(page).toBeGreaterThan(200);
});

test('an icon follows the theme from dark to light to dark', async () => {
  const page = await openBox('.box { background: url(../icon.svg) }');
  await expectLightness(page).toBeGreaterThan(200);
  await setTheme({ mode: 0 });
  await expectLightness(page).toBeLessThan(80);
  await setTheme({ mode: 1 });
  await expectLightness(page).toBeGreaterThan(200);
});

test('an image loads once an element shows it', async () => {
  const page = await openBox(
    '.box { background: url(../paper.svg) } .box.late:hover { background: url(../icon.svg) }',
  );
  await expectLightness(page).toBeLessThan(80);
  expect(requestsTo('site.example/icon.svg')).toEqual([]);
  await page.$eval('.box', (box) => box.classList.add('late'));
  await expect.poll(() => requestsTo('site.example/icon.svg')).not.toEqual([]);
  await page.hover('.box');
  await expectLightness(page).toBeGreaterThan(200);
});

test.each([
  ['a class before it', '.open + body .box', 'head', { class: 'open' }],
  ['something beside it', 'html:has(.on) .box', 'head', { class: 'on' }],
  ['an attribute around it', '[data-page="1"] .box', 'body', { 'data-page': '1' }],
  ['a name around it', '#late .box', 'body', { id: 'late' }],
])('an image waits for %s', async (_name, selector, changed, attributes) => {
  const page = await openBox(
    `.box { background: url(../paper.svg) }
    ${selector} { background: url(../icon.svg) }`,
  );
  await expectLightness(page).toBeLessThan(80);
  await page.$eval(
    changed,
    (element, [entry]) => element.setAttribute(entry![0], entry![1]),
    Object.entries(attributes),
  );
  await expectLightness(page).toBeGreaterThan(200);
});

test('an image waits for a class in a shadow tree', async () => {
  const page = await openBox('');
  await page.$eval('.box', (box) => {
    const root = box.attachShadow({ mode: 'open' });
    const style = document.createElement('style');
    style.textContent = `p { height: 20px; margin: 0; background-color: white }
      .late { background-image: url(/icon.svg) }`;
    root.append(style, document.createElement('p'));
  });
  await expectLightness(page).toBeLessThan(80);
  await page.$eval('.box', ({ shadowRoot }) =>
    shadowRoot!.querySelector('p')!.classList.add('late'),
  );
  await expectLightness(page).toBeGreaterThan(200);
});

test('an image that could not be had is asked for again with a new theme', async () => {
  answer('site.example/icon.svg', { status: 503 });
  const page = await openBox('.box { background: url(../icon.svg) }');
  await expect.poll(() => styleOf(page, '.box', 'background-image')).toBe('none');
  answer('site.example/icon.svg', { body: createIcon(dark) });
  await setTheme({ mode: 0 });
  await setTheme({ mode: 1 });
  await expectLightness(page).toBeGreaterThan(200);
});

test("a site's own texture is themed under a policy for images", async () => {
  const policy = { 'content-security-policy': "img-src 'self'" };
  const page = await openBox('.box { background: url(../paper.svg) }', policy);
  await expectLightness(page).toBeLessThan(80);
});

test.each([
  ['a policy for images', "img-src 'self'"],
  ['a policy for styles too', "img-src 'self'; style-src 'self'"],
])('a page with %s loads nothing that it forbids', async (_name, policy) => {
  const css = `.box { background: url(https://cdn.example.com/paper.svg) no-repeat, url(../icon.svg) no-repeat }`;
  const page = await openBox(css, { 'content-security-policy': policy });
  await expectLightness(page).toBeGreaterThan(200);
  expect(requestsTo('cdn.example.com')).toEqual([]);
});
