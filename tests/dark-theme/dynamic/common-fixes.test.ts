import type { Page } from 'puppeteer-core';
import { encode } from 'uqr';
import { describe, expect, test } from 'vitest';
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

describe('codes can be scanned', () => {
  const { data: modules, size } = encode('https://example.org/', { border: 0 });
  const moduleSize = 8;
  const side = size * moduleSize;

  const writeSquares = (isDark: boolean) =>
    modules
      .flatMap((row, y) => row.map((value, x) => (value === isDark ? `M${x} ${y}h1v1h-1z` : '')))
      .join('');
  const writeCells = (writeCell: (isDark: boolean) => string) =>
    modules.map((row) => row.map(writeCell));
  const openSVG = `<svg width="${side}" height="${side}" viewBox="0 0 ${size} ${size}"`;
  const ground = `<rect width="${size}" height="${size}" fill="#ffffff"/>`;

  test.each([
    {
      name: 'squares of both colours',
      code: `${openSVG}><path fill="#FFFFFF" d="${writeSquares(false)}"/>
        <path fill="#000000" d="${writeSquares(true)}"/></svg>`,
    },
    {
      name: 'crisp squares in a colour of their own',
      code: `${openSVG}><path shape-rendering="crispEdges" fill="transparent" d="M0 0h${size}"/>
        <path shape-rendering="crispEdges" fill="#1a365d" d="${writeSquares(true)}"/></svg>`,
    },
    {
      name: 'one path within groups',
      code: `${openSVG}>${ground}<g><g>
        <path fill-rule="evenodd" fill="#2d3748" d="${writeSquares(true)}"/></g></g></svg>`,
    },
    {
      name: 'a clear picture',
      code: `<img alt="QR code" src="data:image/svg+xml,${encodeURIComponent(
        `${openSVG} xmlns="http://www.w3.org/2000/svg"><path d="${writeSquares(true)}"/></svg>`,
      )}">`,
    },
    {
      name: 'a table',
      code: `<style>table { border-collapse: collapse } .black { background: #000 } .white { background: #fff }
        td { padding: 0; width: ${moduleSize}px; height: ${moduleSize}px }</style>
        <table>${writeCells((isDark) => `<td class="${isDark ? 'black' : 'white'}"></td>`)
          .map((row) => `<tr>${row.join('')}</tr>`)
          .join('')}</table>`,
    },
    {
      name: 'a grid',
      code: `<div style="display: grid; grid: auto-flow ${moduleSize}px / repeat(${size}, ${moduleSize}px)">
        ${writeCells((isDark) => `<i style="background: ${isDark ? '#000' : '#fff'}"></i>`)
          .flat()
          .join('')}</div>`,
    },
  ])('$name', async ({ code }) => {
    const page = await openLivePage(`<style>
      body { margin: 0 } div { width: ${side}px } svg, img { display: block }
    </style>${code}text`);
    await expect.poll(() => readModules(page)).toEqual([true, ...modules.flat()]);
    const rightOfCode = await visibleColor(page, side + 1, side / 2);
    expect(Math.max(...rightOfCode)).toBeLessThan(50);
  });

  /** Gives whether the margin is light, and then which modules are dark. */
  async function readModules(page: Page): Promise<boolean[]> {
    const clip = { x: 0, y: 0, width: side, height: side };
    const image = await page.screenshot({ clip, encoding: 'base64' });
    return page.evaluate(
      async (base64, count) => {
        const bytes = Uint8Array.from(atob(base64), (character) => character.charCodeAt(0));
        const bitmap = await createImageBitmap(new Blob([bytes], { type: 'image/png' }));
        const context = new OffscreenCanvas(bitmap.width, bitmap.height).getContext('2d')!;
        context.drawImage(bitmap, 0, 0);
        const readGreen = (x: number, y: number): number =>
          context.getImageData(x * bitmap.width, y * bitmap.height, 1, 1).data[1]!;
        // The code has made room for the margin.
        const place = (index: number): number => 0.05 + (0.9 * (index + 0.5)) / count;
        const places = Array.from({ length: count }, (_, index) => place(index));
        const isMarginLight = [0.02, 0.5, 0.98].every((x) => readGreen(x, 0.02) > 200);
        return [isMarginLight, ...places.flatMap((y) => places.map((x) => readGreen(x, y) < 100))];
      },
      image,
      size,
    );
  }
});

test('a sign for a code gets no frame', async () => {
  const icon = `data:image/svg+xml,${encodeURIComponent(
    '<svg xmlns="http://www.w3.org/2000/svg" width="40" height="40"><circle cx="20" cy="20" r="9" fill="red"/></svg>',
  )}`;
  const page = await openLivePage(`<style>body { margin: 0 } img { display: block }</style>
    <button class="qrcode-icon" style="all: unset"><img src="${icon}"></button>`);
  await expect.poll(() => visibleColor(page, 20, 20)).toEqual([255, 0, 0]);
  for (const place of [1, 8, 38]) {
    expect(Math.max(...(await visibleColor(page, place, place)))).toBeLessThan(50);
  }
});
