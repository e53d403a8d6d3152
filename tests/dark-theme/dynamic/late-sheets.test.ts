import type { Page } from 'puppeteer-core';
import { expect, test } from 'vitest';
import { answer, requestsTo } from '../../harness/index.ts';
import { setTheme } from '../ask-background.ts';
import { openLivePage } from './live-page.ts';
import { themed } from './themed-page.ts';

declare global {
  /** What the text stood on in each frame, as it was painted. */
  var grounds: string[];
}

/** The browser gets a sheet at once; the theme, which asks for it afterwards, waits. */
function answerTwice(address: string, body: string): void {
  let count = 0;
  answer(address, () => ({ body, type: 'text/css', delay: count++ === 0 ? 0 : 1000 }));
}

interface LateSheet {
  host: string;
  file: string;
  /** The page has a link already, which gets a new address. */
  isChange?: boolean;
  isInShadowTree?: boolean;
}

async function openWithSheet({ host, file, ...kind }: LateSheet): Promise<Page> {
  answer('live.example/empty.css', { body: '', type: 'text/css' });
  answerTwice(`${host}/white.css`, 'body, main { background: #fff; color: #000 }');
  answerTwice(`${host}/importing.css`, '@import "white.css";');
  answerTwice(`${host}/widget.css`, 'aside { background: #fff }');
  const content = `<style>main { background: #00c; height: 50px }</style>
    <link rel="stylesheet" href="empty.css"><main>Text</main>`;
  const page = await openLivePage(
    kind.isInShadowTree
      ? `<div><template shadowrootmode="open">${content}</template></div>`
      : content,
  );
  await page.evaluate(() => {
    const root = document.querySelector('div')?.shadowRoot ?? document;
    const probe = document.body.appendChild(new Image());
    globalThis.grounds = [];
    // It hears of a new size just before the frame is painted.
    new ResizeObserver(() => {
      grounds.push(getComputedStyle(root.querySelector('main')!).backgroundColor);
    }).observe(probe);
    const resize = () => {
      probe.width = 3 - probe.width;
      requestAnimationFrame(resize);
    };
    probe.width = 1;
    resize();
  });
  await expect.poll(() => lastGround(page)).toBe(themed('background', '#00c'));
  await page.evaluate(
    (href, isChange) => {
      const root = document.querySelector('div')?.shadowRoot ?? document;
      const link = root.querySelector('link')!;
      if (isChange) link.href = href;
      else link.after(Object.assign(link.cloneNode(), { href }));
    },
    `//${host}/${file}`,
    kind.isChange,
  );
  return page;
}

const lastGround = (page: Page) => page.evaluate(() => grounds.at(-1));

test.each([
  { what: 'a link that a script adds', host: 'added.example', file: 'white.css' },
  {
    what: 'a link that a script changes',
    host: 'changed.example',
    file: 'white.css',
    isChange: true,
  },
  { what: 'an import', host: 'imported.example', file: 'importing.css' },
  {
    what: 'a link in a shadow tree',
    host: 'shadow.example',
    file: 'white.css',
    isInShadowTree: true,
  },
])('$what never makes the page white', async (sheet) => {
  const page = await openWithSheet(sheet);
  await expect.poll(() => lastGround(page)).toBe(themed('background', '#fff'));
  expect(requestsTo(`${sheet.host}/white.css`)).toHaveLength(2);
  const seen = await page.evaluate(() => [...new Set(grounds)]);
  const dark = [themed('background', '#00c'), 'rgba(0, 0, 0, 0)', themed('background', '#fff')];
  expect(dark).toEqual(expect.arrayContaining(seen));
});

test('a sheet that makes nothing light leaves the colours of the page', async () => {
  const page = await openWithSheet({ host: 'widget.example', file: 'widget.css' });
  await expect.poll(() => requestsTo('widget.example/').length).toBe(2);
  await page.evaluate(() => new Promise(requestAnimationFrame));
  expect(await lastGround(page)).toBe(themed('background', '#00c'));
});

test('a shadow tree gets its grounds back when the theme changes meanwhile', async () => {
  const page = await openWithSheet({
    host: 'waiting.example',
    file: 'white.css',
    isInShadowTree: true,
  });
  await expect.poll(() => page.evaluate(() => grounds)).toContain('rgba(0, 0, 0, 0)');
  await setTheme({ textStroke: 0.5 });
  await expect.poll(() => lastGround(page)).toBe(themed('background', '#fff'));
});
