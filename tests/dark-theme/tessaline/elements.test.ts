/*
 * Checks how element specs become nodes: attributes, listeners, keys, takeover of existing markup,
 * SVG and refused input. Specs are drawn in a real page, one after another onto the same container
 * where a change matters, and the result is compared as markup or by the identity of nodes.
 * Several tests use the shared body, others a container of their own.
 */
import type { Page } from 'puppeteer-core';
import { beforeAll, expect, test } from 'vitest';
import type { ElementProps } from '../../../extensions/dark-theme/ui/tessaline/index.ts';
import { openLibraryPage, type Library } from './library-page.ts';

declare const module: Library;

let page: Page;

beforeAll(async () => {
  page = await openLibraryPage();
});

// Each `props` list is a series of drawings onto one element, and `html` is its opening tag after
// the last. In the second row the class is set and then emptied, which removes the attribute.
// `true` gives an empty attribute, `false` none, and 0 counts as a value. `key` never reaches the
// element, and a new style drops what the old one set, as `left` in the last row.
test.each([
  { props: [{ class: ['x', null, { y: true, z: 0 }, ['w']] }], html: '<p class="x y w">' },
  { props: [{ class: 'x' }, { class: {} }], html: '<p>' },
  { props: [{ title: true, id: 0 }], html: '<p title="" id="0">' },
  { props: [{ title: 'a', id: 'b' }, { title: false }], html: '<p>' },
  { props: [{ key: 1, style: 'top: 0' }, { style: { left: 0 } }], html: '<p style="left: 0px;">' },
  {
    props: [{ style: { 'left': 0, '--a': 1 } }, { style: { '--a': '2 !important' } }],
    html: '<p style="--a: 2 !important;">',
  },
])('an element drawn with $props', async ({ props, html }) => {
  const drawn = await page.evaluate((steps) => {
    const { m, render } = module;
    const container = document.createElement('div');
    for (const step of steps) render(container, m('p', step as ElementProps));
    return container.innerHTML;
  }, props);
  expect(drawn).toBe(`${html}</p>`);
});

test('a listener is replaced, and goes with its prop', async () => {
  const calls = await page.evaluate(() => {
    const { m, render } = module;
    const heard: string[] = [];
    const first = () => heard.push('first');
    // Four clicks give three entries: the same function drawn twice is heard once per click, the
    // new one replaces it, and `null` leaves no listener.
    for (const onclick of [first, first, () => heard.push('second'), null]) {
      const { firstElementChild } = render(document.body, m('button', { onclick }));
      (firstElementChild as HTMLElement).click();
    }
    return heard;
  });
  expect(calls).toEqual(['first', 'first', 'second']);
});

test('elements with a key change places with their focus and caret', async () => {
  const result = await page.evaluate(() => {
    const { m, render } = module;
    const draw = (keys: (string | number)[]) => {
      render(
        document.body,
        keys.map((key) => m('input', { key, name: key })),
      );
      return Array.from(document.querySelectorAll('input'));
    };
    // The number 1 and the string `1` are two different keys; taken as one, they would be refused
    // as duplicates.
    const [, second] = draw(['a', 'b', 1, '1']);
    second!.value = 'typed';
    second!.focus();
    second!.setSelectionRange(2, 3);
    // Every old input changes its place and `c` is new among them. A node that is taken out and
    // put back loses its focus, so `b` must either stay put or have its focus and caret restored.
    const inputs = draw(['b', '1', 'c', 1, 'a']);
    return {
      names: inputs.map(({ name }) => name),
      isKept: inputs[0] === second && document.activeElement === second,
      caret: [second!.selectionStart, second!.selectionEnd],
    };
  });
  expect(result).toEqual({ names: ['b', '1', 'c', '1', 'a'], isKept: true, caret: [2, 3] });
});

test('the first drawing takes over what fits and removes the rest', async () => {
  const result = await page.evaluate(() => {
    const { m, render } = module;
    const container = document.createElement('div');
    // Markup that the library has not drawn. The paragraph and the `b` fit the specs and are taken
    // over; the `i` between them and the `u` at the end have to go, and the `s` is created.
    container.innerHTML = '<p title="old">Text</p><i></i><b></b><u></u>';
    document.body.replaceChildren(container);
    const [paragraph] = container.children;
    render(container, [m('p', { id: 'new' }, 'New'), m('b'), m('s')]);
    return { html: container.innerHTML, isKept: container.firstChild === paragraph };
  });
  expect(result).toEqual({
    html: '<p title="old" id="new">New</p><b></b><s></s>',
    isKept: true,
  });
});

test('drawings inside an svg element belong to it', async () => {
  const names = await page.evaluate(() => {
    const { m, render } = module;
    render(document.body, m('svg', null, m('linearGradient', null, m('stop'))));
    return Array.from(document.querySelectorAll('svg *'), (element) => element.constructor.name);
  });
  // Elements created in the HTML namespace would look the same in the markup but have other
  // constructors, so these names are what tells them apart.
  expect(names).toEqual(['SVGLinearGradientElement', 'SVGStopElement']);
});

test.each([
  { view: 'm(5)', error: 'Unsupported spec type' },
  { view: '5', error: 'Unable to create virtual node for spec' },
  { view: '[false]', error: 'Unable to create virtual node for spec' },
  { view: '[m("p", { key: 1 }), m("b", { key: 1 })]', error: 'Duplicate key' },
])('$view is refused', async ({ view, error }) => {
  // Built as text because the views are strings in the table. The first drawing succeeds, so the
  // refusal comes from an update of existing content.
  const draw = `const { m, render } = module;
    const root = document.createElement('div');
    render(root, [m('p')]);
    render(root, ${view})`;
  // The braces make a block of the script, which keeps its constants from clashing with those of
  // the other rows in the same page.
  await expect(page.evaluate(`{ ${draw} }`)).rejects.toThrow(error);
});

test('the body is drawn onto, and can be drawn by another component', async () => {
  const result = await page.evaluate(() => {
    const { m, sync } = module;
    const { body } = document;
    const First = () => m('body', { class: 'first', id: 'first' }, 'First');
    const Second = () => m('body', { title: 'second' }, 'Second');
    sync(body, m(First));
    // The second component shares no attribute with the first, so `class` and `id` must go while
    // the body node itself stays in its place after the head.
    sync(body, m(Second));
    const { outerHTML, previousElementSibling } = document.body;
    return { outerHTML, isKept: document.body === body, before: previousElementSibling?.tagName };
  });
  expect(result).toEqual({
    outerHTML: '<body title="second">Second</body>',
    isKept: true,
    before: 'HEAD',
  });
  // Unlike a child, the node given to `sync` cannot be exchanged, so a spec with another tag is an
  // error.
  const mismatch = page.evaluate(() => void module.sync(document.body, module.m('div')));
  await expect(mismatch).rejects.toThrow('Spec does not match the node');
});
