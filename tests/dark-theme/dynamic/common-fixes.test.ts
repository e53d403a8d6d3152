import { expect, test } from 'vitest';
import { styleOf } from '../../harness/index.ts';
import { visibleColor } from '../visible-color.ts';
import { openLivePage } from './live-page.ts';
import { themed } from './themed-page.ts';

test('what a page puts behind its contents can be seen', async () => {
  const page = await openLivePage(
    `<style>div { position: absolute; inset: 0; z-index: -1; background: red }</style><div></div>`,
  );
  const red = themed('background', 'red').match(/\d+/g)!.map(Number);
  await expect.poll(() => visibleColor(page, 200, 80)).toEqual(red);
});

test('only an anchor with an address looks like a link', async () => {
  const page = await openLivePage('<a>name</a><a href="/">link</a>');
  await expect.poll(() => styleOf(page, 'a', 'color')).toBe(themed('text', 'black'));
  expect(await styleOf(page, 'a[href]', 'color')).toBe(themed('text', '#0040ff'));
});
