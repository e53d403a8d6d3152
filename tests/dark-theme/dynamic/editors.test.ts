import { inflateSync } from 'node:zlib';
import { expect, test } from 'vitest';
import { loadModule, styleOf } from '../../harness/index.ts';
import { setTheme, switchExtension } from '../ask-background.ts';
import { openLivePage } from './live-page.ts';
import { themed } from './themed-page.ts';

declare const module: typeof import('./real-editor.ts');

test('a text is written, coloured and saved in an editor that watches its markup', async () => {
  const page = await openLivePage('<div id="editor"></div>');
  await loadModule(page, 'tests/dark-theme/dynamic/real-editor.ts');
  await page.click('#editor p');
  await page.keyboard.type('Text');
  await page.keyboard.down('Shift');
  for (const _letter of 'Text') await page.keyboard.press('ArrowLeft');
  await page.keyboard.up('Shift');
  await page.evaluate(() => module.colorSelection('rgb(0, 0, 99)'));
  const inkColor = () => styleOf(page, '#editor span', 'color');
  await expect.poll(inkColor).toBe(themed('text', 'rgb(0, 0, 99)'));
  await page.keyboard.press('End');
  await page.keyboard.type(' and more');
  expect(await page.evaluate(() => module.getMarkup())).toBe(
    '<p><span style="color: rgb(0, 0, 99);">Text and more</span></p>',
  );
  await setTheme({ brightness: 50 });
  await expect.poll(inkColor).toBe(themed('text', 'rgb(0, 0, 99)', { brightness: 50 }));
});

test('a drawing in an editor can be read, and is saved as it was drawn', async () => {
  const page = await openLivePage('<div id="editor"></div>');
  await loadModule(page, 'tests/dark-theme/dynamic/real-editor.ts');
  const boxColor = () => styleOf(page, 'rect', 'fill');
  for (const text of ['First', 'Second']) {
    await page.evaluate((added) => module.addDrawing(added), text);
    await expect.poll(boxColor).toBe(themed('background', 'white'));
  }
  expect(await page.evaluate(() => module.getMarkup())).not.toContain('noctilumen');
});

test('grounds in what is edited are dark while the theme is on, and nobody hears of it', async () => {
  const boxes = ['fill="#fee"', 'style="fill: #fee"', 'class="box"'];
  const drawings = boxes.map(
    (box) => `<svg width="99" height="50"><rect ${box} width="99" height="50"></rect>
      <text x="9" y="20">Text</text></svg>`,
  );
  const markup = `${drawings.join('')}<svg><path d="M0 0h8v32h20v8h-28z" fill="#111"></path></svg>`;
  const page = await openLivePage(
    `<style>.box { fill: #fee }</style><main contenteditable></main>`,
  );
  await page.$eval(
    'main',
    (main, html) => {
      main.append(...new DOMParser().parseFromString(html, 'text/html').body.childNodes);
      const report = () => (document.title = 'changed');
      new MutationObserver(report).observe(main, {
        attributes: true,
        childList: true,
        subtree: true,
      });
    },
    markup,
  );
  const readColors = () =>
    page.$$eval('rect, path', (shapes) => shapes.map((shape) => getComputedStyle(shape).fill));
  const ground = themed('background', '#fee');
  const ink = themed('text', '#111');
  await expect.poll(readColors).toEqual([ground, ground, ground, ink]);
  expect(await page.$eval('main', (main) => main.innerHTML)).toBe(markup);
  await switchExtension(false);
  const own = 'rgb(255, 238, 238)';
  await expect.poll(readColors).toEqual([own, own, own, 'rgb(17, 17, 17)']);
  expect(await page.evaluate(() => document.getAnimations().length)).toBe(0);
  expect(await page.title()).toBe('');
});

test('a drawing in an editor is printed as it was drawn', async () => {
  const page = await openLivePage(`<main contenteditable><svg width="99" height="50">
    <rect fill="#fee" width="99" height="50"/><text x="9" y="20">Text</text></svg></main>`);
  const boxColor = () => styleOf(page, 'rect', 'fill');
  const ground = themed('background', '#fee');
  await expect.poll(boxColor).toBe(ground);
  expect(readPrint(await page.pdf())).toContain('1 0.933333 0.933333 rg');
  await expect.poll(boxColor).toBe(ground);
});

/** Gives the commands that draw the page of a PDF file. */
function readPrint(file: Uint8Array): string {
  const [, page = ''] =
    /stream\n(.+?)\nendstream/s.exec(Buffer.from(file).toString('latin1')) ?? [];
  return inflateSync(Buffer.from(page, 'latin1')).toString();
}

test('what is edited keeps its markup, and its own style is themed', async () => {
  const markup = '<style>i { color: red }</style><i style="background: white">Text</i>';
  const page = await openLivePage(`<body contenteditable>${markup}`);
  await expect.poll(() => styleOf(page, 'i', 'color')).toBe(themed('text', 'red'));
  const ground = themed('background', 'white');
  await expect.poll(() => styleOf(page, 'i', 'background-color')).toBe(ground);
  expect(await page.evaluate(() => document.body.innerHTML)).toBe(markup);
});

test.each([
  {
    what: 'a mark on its elements',
    markup: '<i style="color: red">Text</i>',
    options: { attributes: true, subtree: true },
  },
  {
    what: 'a style beside its own',
    markup: '<style>i { color: red }</style><i>Text</i>',
    options: { childList: true },
  },
])('a page that answers $what by drawing anew goes on', async ({ markup, options }) => {
  const page = await openLivePage('<p>Text</p><section></section>');
  const frames = await page.evaluate(
    async (html, observed) => {
      const section = document.querySelector('section')!;
      const draw = () => {
        const parsed = new DOMParser().parseFromString(html, 'text/html');
        section.replaceChildren(...parsed.head.children, ...parsed.body.children);
      };
      const observer = new MutationObserver(() => {
        draw();
        observer.takeRecords();
      });
      observer.observe(section, observed);
      draw();
      let count = 0;
      while (count < 30) {
        await new Promise(requestAnimationFrame);
        count++;
      }
      return count;
    },
    markup,
    options,
  );
  expect(frames).toBe(30);
});
