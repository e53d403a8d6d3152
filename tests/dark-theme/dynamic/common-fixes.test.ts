/*
 * Checks corrections that apply across pages or to one known site: links, tick boxes, scannable
 * codes, stacked signs and map legends. Where the result depends on what is painted, the tests
 * read pixels of the page; elsewhere they read computed styles. The group for codes draws one
 * address in many kinds of markup and reads all modules back from a screenshot. Later tests hold
 * the opposite side, that lookalikes of codes get no white ground.
 */
import type { Page } from 'puppeteer-core';
import { encode, renderSVG } from 'uqr';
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
  // Turns a text such as "rgb(1, 2, 3)" into [1, 2, 3], the form in which visibleColor gives a
  // pixel.
  const red = themed('background', 'red').match(/\d+/g)!.map(Number);
  // A pixel is read because the computed style of the box would be right even if the page's ground
  // covered it.
  await expect.poll(() => visibleColor(page, 200, 80)).toEqual(red);
});

test('only an anchor with an address looks like a link', async () => {
  const page = await openLivePage('<a>name</a><a href="/">link</a>');
  // The first anchor in the page has no address and must look like plain text. Waiting for its
  // themed colour also lets the next line read the link without polling.
  await expect.poll(() => styleOf(page, 'a', 'color')).toBe(themed('text', 'black'));
  expect(await styleOf(page, 'a[href]', 'color')).toBe(themed('text', '#0040ff'));
});

test('boxes of the reading site that are not ticked do not look so', async () => {
  // The indicator has to follow its input directly, since the sheet below reaches it with the +
  // combinator.
  const createBox = (type: string, isTicked: boolean) =>
    `<input type="${type}" ${isTicked ? 'checked' : ''}><b class="indicator"></b>`;
  // Serves the page under the site's own host name, so that corrections bound to that host can
  // apply.
  answer('archiveofourown.org/boxes', {
    body: `<!doctype html><style>
      body { margin: 0 } input { display: none }
      .indicator::before { content: "█"; display: block; background: #eee; color: #aaa; font: 40px/1 monospace }
      [type=radio] + .indicator::before { content: ""; height: 40px; width: 40px }
      .filters :checked + .indicator::before { color: green }
    </style><form class="filters">${createBox('checkbox', false)}${createBox('checkbox', true)}
    ${createBox('radio', true)}</form>`,
  });
  // The theme is set before the page opens, so the page starts out with it.
  await setTheme({ engine: 'dynamicTheme', mode: 1 });
  const page = await openPage('archiveofourown.org/boxes');
  // The inputs are hidden and each indicator is 40 pixels high, so 20, 60 and 100 are the middles
  // of the three boxes: an unticked one, a ticked one and a ticked radio button.
  const readLightness = async (y: number) => Math.max(...(await visibleColor(page, 20, y)));
  await expect.poll(() => readLightness(20)).toBeLessThan(100);
  expect(await readLightness(60)).toBeGreaterThan(150);
  expect(await readLightness(100)).toBeGreaterThan(150);
});

describe('codes can be scanned', () => {
  const address = 'https://example.org/';
  // Without a border the data holds the bare modules, row by row, with true for a dark one. Any
  // light margin in the picture therefore comes from the theme or the page.
  const { data: modules, size } = encode(address, { border: 0 });
  const moduleSize = 8;
  const side = size * moduleSize;

  // The steps are relative, so the same text draws a unit square from whatever point the M before
  // it has set.
  const square = 'l 1 0 0 1 -1 0 Z';
  const writeSquares = (isDark: boolean) =>
    modules
      .flatMap((row, y) => row.map((value, x) => (value === isDark ? `M ${x} ${y} ${square}` : '')))
      .join(' ');
  // Keeps the starting points and swaps the drawing after them. The module at column 3 of row 2
  // becomes "M 3 2 h1v1h-1z", or "M 3 2 m0 .5h1", a line through its middle that a stroke one unit
  // wide fills.
  const writeRows = (mark: string) => writeSquares(true).replaceAll(square, mark);
  const writeCells = (writeCell: (isDark: boolean) => string) =>
    modules.map((row) => row.map(writeCell));
  // The tag stays open, so that a case can add attributes such as shape-rendering before it closes
  // it.
  const openSVG = `<svg width="${side}" height="${side}" viewBox="0 0 ${size} ${size}"`;
  const tableStyle = ' border-width: 0px; border-collapse: collapse; padding: 0px;';
  const cellSize = `width: ${moduleSize}px; height: ${moduleSize}px;`;
  const ground = `<rect width="${size}" height="${size}" fill="#ffffff"/>`;
  // Passes the position along with the colour, for markup that places each module itself;
  // writeCells serves tables, where the order of the cells is enough.
  const writeShapes = (write: (x: number, y: number, isDark: boolean) => string) =>
    modules.map((row, y) => row.map((isDark, x) => write(x, y, isDark)).join('')).join('');

  // Each case draws the same modules, so one expectation fits them all. They differ in what a
  // detector can go by: with or without a ground, by fill, stroke, clip or class, as SVG, image,
  // boxes or table cells.
  test.each([
    {
      name: 'squares of both colours',
      code: `${openSVG}><path fill="#FFFFFF" d="${writeSquares(false)}"/>
        <path fill="#1a365d" d="${writeSquares(true)}"/></svg>`,
    },
    {
      name: 'crisp squares without a ground',
      code: `${openSVG}><path fill="transparent" d="M0,0 h${size}v${size}H0z"/>
        <path fill="#1a365d" d="${writeRows('h1v1h-1z')}"/></svg>`,
    },
    {
      name: 'lines',
      code: `${openSVG} shape-rendering="crispEdges"><path fill="#ffffff" d="M0 0h${size}v${size}H0z"/>
        <path stroke="#000000" d="${writeRows('m0 .5h1')}"/></svg>`,
    },
    {
      name: 'one path on a rectangle',
      code: `${openSVG}><rect width="100%" height="100%" fill="white"/>
        <path fill="black" d="${writeRows('h1v1h-1z')}"/></svg>`,
    },
    {
      name: 'one path within groups',
      code: `${openSVG}>${ground}<g><g>
        <path fill-rule="evenodd" fill="#2d3748" d="${writeSquares(true)}"/></g></g></svg>`,
    },
    {
      name: 'a path without any style',
      code: renderSVG(address, { border: 0 }).replace('<svg', `<svg width="${side}"`),
    },
    {
      name: 'copies of a box',
      code: `${openSVG}><defs><rect id="block" width="1" height="1" fill="#000"/></defs>${ground}
        ${writeShapes((x, y, isDark) => (isDark ? `<use x="${x}" y="${y}" href="#block"/>` : ''))}</svg>`,
    },
    {
      name: 'boxes with colours from a sheet',
      code: `<style>.on { fill: #1a365d } .off { fill: #fff }</style>${openSVG}>
        ${writeShapes((x, y, isDark) => `<rect class="${isDark ? 'on' : 'off'}" x="${x}" y="${y}" width="1" height="1"/>`)}</svg>`,
    },
    {
      name: 'discs that clip a box',
      code: `${openSVG}><defs><clipPath id="discs">
        ${writeShapes((x, y, isDark) => (isDark ? `<circle cx="${x + 0.5}" cy="${y + 0.5}" r="0.5"/>` : ''))}
        </clipPath></defs>${ground}<rect width="${size}" height="${size}" clip-path="url(#discs)"/></svg>`,
    },
    {
      name: 'boxes of the page',
      code: `<div style="font-size:0;position:relative;width:${side}px;height:${side}px;">
        ${writeShapes((x, y, isDark) =>
          isDark
            ? `<div style="background-color:black;width:${moduleSize}px;height:${moduleSize}px;position:absolute;left:${x * moduleSize}px;top:${y * moduleSize}px;">&nbsp;</div>`
            : '',
        )}</div>`,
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
      name: 'a table with styles',
      code: `<table style="${tableStyle}">${writeCells(
        (isDark) =>
          `<td style="${tableStyle} ${cellSize} background-color: ${isDark ? '#000000' : '#ffffff'};"></td>`,
      )
        .map((row) => `<tr>${row.join('')}</tr>`)
        .join('')}</table>`,
    },
  ])('$name', async ({ code }) => {
    const page = await openLivePage(`<style>
      body { margin: 0 } div { width: ${side}px } svg, img { display: block }
    </style>${code}text`);
    // The first entry stands for the margin, and the rest must equal the modules in row order.
    await expect.poll(() => readModules(page)).toEqual([true, ...modules.flat()]);
    // Just outside the code the page must be dark again, so the white ground may not spill over
    // the edge.
    const rightOfCode = await visibleColor(page, side + 1, side / 2);
    expect(Math.max(...rightOfCode)).toBeLessThan(50);
  });

  test('a barcode with a group for each digit', async () => {
    const bars = [
      { x: 0, width: 10 },
      { x: 30, width: 20 },
      { x: 60, width: 10 },
      { x: 80, width: 30 },
      { x: 130, width: 10 },
      { x: 150, width: 20 },
    ].map(({ x, width }) => `<rect x="${x}" width="${width}" height="90"/>`);
    // Each digit is 180 units wide, so three fill the 540 of the drawing. The last bar of a digit
    // ends at 170, which leaves a gap before the next.
    const digits = [0, 180, 360].map(
      (x) => `<g transform="translate(${x}, 0)" fill="#000000">${bars.join('')}</g>`,
    );
    const page = await openLivePage(`<style>body { margin: 0 }</style>
      <svg width="540" height="90"><rect width="540" height="90" fill="#ffffff"/>${digits.join('')}</svg>`);
    // The code has made room for a margin of 27 pixels.
    await expect.poll(() => visibleColor(page, 20, 45)).toEqual([255, 255, 255]);
    // With 27 pixels on either side, the drawing shrinks to 0.9 of its width. Pixel 31 then shows
    // unit (31 - 27) / 0.9, about 4, inside the first bar, and pixel 45 shows unit 20, in the gap
    // between 10 and 30.
    expect(await visibleColor(page, 31, 45)).toEqual([0, 0, 0]);
    expect(await visibleColor(page, 45, 45)).toEqual([255, 255, 255]);
  });

  test('one that is drawn anew does not blink', async () => {
    const page = await openLivePage(`<main></main><template>${renderSVG(address)}</template>`);
    // Each try draws the code again and looks one frame later. A correction that came later than
    // that would fail every try, however long the polling goes on.
    const drawAnew = () =>
      page.$eval('main', async (main) => {
        const { content } = document.querySelector('template')!;
        // A clone is put in, since moving the contents themselves would leave the template empty
        // for the next try.
        main.replaceChildren(content.cloneNode(true));
        await new Promise(requestAnimationFrame);
        return Array.from(
          main.querySelectorAll('rect, path'),
          (part) => getComputedStyle(part).fill,
        );
      });
    await expect.poll(drawAnew).toEqual(['rgb(255, 255, 255)', 'rgb(0, 0, 0)']);
  });

  /** Gives whether the margin is light, and then which modules are dark. */
  async function readModules(page: Page): Promise<boolean[]> {
    // The clip is the size that the code had in its markup, so the margin must have been made
    // within it and not around it.
    const clip = { x: 0, y: 0, width: side, height: side };
    // Text in base64 can be handed to the page, which then decodes the picture with its own
    // canvas.
    const image = await page.screenshot({ clip, encoding: 'base64' });
    return page.evaluate(
      async (base64, count) => {
        const bytes = Uint8Array.from(atob(base64), (character) => character.charCodeAt(0));
        const bitmap = await createImageBitmap(new Blob([bytes], { type: 'image/png' }));
        const context = new OffscreenCanvas(bitmap.width, bitmap.height).getContext('2d')!;
        context.drawImage(bitmap, 0, 0);
        // Takes places as fractions of the picture, so the result does not depend on how many
        // device pixels the screenshot has for each CSS pixel.
        const readGreen = (x: number, y: number): number =>
          context.getImageData(x * bitmap.width, y * bitmap.height, 1, 1).data[1]!;
        // The code has made room for the margin.
        const place = (index: number): number => 0.05 + (0.9 * (index + 0.5)) / count;
        // These are the middles of the modules. With 21 of them, the first lies at 0.05 + 0.9 *
        // 0.5 / 21, about 0.071, and the last at about 0.929.
        const places = Array.from({ length: count }, (_, index) => place(index));
        // Three points along the top edge, at 2% of the height, lie within the margin of 5%.
        const isMarginLight = [0.02, 0.5, 0.98].every((x) => readGreen(x, 0.02) > 200);
        // The outer loop runs over y, which gives the row order of modules.flat(). The limit of
        // 100 leaves room for inks that are not black: #2d3748 has a green of 55.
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
  // The disc has a radius of 9 around (20, 20). Even (8, 8) is about 17 away from the middle, so
  // all three places show what lies behind the sign.
  for (const place of [1, 8, 38]) {
    expect(Math.max(...(await visibleColor(page, place, place)))).toBeLessThan(50);
  }
});

// Each case shares some trait with a code, such as black cells, crisp edges, a canvas or a telling
// id, yet must stay as dark as the page around it.
describe('what is no code gets no white ground', () => {
  const canvasStyle = 'width: 99px; height: 99px; display: block';
  test.each([
    {
      name: 'a timetable',
      body: `<table style="height: 99px"><tr><td style="border: 1px solid #000"></td>
        <td style="border: 1px solid #000">Monday</td></tr></table>`,
    },
    {
      name: 'words in black',
      body: `<p style="margin: 0; padding: 9px"><b style="color: #000"></b><b style="color: #000">a</b>
        <b style="color: #000">b</b><b style="color: #000">c</b></p>`,
    },
    {
      name: 'a sign on a disc',
      body: `<svg width="99" viewBox="0 0 9 9"><circle cx="5" cy="5" r="4" fill="#fff"/>
        <path fill="#000" d="M4 4h2v2z"/></svg>`,
    },
    {
      name: 'a crisp icon',
      body: `<svg width="99" viewBox="0 0 9 9" shape-rendering="crispEdges"><path d="M2 2h5v1H2z"/></svg>`,
    },
    {
      name: 'a light code in a dark box',
      body: renderSVG('text', { border: 3, whiteColor: 'none', blackColor: '#fff' }).replace(
        '<svg',
        '<svg width="99" style="background: #111"',
      ),
    },
    { name: 'a chart', body: `<canvas role="img" style="${canvasStyle}"></canvas>` },
    {
      name: 'the picture of a camera that reads codes',
      body: `<video hidden></video><canvas id="qrcode-layer" style="${canvasStyle}"></canvas>`,
    },
  ])('$name', async ({ body }) => {
    const page = await openLivePage(`<style>body { margin: 0 }</style>${body}`);
    // The place is close to the corner, where a white ground or margin would show.
    await expect.poll(async () => Math.max(...(await visibleColor(page, 4, 4)))).toBeLessThan(50);
  });
});

// White on a filled shape has to swap with the shape, so it is themed as a background. Over a mere
// outline the same sign stands on the page and is themed as text.
test('a white sign turns dark on a solid shape only', async () => {
  const stack = (shape: string) =>
    `<p class="fa-stack"><i class="${shape}"></i><i class="fas fa-user fa-inverse"></i></p>`;
  const page = await openLivePage(`<style>.fa-inverse { color: #fff }</style>
    ${stack('fas fa-circle')}${stack('far fa-circle')}`);
  await expect
    .poll(() => styleOf(page, '.fas + .fa-inverse', 'color'))
    .toBe(themed('background', 'white'));
  expect(await styleOf(page, '.far + .fa-inverse', 'color')).toBe(themed('text', 'white'));
});

test('the legend of a map keeps its colours, and its signs can be seen', async () => {
  const page = await openLivePage(`<div class="leaflet-control">
    <i style="background: #800026"></i><i class="sign" style="color: #000"></i></div>`);
  // Waiting for the sign shows that the theme is at work before the next line checks that the
  // patch is unchanged: #800026 is rgb(128, 0, 38).
  await expect.poll(() => styleOf(page, '.sign', 'color')).toBe(themed('text', 'black'));
  expect(await styleOf(page, 'i', 'background-color')).toBe('rgb(128, 0, 38)');
});
