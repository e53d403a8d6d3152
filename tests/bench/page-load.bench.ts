// What the extensions cost each page that is opened, next to the same page without them.
import { test } from 'vitest';
import { setTheme, switchExtension } from '../dark-theme/ask-background.ts';
import { realPages } from '../dark-theme/real-page-addresses.ts';
import { answer, withoutExtensions } from '../harness/index.ts';
import { measureCosts, printCosts } from './page-costs.ts';

/**
 * The keys name the pages in the printed results, and their order gives the addresses: the shapes
 * are at made.example/1.
 */
const madePages = {
  '30 small frames': '<iframe src="/frame" width="300" height="100"></iframe>'.repeat(30),
  '12,000 shapes with inline colors': `<svg width="900" height="9000">${createShapes(12_000)}</svg>`,
  'a background image of 360 KB': `<style>body { background: url(${createImage(360_000)}) }</style>`,
};

const pages = {
  'a long work': 'archiveofourown.org/works/1002?view_full_work=true',
  'an article': 'lighthouse.example/',
  ...Object.fromEntries(Object.keys(madePages).map((name, i) => [name, `made.example/${i}`])),
  ...Object.fromEntries(realPages.map((address) => [address, address])),
};

test.each(Object.entries(pages))('%s', async (name, address) => {
  // Uses the same order as the addresses in pages, so a name and its body stay together.
  Object.values(madePages).forEach((body, i) => answer(`made.example/${i}`, createPage(body)));
  answer('made.example/frame', createPage('<p style="color: #222">Read <a href="#">more</a>'));

  // Three states of the same page are measured: installed but switched off, themed, and without
  // extensions. The switch goes back on before the theme is set, and both results share one
  // baseline.
  await switchExtension(false);
  const off = await measureCosts(address);
  await switchExtension(true);
  await setTheme({ engine: 'dynamicTheme', mode: 1 });
  const themed = await measureCosts(address);
  const baseline = await withoutExtensions(() => measureCosts(address));
  printCosts(`${name}, themed`, themed, baseline);
  printCosts(`${name}, switched off`, off, baseline);
});

function createPage(content: string) {
  return { body: `<!doctype html><title>Page</title><h1>Page</h1>${content}` };
}

/** As in drawn syntax diagrams: most of them look the same. */
function createShapes(count: number): string {
  return Array.from({ length: count }, (_, i) => {
    // Two shapes in three are light grey. The other 4,000 share 120 hues, as i % 360 takes only
    // multiples of 3 here: shape 363 has the hue 3 again.
    const color = i % 3 ? '#f8f8f8' : `hsl(${i % 360} 50% 50%)`;
    const place = `x="${(i % 30) * 30}" y="${Math.floor(i / 30) * 22}" width="28" height="20"`;
    return `<rect ${place} style="fill: ${color}; stroke: #333; stroke-width: 1"></rect>`;
  }).join('');
}

/** A drawing with a long text in it, as a data URL of about that length. */
function createImage(length: number): string {
  const shape = '<path d="M0 0h9v9z"/>';
  // The shape has 21 characters, which base64 turns into 28 without padding, so its length in the
  // result is exact. For 360,000 that gives 12,857 shapes, as repeat drops the fraction, and
  // 359,996 characters before the svg element around them is added.
  const shapes = shape.repeat(length / btoa(shape).length);
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" width="90" height="90">${shapes}</svg>`;
  return `data:image/svg+xml;base64,${btoa(svg)}`;
}
