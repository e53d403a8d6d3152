// The browser itself is the judge of how a colour text reads.
import { expect, test } from 'vitest';
import type { Page } from 'puppeteer-core';
import { knownColors } from '../../extensions/dark-theme/shared/colors/color-names.ts';
import { loadModule, openPage, setSystemColorScheme } from '../harness/index.ts';

/**
 * Parsing runs in the page and not in the test process, because it is compared with the browser
 * and depends on its colour scheme.
 */
declare const module: typeof import('../../extensions/dark-theme/shared/colors/parse.ts');

/** Two spaces or more between them. */
const colors = splitTexts(`
  #f80  #F80c  #ff8800  #FF8800CC  #00000000  transparent  DarkSlateGrey
  rgb(1, 2, 3)  rgba(1,2,3,.4)  rgb(1 2 3)  rgb(1 2 3 / 40%)  rgba(1 2 3/.4)  RGB(9,8,7)
  rgb(10%, 20%, 30%)  rgb(10.4% 20.6% 30.5% / 1)  rgb(127.5 0.4 254.6)  rgb(1e2 2.5e1 0)
  rgb(300, -5, 0)  rgb(120% -10% 0%)  rgb(0 0 0 / 150%)  rgb(0 0 0 / -1)
  rgb(none 128 255)  rgb(0 0 0 / none)

  hsl(0, 100%, 50%)  hsl(30 100% 50%)  hsla(90, 40%, 30%, 0.2)  hsl(150deg 20% 80%)
  hsl(0.6turn 70% 40%)  hsl(200grad 70% 40%)  hsl(2.5rad 70% 40%)  hsl(-60 70% 40%)
  hsl(780 70% 40%)  hsl(360 70% 40%)  hsl(359.9 70% 40%)  hsl(120 70 40)  hsl(120 70% 40 / 30%)
  hsl(120 150% 40%)  hsl(120 50% 120%)  hsl(none 50% 50%)  hsl(240 0% 50%)  hsl(300 100% 97%)

  rgb(calc(200 + 55), 0, 0)  rgb(calc(10 - 2 * 3) 0 0)  rgba(0, 0, 0, calc(0.3))
  rgb(calc((1 + 2) * 3) 0 0)  rgb(calc(5 * -3 + 20) 0 0)  rgb(calc(calc(1 + 2) * 3) 0 0)
  rgb(0 0 0 / calc(1 / 3))  hsl(calc(0.5turn) 100% 50%)  hsl(calc(30 * 2) calc(50% + 10%) 50%)
  oklch(0.7 0.1 calc(0.5turn))

  hwb(194 0% 0%)  hwb(194 20% 30% / 0.5)  lab(50% 40 59.5)  lab(52.2 40.2 59.9 / 0.5)
  lch(52.2% 72.2 50)  oklab(59% 0.1 0.1)  oklab(40.1% 0.1143 0.045 / 0.5)  oklch(60% 0.15 50)
  color(srgb 1 0.5 0)  color(srgb-linear 0.5 0 1)  color(display-p3 0 1 0)
  color(xyz 0.2 0.3 0.4)  color(rec2020 0.4 0.5 0.6 / 0.5)

  color-mix(in srgb, red, blue)  color-mix(in oklab, white 30%, black)
  color-mix(in srgb, red 40%, transparent)  color-mix(in lch, plum, rgb(1 2 3 / 50%))
  color-mix(in srgb, color-mix(in srgb, red, lime), blue)
  rgb(from red r g b / 50%)  hsl(from #123456 h s calc(l + 20))  rgb(from lab(50 9 9) r g b)
  oklch(from rgb(from teal r 0 b) l c h)  contrast-color(white)

  light-dark(white, black)  light-dark(#fff , #000)  light-dark(rgb(1 2 3), hsl(9, 9%, 9%))
`);

/**
 * Besides malformed texts there are traps here: "constructor" is a property that plain objects
 * inherit, so a careless look-up by name would find it. Others, like var(--color) and
 * currentcolor, are valid in a style but depend on the element they are used on.
 */
const noColors = splitTexts(`
  #12345  #ggg  constructor  none  red blue  rgb(1 2)  rgb(#fff 0 0)  hsl()  rgb(calc(1 + ) 0 0)
  lab(1 2 3) lab(4 5 6)  oklab(red)  color(nowhere 1 2 3)  color-mix(in nowhere, red, blue)
  rgb(from nothing r g b)  light-dark(red)  var(--color)
  currentcolor  color-mix(in srgb, currentColor 10%, transparent)
`);

/**
 * A line break with its indentation separates as well as two spaces do, while a single space stays
 * inside a text: "red blue" is one entry. Trimming first prevents empty entries at both ends.
 */
function splitTexts(table: string): string[] {
  return table.trim().split(/\s{2,}/);
}

/** Percents, whole degrees of hue and premultiplied alpha cost up to this much in a channel. */
const TOLERANCE = 2;

test('colours read as the browser reads them', async () => {
  const page = await openColorPage();
  const texts = [...Object.keys(knownColors), ...colors];
  // Guards the check below, which would also pass if the names or the table came out empty.
  expect(texts.length).toBeGreaterThan(200);
  expect(await findDifferences(page, texts)).toEqual([]);
});

test('a colour for either scheme follows the system', async () => {
  const page = await openColorPage();
  const text = 'light-dark(white, black)';
  // For white and black the lightness alone tells them apart, as 1 and 0.
  const getRed = () => page.evaluate((color) => module.parseToHSLWithCache(color)?.l, text);
  await setSystemColorScheme('light');
  expect(await getRed()).toBe(1);
  // The same text is asked for again through the cache, so an answer kept from the light scheme
  // would show up here as 1.
  await setSystemColorScheme('dark');
  expect(await getRed()).toBe(0);
});

test('a text that gives no colour by itself is none', async () => {
  const page = await openColorPage();
  const parsed = await page.evaluate((list) => {
    // The surface keeps its last colour when it is given nonsense.
    module.parseColorWithCache('lab(50 20 20)');
    // Returns the texts that were wrongly accepted instead of a count, so a failure names them.
    return list.filter((text) => module.parseColorWithCache(text) !== null);
  }, noColors);
  expect(parsed).toEqual([]);
});

async function openColorPage(): Promise<Page> {
  // The extension leaves this page alone; on others it may choose the colour scheme.
  const page = await openPage('about:blank');
  // The declared colour schemes let light-dark() follow the system. The empty paragraph is the one
  // that findDifferences colours.
  await page.setContent('<!doctype html><style>:root { color-scheme: light dark }</style><p>');
  await loadModule(page, 'extensions/dark-theme/shared/colors/parse.ts');
  return page;
}

/** Has the browser bring each text to plain red, green and blue, and lists those that we read apart. */
function findDifferences(page: Page, texts: string[]): Promise<string[]> {
  return page.evaluate(
    (list, tolerance) => {
      const paragraph = document.querySelector('p')!;
      const readByBrowser = (text: string): number[] => {
        // The browser ignores a value that it can't read. Without this reset, the colour of the
        // text before would remain and be taken for this one's.
        paragraph.style.color = '';
        // Writing each colour relative to itself in srgb makes the browser answer in one form,
        // whatever notation went in: red becomes color(srgb 1 0 0).
        paragraph.style.color = `color(from ${text} srgb r g b / alpha)`;
        // Takes the numbers out of that answer, including ones like 1e-7. The browser leaves out
        // an alpha of 1, hence that default, while a missing channel becomes NaN.
        const [r = NaN, g = NaN, b = NaN, a = 1] = (
          getComputedStyle(paragraph).color.match(/-?[\d.]+(e-?\d+)?/g) ?? []
        ).map(Number);
        // Wide colours can lie outside 0 to 1, so they are cut off there before scaling: 0.5 gives
        // 127.5 and 1.2 gives 255. NaN passes through unchanged.
        return [r, g, b, a].map((value) => 255 * Math.min(1, Math.max(0, value)));
      };
      return list.flatMap((text) => {
        const expected = readByBrowser(text);
        const color = module.parseColorWithCache(text);
        // Alpha is scaled like the channels, so one tolerance serves all four. A difference of 2
        // there is about 0.008 of the alpha.
        const actual = color ? [color.r, color.g, color.b, color.a * 255] : [];
        // A text that we can't read leaves the list empty. Subtracting undefined gives NaN, which
        // is never within the tolerance, so the text is reported and not passed over.
        const isClose = expected.every((value, i) => Math.abs(value - actual[i]!) <= tolerance);
        return isClose ? [] : [`${text}: ${actual.join()} instead of ${expected.join()}`];
      });
    },
    texts,
    TOLERANCE,
  );
}
