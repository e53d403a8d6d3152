/*
 * Follows the looks of shapes in inline SVG while the page changes: by classes, the pointer,
 * animations, loading pictures or scrolling. Most tests open a live page, wait until the shapes
 * with the class "?" have the expected looks, cause one change and wait for the new looks.
 * "bright" and "dark" tell how a shape appears with the theme, so a #222 sign on a plain page is
 * expected to be bright. Two tests load the module into a bare page instead and call it directly,
 * to control which drawings it is given and in which order.
 */
import type { Page } from 'puppeteer-core';
import { expect, test } from 'vitest';
import { answer, loadModule, openPage } from '../../harness/index.ts';
import { openLivePage } from './live-page.ts';
import { readLooks } from './shape-looks.ts';

/**
 * Exists only in a page where loadModule has put it, so it can be used within evaluate callbacks
 * but not in the test itself.
 */
declare const module: typeof import('../../../extensions/dark-theme/inject/dynamic-theme/drawings/drawing-looks.ts');

/**
 * An L, 40 high, with a stem 8 wide and a foot that reaches to 28.
 */
const letter = 'M0 0h8v32h20v8h-28z';
const sign = '<svg width="40" height="40"><path class="?" d="M16 0h8v40h-8z"/></svg>';
/**
 * Has no stroke colour of its own: a test that uses it must set one by CSS, or the tick is not
 * drawn.
 */
const tick = '<path class="? line" fill="none" stroke-width="2" d="M6 12l4 4 8-8"/>';

/**
 * Looks come some time after a change, hence the polling. The whole list is compared, in the order
 * of the shapes.
 */
const expectLooks = (page: Page, ...looks: string[]) =>
  expect.poll(() => readLooks(page)).toEqual(looks);

// A class on the path itself is met by "path.on", one on the svg or button by ".on path". In the
// latter cases nothing about the shape changes but its computed fill.
test.each(['path', 'svg', 'button'])(
  'a sign can be seen that a class of its %s darkens a while after a click',
  async (selector) => {
    const page = await openLivePage(`<button>${sign}</button>
      <style>path { fill: #ddd } .on path, path.on { fill: #222 }</style>`);
    await expectLooks(page, 'dark');
    await page.click('button');
    await page.$eval(selector, async (element) => {
      // Half a second later, a look caused by the click itself can no longer account for the
      // result.
      await new Promise((resolve) => setTimeout(resolve, 500));
      element.classList.add('on');
    });
    await expectLooks(page, 'bright');
  },
);

test('a sign that is pale below the pointer can be seen after a click, once it has left', async () => {
  const page = await openLivePage(`<button style="padding: 20px">${sign}</button>
    <style>path { fill: #222 } button:hover path { fill: #ddd }</style>`);
  // The click leaves the pointer on the button, so :hover keeps the sign pale until the mouse
  // moves away.
  await page.click('button');
  await expectLooks(page, 'dark');
  await page.mouse.move(300, 300);
  await expectLooks(page, 'bright');
});

test('a chart keeps its marks while the pointer is on it', async () => {
  const page = await openLivePage(`<style>.dim { fill: #222 } .pale { fill: #ddd }</style>
    <svg id="chart" width="300" height="60"><rect fill="#3498db" width="99" height="60"/>
      <rect fill="#3498db" x="100" width="99" height="60"/><text x="9" y="20">Text</text></svg>
    <svg width="300" height="60"><path class="? pale" d="${letter}"/></svg>`);
  await expectLooks(page, 'dark');
  await page.hover('rect');
  // Gathers every state of the marks that a finished task leaves behind, so a mark that is taken
  // away for a while and put back later still shows up as a second entry.
  const marksOfChart = await page.evaluateHandle(() => {
    const chart = document.querySelector('#chart')!;
    const marks = new Set<string>();
    const note = () =>
      marks.add(
        [...chart.children].map((shape) => shape.matches('[data-noctilumen-ground]')).join(),
      );
    note();
    new MutationObserver(note).observe(chart, { attributes: true, subtree: true });
    chart.querySelector('rect + rect')!.classList.add('dim');
    return marks;
  });
  // By the time that another drawing has been looked at, the chart would have been, too.
  await page.$eval('.pale', (shape) => shape.classList.add('dim'));
  // While the letter has both classes, .pale wins as the later rule. Only its removal turns the
  // fill from #ddd to #222 and so causes a new look.
  await page.$eval('.pale', (shape) => shape.classList.remove('pale'));
  await expectLooks(page, 'bright');
  // The single entry means that both bars were marked as ground all the time and the text never
  // was.
  expect(await marksOfChart.evaluate((marks) => [...marks])).toEqual(['true,true,false']);
});

const hiddenPhoto = 'width: 300px; height: 60px; opacity: 0';

// What counts is that the picture covers the name, not its pixels: in the first two cases the img
// has no source at all, and the file of the third paints nothing.
test.each([
  {
    what: 'fades in',
    css: `${hiddenPhoto}; transition: opacity 0.3s`,
    show: (photo: HTMLImageElement) => photo.parentElement!.classList.add('shown'),
  },
  {
    what: 'shows at once',
    css: hiddenPhoto,
    show: (photo: HTMLImageElement) => (photo.parentElement!.style.opacity = '1'),
  },
  {
    what: 'loads slowly',
    css: '',
    show: (photo: HTMLImageElement) => (photo.src = '/photo.svg'),
  },
])('a white name stands out from a photo that $what', async ({ css, show }) => {
  const photo = '<svg xmlns="http://www.w3.org/2000/svg" width="300" height="60"/>';
  // With the delay, setting the source changes nothing at first. The look has to follow the
  // loading, not the attribute.
  answer('live.example/photo.svg', { body: photo, delay: 500 });
  const page = await openLivePage(`<style>
      i { position: absolute; ${css} } .shown { opacity: 1 } svg { position: relative }
      img { width: 100%; height: 100% }
    </style>
    <i><img></i><svg width="300" height="60"><path class="?" fill="#fff" d="${letter}"/>
    <path fill="#f60" d="M60 0h40v40h-40z"/></svg>`);
  await expectLooks(page, 'dark');
  await page.$eval('img', show);
  await expectLooks(page, 'bright');
});

test.each([
  {
    what: 'a menu below the pointer',
    css: 'div { display: none } main:hover div { display: block }',
  },
  {
    what: 'a dialog that grows',
    css: 'div { transform: scale(0); transition: 0.3s } main:hover div { transform: none }',
  },
])('an icon is looked at once $what shows it', async ({ css }) => {
  const page = await openLivePage(`<style>${css} .line { stroke: white }</style><main>Menu
    <div><svg width="24" height="24"><circle class="?" r="12" cx="12" cy="12"/>${tick}</svg></div>`);
  // While hidden, or scaled to nothing, the white tick is as bright as its circle. Once shown, it
  // has to turn dark to stand out from it.
  await expectLooks(page, 'bright', 'bright');
  await page.hover('main');
  await expectLooks(page, 'bright', 'dark');
});

// steps(1) holds the first frame for the full two seconds and then jumps to the end. Until then
// the 24px icon is only 2.4px wide, and no frame in between hints at its growth.
test('an icon can be seen once the dialog around it has grown, however late', async () => {
  const page = await openLivePage(`<style>
      @keyframes grow { from { transform: scale(0.1) } } div { animation: grow 2s steps(1) }
    </style><div><svg width="24" height="24"><rect class="?" fill="#111" width="24" height="24" rx="6"/>
      <path class="? line" stroke="#fff" stroke-width="2" fill="none" d="M6 12l4 4 8-8"/></svg></div>`);
  await page.$eval('div', (dialog) => Promise.all(dialog.getAnimations().map((a) => a.finished)));
  await expectLooks(page, 'bright', 'dark');
});

test('values can be seen on bars that a script lets grow', async () => {
  const page = await openLivePage(`<style>rect { fill: #222 } text { fill: #fff }</style>
    <template><svg width="300" height="100">
      <rect class="?" width="60" height="100"/><text class="?" y="90">9</text>
    </svg></template>`);
  // The shapes arrive and start to grow in one task, with the bar at height 0. An animation
  // started by a script sends no animationstart event, so the theme cannot wait for one.
  await page.$eval('template', ({ content }) => {
    document.body.append(content);
    document.querySelector('rect')!.animate({ transform: ['scaleY(0)', 'none'] }, 500);
  });
  await expectLooks(page, 'dark', 'bright');
});

// Of the two labels only the first gets a paragraph of 3000px behind it, as replace() with a
// string changes one match. The second box thus starts far below the window.
test('boxes show that they are checked, also far below', async () => {
  const page = await openLivePage(`<style>
      rect { fill: #fff } :checked + svg rect { fill: #111 } :checked + svg path { stroke: #fff }
      p { height: 3000px }
    </style>
    <button onclick="document.querySelectorAll('input').forEach((box) => (box.checked = true))">All</button>
    ${`<label><input type="checkbox"><svg width="24" height="24"><rect class="?" width="24" height="24"/>
      ${tick}</svg></label>`
      .repeat(2)
      .replace('</label>', '</label><p></p>')}`);
  // Ticks have no stroke before their box is checked, so only the boxes are read here.
  await expect.poll(() => readLooks(page, 'rect')).toEqual(['dark', 'dark']);
  // Setting "checked" by script sends no change event and alters no attribute. The click on
  // another element is all there is to notice.
  await page.click('button');
  // Only the first box and its tick are compared; the second may wait until it is scrolled into
  // view.
  await expect.poll(async () => (await readLooks(page)).slice(0, 2)).toEqual(['bright', 'dark']);
  await page.evaluate(() => scrollTo(0, 3000));
  await expectLooks(page, 'bright', 'dark', 'bright', 'dark');
});

// Nothing scrolls here: the looks must be right while the table is still 3000px down. On plain
// rows, circle and tick swap their brightness; on chosen rows, whose ground is #222, the dark
// circle and white tick stay as they are.
test('signs far below stand out from their rows before one comes there', async () => {
  const row = (isChosen: boolean) => `<tr aria-selected="${isChosen}"><td>
    <svg width="24" height="24"><circle class="?" r="12" cx="12" cy="12" fill="#111"/>${tick}</svg></td></tr>`;
  const page = await openLivePage(`<style>
      table { margin-top: 3000px } path { stroke: #fff } [aria-selected='true'] { background: #222 }
    </style><table>${[false, false, true, false, true].map(row).join('')}</table>`);
  const plain = ['bright', 'dark'];
  const chosen = ['dark', 'bright'];
  await expectLooks(page, ...plain, ...plain, ...chosen, ...plain, ...chosen);
});

test('a drawing that cannot be looked at keeps nobody from the others', async () => {
  const page = await openPage('untouched.example');
  await loadModule(page, 'extensions/dark-theme/inject/dynamic-theme/drawings/drawing-looks.ts');
  await page.evaluate(() => {
    // The module runs on its own here, so the markup itself brings --noctilumen-own-fill beside
    // the fill.
    document.body.innerHTML = `<svg><text y="20">Text</text>
      <rect fill="#fee" style="--noctilumen-own-fill: #fee" width="99" height="50"/></svg>`;
    const broken = document.querySelector('svg')!;
    const other = broken.cloneNode(true) as SVGElement;
    broken.after(other);
    const keepsColors = (element: Element) => {
      if (broken.contains(element)) throw new Error('Broken');
      return false;
    };
    // The drawing that throws is handed over first, so its error comes before the turn of the
    // other one.
    for (const drawing of [broken, other]) module.lookAtDrawing(drawing, false, keepsColors);
  });
  await page.waitForSelector('svg + svg [data-noctilumen-ground]');
});

test('shapes that have left the page are not looked at', async () => {
  const page = await openPage('untouched.example');
  await loadModule(page, 'extensions/dark-theme/inject/dynamic-theme/drawings/drawing-looks.ts');
  const addChart = () =>
    page.evaluate(() => {
      // Replaces the chart of the round before, so a mark found afterwards can only belong to the
      // new one.
      document.body.innerHTML = `<svg><rect fill="#fee" style="--noctilumen-own-fill: #fee"
        width="99" height="50"/><text y="20">Text</text></svg>`;
      module.lookAtDrawing(document.querySelector('svg')!, true, () => false);
      module.lookForChanges();
    });
  const questions = await page.evaluateHandle(() => {
    const shape = document.createElementNS('http://www.w3.org/2000/svg', 'rect');
    const calls: string[] = [];
    // The shape is never put into the page. Any question about its size is recorded, and the list
    // must stay empty.
    shape.getBoundingClientRect = () => {
      calls.push('size');
      return new DOMRect();
    };
    module.lookAtDrawing(shape, true, () => false);
    return calls;
  });
  // Marks on the charts prove that looks have taken place since the loose shape was handed over,
  // so the empty list below is not just a matter of having checked too early. The second round
  // does so after a chart has left the page, too.
  for (let look = 0; look < 2; look++) {
    await addChart();
    await page.waitForSelector('[data-noctilumen-ground]');
  }
  expect(await questions.jsonValue()).toEqual([]);
});

test('a switch shows that it is on while the pointer is still there', async () => {
  const page = await openLivePage(`<style>
      rect { fill: #ddd } :checked + svg rect { fill: #111 }
    </style>
    <label><input type="checkbox" hidden><svg width="40" height="24">
      <rect class="?" width="40" height="24"/></svg></label>`);
  await expectLooks(page, 'dark');
  // Clicking the svg toggles the hidden checkbox through its label and leaves the pointer on the
  // switch, so the new look must not wait for it to leave.
  await page.click('svg');
  await expectLooks(page, 'bright');
});

test('a box with a grey outline that nobody has ticked is as dark as the page', async () => {
  const page = await openLivePage(`<svg width="24" height="24">
    <rect class="?" width="24" height="24" fill="#fff" stroke="#6b7280"/></svg>`);
  await expectLooks(page, 'dark');
});

// The photo stays at opacity 0 throughout, so these looks have to be right beforehand. White and
// #111 signs both end up bright, while the half transparent black one keeps its dark fill, as its
// white outline sets it off.
test('signs can be seen before a photo fades in below them, and outlined ones stay as they are', async () => {
  const page = await openLivePage(`<style>
      img { position: absolute; opacity: 0; width: 300px; height: 60px } svg { position: relative }
    </style>
    <img>${['fill="#fff"', 'fill="#111"', 'fill="#0008" stroke="#fff"']
      .map((paints) => sign.replace('path', `path ${paints}`))
      .join('')}`);
  await expectLooks(page, 'bright', 'bright', 'dark');
});

test('an arrow can be seen at once on a button that turns dark while one types', async () => {
  const page = await openLivePage(`<style>
      button { background: #ddd } path { fill: #fff } .on { background: #000 }
    </style><input><button>${sign}</button>`);
  await expectLooks(page, 'dark');
  // Measured within the page, so that the way to the test and back does not count.
  const delay = await page.evaluate(async () => {
    const wait = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));
    const arrow = document.querySelector('path')!;
    const oldFill = getComputedStyle(arrow).fill;
    for (let i = 0; i < 10; i++) {
      await wait(50);
      // Only the last of ten input events, 50 ms apart, comes with the dark button. The nine
      // before it keep the page busy as typing would, and must not put off the look that matters.
      document.querySelector('button')!.classList.toggle('on', i === 9);
      document.querySelector('input')!.dispatchEvent(new InputEvent('input', { bubbles: true }));
    }
    const start = performance.now();
    // Checks about every 5 ms. If the fill never changed, the loop would run until the test times
    // out.
    while (getComputedStyle(arrow).fill === oldFill) await wait(5);
    return performance.now() - start;
  });
  // Looks that no one waits for have pauses of up to a second.
  expect(delay).toBeLessThan(300);
});
