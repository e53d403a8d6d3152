import { expect, test } from 'vitest';
import { answer, openPage, styleOf } from '../../harness/index.ts';
import { setTheme } from '../ask-background.ts';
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

test('boxes of the reading site that are not ticked do not look so', async () => {
  const createBox = (type: string, isTicked: boolean) =>
    `<input type="${type}" ${isTicked ? 'checked' : ''}><b class="indicator"></b>`;
  answer('archiveofourown.org/boxes', {
    body: `<!doctype html><style>
      body { margin: 0 } input { display: none }
      .indicator::before { content: "█"; display: block; background: #eee; color: #aaa; font: 40px/1 monospace }
      [type=radio] + .indicator::before { content: ""; height: 40px; width: 40px }
      .filters :checked + .indicator::before { color: green }
    </style><form class="filters">${createBox('checkbox', false)}${createBox('checkbox', true)}
    ${createBox('radio', true)}</form>`,
  });
  await setTheme({ engine: 'dynamicTheme', mode: 1 });
  const page = await openPage('archiveofourown.org/boxes');
  const readLightness = async (y: number) => Math.max(...(await visibleColor(page, 20, y)));
  await expect.poll(() => readLightness(20)).toBeLessThan(100);
  expect(await readLightness(60)).toBeGreaterThan(150);
  expect(await readLightness(100)).toBeGreaterThan(150);
});
