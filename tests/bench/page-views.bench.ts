/*
 * Compares the time that `render` takes to draw lists of 1,000 to 8,000 rows with that of plain
 * DOM calls that build the same elements. One page is opened and given the module before the first
 * test, and the four sizes share it. Each test sends `drawRows` into the page, where the samples
 * are taken and reduced to medians, and prints the ratios back in Node.
 */
import type { Page } from 'puppeteer-core';
import { beforeAll, test } from 'vitest';
import { loadModule, openPage } from '../harness/index.ts';
import { printRatio } from './measure.ts';

type Library = typeof import('../../extensions/dark-theme/ui/tessaline/index.ts');
declare const module: Library;

let page: Page;

beforeAll(async () => {
  page = await openPage('https://untouched.example/');
  await loadModule(page, 'extensions/dark-theme/ui/tessaline/index.ts');
});

test.each([1000, 2000, 4000, 8000])('%i rows of three elements', async (count) => {
  const times = await page.evaluate(drawRows, count);
  printRatio(`drawing ${count} rows`, times.first, times.byHand);
  printRatio(`drawing ${count} rows again`, times.again, times.byHand);
});

/** The median milliseconds for a list's first drawing, for the next, and for making it by hand. */
function drawRows(count: number) {
  // Runs in the page in serialised form, so it reaches only its argument and the page's globals.
  const { m, render } = module;
  const rows = () =>
    Array.from({ length: count }, (_, i) =>
      m(
        'div',
        { class: 'row' },
        m('span', { class: 'name' }, `Name ${i}`),
        m('span', { class: 'value' }, `Value ${i}`),
      ),
    );

  const byHand = (container: Element) => {
    for (let i = 0; i < count; i++) {
      const row = container.appendChild(document.createElement('div'));
      row.setAttribute('class', 'row');
      for (const [name, text] of [
        ['name', `Name ${i}`],
        ['value', `Value ${i}`],
      ] as const) {
        const cell = row.appendChild(document.createElement('span'));
        cell.setAttribute('class', name);
        cell.appendChild(document.createTextNode(text));
      }
    }
  };

  const samples = { byHand: [] as number[], first: [] as number[], again: [] as number[] };
  // The browser's clock ticks in whole milliseconds.
  const time = (kind: keyof typeof samples, action: () => void, repetitions = 1) => {
    const start = performance.now();
    for (let i = 0; i < repetitions; i++) action();
    // Five repetitions that take 12 ms together give 2.4 ms, finer than the clock shows for one.
    samples[kind].push((performance.now() - start) / repetitions);
  };
  for (let round = 0; round < 25; round++) {
    const handMade = document.body.appendChild(document.createElement('div'));
    const drawn = document.body.appendChild(document.createElement('div'));
    time('byHand', () => byHand(handMade));
    time('first', () => render(drawn, rows()));
    // The container still holds the first drawing, so this times an update with equal content.
    // Building the descriptions in `rows()` counts as well.
    time('again', () => render(drawn, rows()), 5);
    document.body.replaceChildren();
  }
  // Of 25 samples, index 12 is the middle one.
  const median = (values: number[]) => values.toSorted((a, b) => a - b)[values.length >> 1]!;
  return {
    byHand: median(samples.byHand),
    first: median(samples.first),
    again: median(samples.again),
  };
}
