import type { Page } from 'puppeteer-core';
import { expect, test } from 'vitest';
import { switchExtension } from '../ask-background.ts';
import { findMarks } from '../page-marks.ts';
import { openLivePage } from './live-page.ts';

/** A letter as tall as 40 pixels. */
const letter = 'M0 0h8v32h20v8h-28z';
const header = (ground: string, content: string): string =>
  `<header style="background: ${ground}"><svg width="300" height="60">${content}</svg></header>`;
const drawing = (content: string): string => header('white', content);

/** Says "bright" or "dark" of what is marked with `class="?"`, in the order of the page. */
function readLooks(page: Page, selector = '.\\?'): Promise<string[]> {
  return page.$$eval(selector, (shapes) =>
    shapes.map((shape) => {
      const { fill, stroke } = getComputedStyle(shape);
      const color = shape.matches('.line') ? stroke : fill;
      const [r = 0, g = 0, b = 0] = color.match(/[\d.]+/g)!.map(Number);
      return 0.2 * r + 0.7 * g + 0.1 * b > 115 ? 'bright' : 'dark';
    }),
  );
}

test.each([
  {
    what: 'names stand out from their header',
    look: 'bright',
    drawings: [
      header('white', `<path class="?" fill="#111" d="${letter}"/>`),
      header('white', `<path class="?" style="fill: #111" d="${letter}"/>`),
      header('white', `<g fill="#111"><path class="?" d="${letter}"/></g>`),
      header('#24292f', `<path class="?" fill="#fff" d="${letter}"/>`),
      header('#24292f', `<g fill="#fff"><path class="?" d="${letter}"/></g>`),
      header('#0366d6', `<path class="? white" d="${letter}"/>`),
      header('#0366d6', `<circle r="30" fill="#d00"/><path class="?" fill="#fff" d="${letter}"/>`),
    ],
  },
  {
    what: 'texts can be read in their boxes',
    look: 'dark',
    drawings: [
      '<rect class="? white" width="99" height="50"/>',
      '<g class="white"><rect class="?" width="99" height="50"/></g>',
      '<rect class="?" style="fill: #ececff" width="99" height="50"/>',
      '<rect class="?" style="fill: #3498db" width="99" height="50"/>',
      '<rect class="?" fill="#222" width="99" height="50"/>',
      '<rect class="?" fill="#3498db" width="30" height="30"/>',
      '<rect class="?" fill="var(--brand)" width="99" height="50"/>',
    ].map((box) => drawing(`${box}<text x="9" y="20" font-size="9">Ab</text>`)),
  },
  {
    what: 'faint lines stay faint, and outlines part texts from what is around them',
    look: 'dark',
    drawings: [
      drawing('<path class="? line" stroke="#ddd" d="M0 9h300"/>'),
      drawing('<path class="? line" style="stroke: #ddd" d="M0 9h300"/>'),
      drawing('<text class="? line" y="20" stroke="#fff">Text</text>'),
      drawing('<text y="20"><tspan class="? line" style="stroke: #fff">Text</tspan></text>'),
    ],
  },
  {
    what: 'lines, and bars from a style, can be seen',
    look: 'bright',
    drawings: [
      drawing('<path class="? line" stroke="var(--ink)" d="M0 9h300"/>'),
      drawing('<rect class="?" style="fill: #3498db" width="20" height="50"/>'),
      drawing('<rect class="?" style="fill: #000" width="20" height="50"/>'),
    ],
  },
  {
    what: 'what parts two sections, or stands behind a text, is a ground',
    look: 'dark',
    drawings: [
      header('#0366d6', '<path class="?" fill="#fff" d="M0 40q150 -40 300 0v20h-300z"/>'),
      header('#0366d6', '<path class="? white" d="M0 40q150 -40 300 0v20h-300z"/>'),
      `<main><div><svg height="120"><circle class="?" cx="90" cy="60" r="59" fill="#111"/></svg></div>
        <p style="margin: -70px 50px 70px; color: white">Some text</p></main>`,
    ],
  },
])('$what', async ({ drawings, look }) => {
  const page = await openLivePage(`<style>
    :root { --brand: #e879f9; --ink: #1f2240 } .white { fill: white }
  </style>${drawings.join('')}`);
  await expect.poll(() => readLooks(page)).toEqual(drawings.map(() => look));
  await switchExtension(false);
  await expect.poll(() => findMarks(page)).toEqual([]);
});

test('shapes that are alike stay so, also those that grow, and follow their sheet', async () => {
  const bar = (height: number) => `<rect class="?" fill="#3498db" width="20" height="${height}"/>`;
  const page = await openLivePage(`<style>path:hover { fill: #e00 }</style>
    ${drawing(`${bar(9)}${bar(0)}<text x="99" y="20">Text</text>`)}
    ${drawing(`<path style="--any: 0" class="white" d="M0 0h300v50h-300z"/>`)}`);
  await expect.poll(() => readLooks(page)).toEqual(['bright', 'bright']);
  await page.$$eval('rect', ([, last]) => last!.setAttribute('height', '50'));
  await page.$eval('text', (text) => text.append('s'));
  await expect.poll(() => readLooks(page)).toEqual(['dark', 'dark']);
});

test('a line with a gradient can be seen', async () => {
  const page = await openLivePage(
    drawing(`<linearGradient id="a"><stop stop-color="#222"/></linearGradient>
      <path stroke="url(#a)" d="M0 0l99 50"/>`),
  );
  const readStop = () => page.$eval('stop', (stop) => getComputedStyle(stop).stopColor);
  await expect.poll(readStop).toMatch(/rgb\(2\d\d/);
});

test('a note across a bar, and a pointer on another, change neither', async () => {
  const bar = '<rect class="? bar" width="40" height="50"/>';
  const page = await openLivePage(`<style>.bar { fill: #444 } .bar:hover { fill: #fee }</style>
    ${drawing(`${bar}<g transform="translate(90)">${bar}</g><text x="200" y="20">Text</text><g></g>`)}`);
  await page.hover('g .bar');
  await page.$eval('g:last-of-type', (note) => {
    note.innerHTML =
      '<rect x="5" y="9" width="70" height="20" fill="white"/><text x="8" y="20">Note</text>';
  });
  await expect.poll(() => readLooks(page, '[fill="white"]')).toEqual(['dark']);
  await page.mouse.move(0, 300);
  await expect.poll(() => readLooks(page)).toEqual(['bright', 'bright']);
});

test('a box that loses its fill shows what is below, also behind an icon of another file', async () => {
  const page = await openLivePage(`${drawing('<use href="/icons.svg#a"/><use href="#1a"/>')}
    ${drawing('<rect class="?" fill="#fee" width="99" height="50"/><text y="20">Text</text>')}`);
  await expect.poll(() => readLooks(page)).toEqual(['dark']);
  await page.$eval('rect', (box) => box.setAttribute('fill', 'none'));
  await expect.poll(() => page.$eval('rect', (box) => getComputedStyle(box).fill)).toBe('none');
});
