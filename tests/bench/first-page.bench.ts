// What a dark theme costs the first page of a site, of which nothing is kept yet.
import { test } from 'vitest';
import { setTheme } from '../dark-theme/ask-background.ts';
import { realPages } from '../dark-theme/real-page-addresses.ts';
import { answer, withoutExtensions } from '../harness/index.ts';
import { measureFirstPage, printCosts } from './page-costs.ts';
import { copySheets } from './real-sheets.ts';

const largePage = 'large.example/';
const pages = [...realPages, largePage];

test('the first page of a site', async () => {
  const link = '<link rel="stylesheet" href="/all.css">';
  answer(largePage, { body: `<!doctype html><title>Large</title>${link}<h1>A sheet of 300 KB` });
  answer('large.example/all.css', { body: copySheets(1).slice(0, 300_000) });

  await setTheme({ engine: 'dynamicTheme', mode: 1 });
  // What is kept of a site holds for one theme.
  const changeTheme = (round: number) => setTheme({ contrast: 100 + (round % 2) });
  const themed = await measureAll(changeTheme);
  const plain = await withoutExtensions(() => measureAll());

  const ratios = { 'load': [] as number[], 'first paint': [] as number[] };
  pages.forEach((address, i) => {
    printCosts(`the first page, ${address}`, themed[i]!, plain[i]!);
    if (address === largePage) return;
    for (const cost of ['load', 'first paint'] as const) {
      ratios[cost].push(themed[i]![cost] / plain[i]![cost]);
    }
  });
  for (const [cost, values] of Object.entries(ratios)) {
    const median = values.toSorted((a, b) => a - b)[values.length >> 1]!;
    console.log(`${median.toFixed(2)} × the ${cost} of a first page, median of the real pages`);
  }
});

async function measureAll(forget?: (round: number) => Promise<void>) {
  const costs = [];
  for (const address of pages) costs.push(await measureFirstPage(address, forget));
  return costs;
}
