import type { Page } from 'puppeteer-core';
import { expect, test } from 'vitest';
import { answer, requestsTo, styleOf } from '../../harness/index.ts';
import { visibleColor } from '../visible-color.ts';
import { openLivePage } from './live-page.ts';
import { themed } from './themed-page.ts';

/** The browser gets a sheet at once; the theme, which asks for it afterwards, waits. */
function answerTwice(address: string, body: string): void {
  let count = 0;
  answer(address, () => ({ body, type: 'text/css', delay: count++ === 0 ? 0 : 1000 }));
}

async function openWithSheet(host: string, file: string, isNewLink: boolean): Promise<Page> {
  answer('live.example/empty.css', { body: '', type: 'text/css' });
  answerTwice(`${host}/white.css`, 'body, main { background: #fff; color: #000 }');
  answerTwice(`${host}/importing.css`, '@import "white.css";');
  answerTwice(`${host}/widget.css`, 'aside { background: #fff }');
  const page = await openLivePage(`<style>main { background: #00c }</style>
    <link rel="stylesheet" href="empty.css"><main>Text</main>`);
  await expect
    .poll(() => styleOf(page, 'main', 'background-color'))
    .toBe(themed('background', '#00c'));
  await page.evaluate(
    (href, isNew) => {
      const link = document.querySelector('link')!;
      if (isNew) link.after(Object.assign(link.cloneNode(), { href }));
      else link.href = href;
    },
    `//${host}/${file}`,
    isNewLink,
  );
  return page;
}

test.each([
  { what: 'a link that a script adds', host: 'added.example', file: 'white.css', isNew: true },
  {
    what: 'a link that a script changes',
    host: 'changed.example',
    file: 'white.css',
    isNew: false,
  },
  { what: 'an import', host: 'imported.example', file: 'importing.css', isNew: true },
])('$what never makes the page white', async ({ host, file, isNew }) => {
  const page = await openWithSheet(host, file, isNew);
  const lights: number[] = [];
  const look = async () => {
    lights.push(Math.max(...(await visibleColor(page, 300, 300))));
    return styleOf(page, 'main', 'background-color');
  };
  await expect.poll(look).toBe(themed('background', '#fff'));
  expect(requestsTo(`${host}/white.css`)).toHaveLength(2);
  expect(Math.max(...lights)).toBeLessThan(60);
});

test('a sheet that makes nothing light leaves the colours of the page', async () => {
  const page = await openWithSheet('widget.example', 'widget.css', true);
  await expect.poll(() => requestsTo('widget.example/').length).toBe(2);
  await visibleColor(page, 300, 300);
  expect(await styleOf(page, 'main', 'background-color')).toBe(themed('background', '#00c'));
});
