/*
 * Tries out DOM helpers of the extension one by one in a small page, because they need a browser's
 * real style sheets, observers and shadow trees. `openWith` serves the page and loads one helper
 * into it, which the test then calls as the global `module`. The type of `module` joins several
 * helpers, but at run time only the loaded one is there. Callbacks gather names, counts or texts,
 * since elements and rules cannot be handed back from the page to the test.
 */
import type { Page } from 'puppeteer-core';
import { expect, test } from 'vitest';
import { answer, loadModule, openPage } from '../harness/index.ts';

type Helpers = typeof import('../../extensions/dark-theme/inject/dom/css-rules.ts') &
  typeof import('../../extensions/dark-theme/inject/dom/node-position.ts') &
  typeof import('../../extensions/dark-theme/shared/throttle.ts') &
  typeof import('../../extensions/dark-theme/inject/dom/document-readiness.ts') &
  typeof import('../../extensions/dark-theme/inject/dom/shadow-hosts.ts') &
  typeof import('../../extensions/dark-theme/inject/dom/tree-observer.ts');

declare const module: Helpers;

declare global {
  var getSourceRules: () => CSSRuleList;
}

async function openWith(helper: string, body = '<p>Text'): Promise<Page> {
  answer('blank.example/', { body: `<!doctype html><title>Blank</title>${body}` });
  const page = await openPage('blank.example');
  await page.evaluate(() => {
    // The sheet is looked up at each call, so pages without a `#source` style can be opened too,
    // as long as their tests do not call this.
    globalThis.getSourceRules = () =>
      document.querySelector<HTMLStyleElement>('#source')!.sheet!.cssRules;
  });
  await loadModule(page, `extensions/dark-theme/${helper}.ts`);
  return page;
}

// Rules count only where their condition holds: print alone gives none, "print, screen" does. In
// the nesting case, `left` after the nested rule forms a part of its own and is told under `a`
// again, which makes three entries. Declarations placed directly in a nested media block are told
// as `&`.
test.each([
  { css: '@media print { a { top: 0 } }', rules: [] },
  { css: '@media print, screen { a { top: 0 } }', rules: ['a'] },
  { css: '@media (min-width: 1px) { a { top: 0 } }', rules: ['a'] },
  { css: '@supports (top: 0) { a { top: 0 } } @supports (no: 0) { b { top: 0 } }', rules: ['a'] },
  { css: '@layer x { a { top: 0 } } @font-face { font-family: x }', rules: ['a'] },
  { css: 'a { top: 0; b { top: 1px } left: 0 }', rules: ['a', '& b', 'a'] },
  { css: 'a { @media screen { top: 0 } }', rules: ['a', '&'] },
])('style rules of $css', async ({ css, rules }) => {
  const page = await openWith('inject/dom/css-rules', `<style id="source">${css}</style>`);
  const selectors = await page.evaluate(() => {
    const found: string[] = [];
    module.iterateCSSRules(getSourceRules(), {
      // `push` returns the new length, so the callback answers true for each rule.
      onStyleRule: ({ selectorText }) => found.push(selectorText) > 0,
    });
    return found;
  });
  expect(selectors).toEqual(rules);
});

test('shorthands with custom properties come before the rest', async () => {
  // While a shorthand holds a `var()`, its longhands read as empty, so `background` has to be told
  // as a whole. It comes first although `color` is written before it, which lets later longhands
  // override it.
  const css = 'p { color: red; background: var(--ground) no-repeat }';
  const page = await openWith('inject/dom/css-rules', `<style id="source">${css}</style>`);
  const declarations = await page.evaluate(() => {
    const found: string[][] = [];
    const rule = getSourceRules()[0] as CSSStyleRule;
    module.iterateCSSDeclarations(rule.style, (...declaration) => found.push(declaration));
    return found;
  });
  expect(declarations).toEqual([
    ['background', 'var(--ground) no-repeat'],
    ['color', 'red'],
  ]);
});

test('a style returns to its place in the head, also in a new head', async () => {
  const page = await openWith('inject/dom/node-position');
  const isBack = () => page.evaluate(() => document.head.querySelector('style') !== null);
  await page.evaluate(() => {
    const style = document.head.appendChild(document.createElement('style'));
    module.watchForNodePosition(style, 'head');
    style.remove();
  });
  await expect.poll(isBack).toBe(true);
  // The style leaves the page together with its old head, so the helper must find the new head by
  // itself. The removal after that shows that it still keeps watch there.
  await page.evaluate(() => document.head.replaceWith(document.createElement('head')));
  await expect.poll(isBack).toBe(true);
  await page.evaluate(() => document.querySelector('style')!.remove());
  await expect.poll(isBack).toBe(true);
});

test('a page that insists on moving a style is let be for two seconds', async () => {
  const page = await openWith('inject/dom/node-position');
  const restores = await page.evaluate(async () => {
    const style = document.head.appendChild(document.createElement('style'));
    let count = 0;
    module.watchForNodePosition(style, 'head', () => count++);
    const start = performance.now();
    // The page removes the style in each frame for 1.5 seconds. The restores stop at nine, far
    // fewer than the frames, and the pause outlasts the loop; afterwards the style comes back
    // without any further change.
    while (performance.now() - start < 1500) {
      style.remove();
      await new Promise(requestAnimationFrame);
    }
    return count;
  });
  expect(restores).toBe(9);
  await expect.poll(() => page.evaluate(() => document.querySelector('style') !== null)).toBe(true);
});

test('calls within a frame are folded into two', async () => {
  const page = await openWith('shared/throttle');
  const calls = await page.evaluate(async () => {
    const received: number[] = [];
    const throttled = module.throttle((value: number) => received.push(value));
    [1, 2, 3].forEach((value) => throttled(value));
    // The first call goes through at once and the last one with a later frame, so 2 is dropped.
    // 100 ms leave room for that frame.
    await new Promise((resolve) => setTimeout(resolve, 100));
    return received;
  });
  expect(calls).toEqual([1, 3]);
});

test('a listener that fails does not stop those behind it', async () => {
  const page = await openWith('inject/dom/document-readiness');
  const calls = await page.evaluate(() => {
    // An own property on the document hides the browser's `readyState`. It must be configurable,
    // or the second call of `become` would throw.
    const become = (value: string) =>
      Object.defineProperty(document, 'readyState', { value, configurable: true });
    let count = 0;
    become('loading');
    module.addDOMReadyListener(() => {
      throw new Error('Expected');
    });
    module.addDOMReadyListener(() => count++);
    module.addReadyStateCompleteListener(() => count++);
    // The state jumps from loading to complete with one event, so that event has to serve both
    // kinds of listeners. The failing one was added first, and the two behind it make the count 2.
    become('complete');
    document.dispatchEvent(new Event('readystatechange'));
    return count;
  });
  expect(calls).toBe(2);
});

test('shadow hosts are found in and below shadow trees', async () => {
  // `inside` goes into the shadow tree, `below` becomes an ordinary child of the host. Such
  // templates turn into shadow roots when the parser reads them from the served page; set through
  // `innerHTML` they would stay plain templates.
  const host = (id: string, inside = '', below = '', attributes = '') =>
    `<div id="${id}" ${attributes}><template shadowrootmode="open">${inside}</template>${below}</div>`;
  const hints = host(
    'hints',
    host('in-hints'),
    host('below-hints'),
    'class="surfingkeys_hints_host"',
  );
  const page = await openWith(
    'inject/dom/shadow-hosts',
    host('a', host('in-a'), host('below-a')) + hints,
  );
  const ids = await page.evaluate(() => {
    const found: string[] = [];
    module.iterateShadowHosts(document, ({ id }) => found.push(id));
    return found;
  });
  // A host comes before those in its tree, and these before its ordinary children. The host with
  // the hints class is passed over along with its shadow tree, but the search goes on below it.
  expect(ids).toEqual(['a', 'in-a', 'below-a', 'below-hints']);
});

test('changes are told as the outermost elements added, moved and deleted', async () => {
  const page = await openWith(
    'inject/dom/tree-observer',
    '<ul><li id="old"><li id="moved"></ul><ol></ol>',
  );
  const operations = await page.evaluate(async () => {
    const [list, otherList] = [document.querySelector('ul')!, document.querySelector('ol')!];
    const name = (elements: Set<Element>) => [...elements].map(({ id }) => id);
    const report = new Promise((resolve) => {
      module.createOptimizedTreeObserver(document, {
        // Settles the promise in this case too, so that the test fails with a clear value instead
        // of waiting in vain.
        onHugeMutations: () => resolve('huge'),
        onMinorMutations: (_root, { additions, moves, deletions }) =>
          resolve([name(additions), name(moves), name(deletions)]),
      });
    });
    // All changes happen without a pause, so the observer gets them as one batch. The `b` inside
    // the new item must not be listed; having no id, it would show up as an empty name. The moved
    // item counts as an addition and a move, but not as a deletion.
    const added = document.createElement('li');
    added.id = 'new';
    list.append(added);
    added.append(document.createElement('b'));
    otherList.append(document.getElementById('moved')!);
    document.getElementById('old')!.remove();
    return report;
  });
  expect(operations).toEqual([['new', 'moved'], ['moved'], ['old']]);
});
