import type { Page } from 'puppeteer-core';
import { beforeEach, expect, test } from 'vitest';
import { DEFAULT_THEME } from '../../extensions/dark-theme/shared/settings.ts';
import { answer, openPage, styleOf } from '../harness/index.ts';
import { setTheme } from './ask-background.ts';

const DARK_GROUND = 'rgb(24, 26, 27)';

let page: Page;

function answerSheet(css: string): void {
  answer('kept.example/site.css', { body: css, delay: 200 });
}

function answerPage(content = ''): void {
  const body = `<link rel="stylesheet" href="/site.css"><h1>Title</h1>${content}`;
  answer('kept.example/', { body });
}

const getGround = () => styleOf(page, 'h1', 'background-color');

/** Gives the ground before the sheet has come. */
async function getFirstGround(): Promise<string> {
  await page.goto('https://kept.example/', { waitUntil: 'domcontentloaded' });
  await page.waitForSelector('[data-noctilumen-mode]');
  return getGround();
}

/** What is kept shows once a page has been open for a while. */
const visitUntilKept = () =>
  expect.poll(getFirstGround, { interval: 2000, timeout: 15_000 }).toBe(DARK_GROUND);

beforeEach(async () => {
  answerSheet(':root { --ground: #fff } h1 { background: var(--ground) }');
  answerPage();
  await setTheme({ ...DEFAULT_THEME, engine: 'dynamicTheme' });
  page = await openPage('kept.example');
  await visitUntilKept();
});

test('a page shows what became of its sheets on the last one, until they have changed', async () => {
  answerSheet(':root { --ground: #00f } h1 { background: var(--ground) }');
  await getFirstGround();
  await expect.poll(getGround).toBe('rgb(0, 0, 204)');
});

test('a theme with other colors begins anew', async () => {
  await setTheme({ darkSchemeBackgroundColor: '#102030' });
  await page.reload();
  expect(await getGround()).toBe('rgb(16, 32, 48)');
});

test('a variable that no earlier page used for a text gets its color for that too', async () => {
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
