// What the dynamic theme costs a page with drawings, next to what the browser itself needs for it.
import { setTimeout as sleep } from 'node:timers/promises';
import { beforeEach, test } from 'vitest';
import { setTheme, switchExtension } from '../dark-theme/ask-background.ts';
import { answer, openPage, withoutExtensions } from '../harness/index.ts';
import { measure, printRatio } from './measure.ts';
import { timeWork } from './page-process.ts';

beforeEach(async () => {
  await switchExtension(true);
  await setTheme({ engine: 'dynamicTheme', mode: 1 });
});

const colors = ['#f4f3f0', '#dde1e7', '#c8eeff', '#0071a4', '#24292f', '#abdda4'];

/** A map has thousands of shapes. */
function drawMap(getLook: (color: string, i: number) => string): string {
  // Rows of 100 shapes, 10 apart, make 50 rows with 16 between them, which fills the drawing of
  // 1000 by 800. Shape 250 is centred on x 500, y 32.
  const shapes = Array.from({ length: 5000 }, (_, i) => {
    const [x, y] = [(i % 100) * 10, Math.floor(i / 100) * 16];
    const corners = Array.from({ length: 12 }, (_corner, j) => {
      const angle = (j / 12) * 2 * Math.PI;
      // The radius runs from 5 to 13, so that outlines are jagged and differ. For shape 1 and
      // corner 2 it is 5 + 33 % 9 = 11.
      const radius = 5 + ((i * 7 + j * 13) % 9);
      return `${(x + radius * Math.cos(angle)).toFixed(1)} ${(y + radius * Math.sin(angle)).toFixed(1)}`;
    });
    return `<path ${getLook(colors[i % colors.length]!, i)} d="M${corners.join('L')}z"/>`;
  });
  return `<svg width="1000" height="800">${shapes.join('')}</svg>`;
}

test.each([
  { what: 'attributes', getLook: (color: string) => `fill="${color}" stroke="#fff"` },
  { what: 'styles', getLook: (color: string) => `style="fill: ${color}; stroke: #fff"` },
  { what: 'a sheet', getLook: (_: string, i: number) => `class="c${i % colors.length}"` },
])('a map with colors from $what', async ({ what, getLook }) => {
  // The sheet is in the page in all three cases, but its rules match only the shapes that have a
  // class.
  const css = colors.map((color, i) => `.c${i} { fill: ${color}; stroke: #fff }`).join('');
  answer('page.example/', { body: `<!doctype html><style>${css}</style>${drawMap(getLook)}` });
  const page = await openPage('page.example');
  // The long rest counts the work that goes on after the load event too. Each round reloads, so
  // the same function serves for the baseline.
  const load = () => timeWork('page.example', () => page.reload(), 2500);
  const themed = await measure(load, 5);
  await withoutExtensions(async () => {
    const baseline = await measure(load, 5);
    printRatio(`the work for a map with colors from ${what}`, themed, baseline);
  });
});

test('a chart that changes in each frame', async () => {
  const bar = (i: number) => `<rect x="${i * 4}" width="3" height="90" fill="#0071a4"/>`;
  const labels = Array.from({ length: 20 }, (_, i) => `<text x="${i * 50}" y="200">${i}</text>`);
  const bars = Array.from({ length: 250 }, (_, i) => bar(i));
  answer('page.example/', {
    body: `<!doctype html><svg width="1000" height="300">${bars.join('')}${labels.join('')}</svg>`,
  });
  const page = await openPage('page.example');
  // Keeps the work of opening the page out of the first round.
  await sleep(2000);
  const run = () =>
    timeWork('page.example', () =>
      page.evaluate(async () => {
        const rects = Array.from(document.querySelectorAll('rect'));
        for (let frame = 0; frame < 120; frame++) {
          for (const [i, rect] of rects.entries()) {
            // Heights run from 50 to 199 and change for all 250 bars in each frame: bar 3 in frame
            // 10 gets 50 + 51 = 101.
            rect.setAttribute('height', String(50 + ((frame * 3 + i * 7) % 150)));
            // Only 25 bars change their colour. The last frame, 119, ends on the colour that frame
            // 0 does not use, so the next round starts with a change as well.
            if (i % 10 === 0) rect.setAttribute('fill', frame % 2 ? '#0071a4' : '#c8eeff');
          }
          // Without this wait all 120 steps would run in one go, and the browser would draw only
          // the last of them.
          await new Promise(requestAnimationFrame);
        }
      }),
    );
  const themed = await measure(run, 5);
  await withoutExtensions(async () => {
    // A run does not reload the page itself, so this gives the baseline a document that was loaded
    // without extensions.
    await page.reload();
    const baseline = await measure(run, 5);
    printRatio('the work for a chart that changes in each frame', themed, baseline);
  });
});
