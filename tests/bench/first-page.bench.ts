// What a dark theme costs the first page of a site, of which nothing is kept yet.
import { afterAll, test } from 'vitest';
import { setTheme } from '../dark-theme/ask-background.ts';
import { realPages } from '../dark-theme/real-page-addresses.ts';
import { answer, withoutExtensions } from '../harness/index.ts';
import { getMedian } from './measure.ts';
import { measureFirstPage, printCosts } from './page-costs.ts';
import { copySheets } from './real-sheets.ts';

const largePage = 'large.example/';
/** Of the real pages. */
const ratios = { 'load': [] as number[], 'first paint': [] as number[] };

test.each([...realPages, largePage])('the first page, %s', async (address) => {
  const link = '<link rel="stylesheet" href="/all.css">';
  const card =
    '<div class="v0card"><p class="v0card-body">Text<a class="v0btn" href="#">More</a></div>';
  answer(largePage, { body: `<!doctype html><title>Large</title>${link}${card.repeat(500)}` });
  answer('large.example/all.css', { body: copySheets(1).slice(0, 300_000) });

  // What is kept of a site holds for one theme.
  const themed = await measureFirstPage(address, (round) =>
    setTheme({ engine: 'dynamicTheme', mode: 1, contrast: 100 + (round % 2) }),
  );
  const plain = await withoutExtensions(() => measureFirstPage(address));
  printCosts(`the first page, ${address}`, themed, plain);
  if (address === largePage) return;
  for (const cost of ['load', 'first paint'] as const) {
    ratios[cost].push(themed[cost] / plain[cost]);
  }
});

afterAll(() => {
  for (const [cost, values] of Object.entries(ratios)) {
    console.log(
      `${getMedian(values).toFixed(2)} × the ${cost} of a first page, median of the real pages`,
    );
  }
});
