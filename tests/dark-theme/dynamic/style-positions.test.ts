/*
 * Checks that colours stay themed wherever the page's styles live or go: in shadow trees that
 * appear late, in parts that move, and beside style elements that are reordered or removed. Each
 * test serves its own page, waits until the extension has themed it, changes the page from inside
 * and polls the computed colours of its boxes against the predicted ones. The settings are made
 * once and shared by all tests.
 */
import type { Page } from 'puppeteer-core';
import { beforeAll, expect, test } from 'vitest';
import { answer, openPage, setSystemColorScheme } from '../../harness/index.ts';
import { evaluateInBrowserWindow } from '../../harness/session.ts';
import { setTheme, switchExtension } from '../ask-background.ts';
import { themed } from './themed-page.ts';

beforeAll(async () => {
  await setSystemColorScheme('light');
  await switchExtension(true);
  await setTheme({ engine: 'dynamicTheme', mode: 1 });
});

/**
 * The given markup follows the first style, and the reply is spread last so that it can add
 * headers to the answer.
 */
async function openThemedPage(body: string, reply = {}): Promise<Page> {
  const head = '<style id="first" nonce="own">body { background: #fff }</style>';
  answer('page.example/', { body: `<!doctype html><head>${head}</head><body>${body}`, ...reply });
  const page = await openPage('page.example');
  // A themed sheet next to the first style shows that the extension is at work, so whatever a test
  // adds afterwards meets a page that is themed already.
  await expect.poll(() => page.$('#first + .noctilumen--sync')).not.toBeNull();
  return page;
}

/** The colours of all boxes, those in shadow trees too. */
function getBoxColors(page: Page): Promise<string[]> {
  return page.evaluate(() => {
    // querySelectorAll stops at shadow roots, so the search enters each open one itself. The boxes
    // of a shadow tree come right after its host, which keeps the list in tree order.
    const findBoxes = (root: ParentNode): Element[] =>
      [...root.querySelectorAll('*')].flatMap((element) => [
        ...(element.matches('.box') ? [element] : []),
        ...(element.shadowRoot ? findBoxes(element.shadowRoot) : []),
      ]);
    return findBoxes(document).map((box) => getComputedStyle(box).backgroundColor);
  });
}

const dark = themed('background', '#fff');
const boxes = '<style>.box { background: #fff }</style><div class="box"></div>';

declare global {
  /** Gives an element a shadow tree with a white box. */
  var addShadowTree: (host: HTMLElement) => HTMLElement;
  /** A part of the page that is out of it. */
  var part: Element | null;
  var formerPart: WeakRef<Element>;
}

/** Ways in which a shadow tree appears in a page that is themed already. */
const appearances: Record<string, () => void> = {
  'with its host': () => {
    document.body.append(addShadowTree(document.createElement('section')));
  },
  'within another one': () => {
    const host = document.createElement('section');
    document.body.append(host);
    host.attachShadow({ mode: 'open' }).append(addShadowTree(document.createElement('section')));
  },
  'on an old element': () => {
    addShadowTree(document.querySelector('x-late')!);
  },
  'when its element is defined': () => {
    customElements.define(
      'x-late',
      class extends HTMLElement {
        /**
         * Defining the element upgrades the one that is already in the page and calls this at
         * once, so the shadow tree appears without any element being added to the document.
         */
        connectedCallback() {
          addShadowTree(this);
        }
      },
    );
  },
  'with a thousand elements': () => {
    const host = addShadowTree(document.createElement('section'));
    // All go in with a single call, so the host is the last of one large batch of 1501 added
    // nodes.
    document.body.append(...Array.from({ length: 1500 }, () => document.createElement('i')), host);
  },
};

test.each(Object.keys(appearances))('finds a shadow tree that comes %s', async (appearance) => {
  const page = await openThemedPage('<x-late></x-late>');
  await page.evaluate(() => {
    // The functions in the table of appearances run inside the page, where they reach only
    // globals, so their helper has to be put there first.
    globalThis.addShadowTree = (host) => {
      const style = document.createElement('style');
      style.textContent = '.box { background: #fff }';
      const box = document.createElement('div');
      box.className = 'box';
      host.attachShadow({ mode: 'open' }).append(style, box);
      return host;
    };
  });
  await page.evaluate(appearances[appearance]!);
  await expect.poll(() => getBoxColors(page)).toEqual([dark]);
});

test('finds a shadow tree of the markup, and styles that come into it later', async () => {
  const page = await openThemedPage(
    `<section><template shadowrootmode="open">${boxes}</template></section>`,
  );
  await expect.poll(() => getBoxColors(page)).toEqual([dark]);
  await page.evaluate(() => {
    const style = document.createElement('style');
    style.textContent = '.box { background: #080 }';
    // The new style comes after the white one with the same specificity, so its green wins, and
    // the box gets the expected colour only if the late style is themed too.
    document.querySelector('section')!.shadowRoot!.append(style);
  });
  await expect.poll(() => getBoxColors(page)).toEqual([themed('background', '#080')]);
});

test('keeps the colors of a part of the page that is moved', async () => {
  const page = await openThemedPage(
    `<div id="part">${boxes}<section><template shadowrootmode="open">${boxes}</template></section>
    </div>`,
  );
  await expect.poll(() => getBoxColors(page)).toEqual([dark, dark]);
  // This takes the part out and puts it in again, which makes the browser build new sheets for the
  // style elements in it, those in the shadow tree included.
  await page.$eval('#part', (part) => document.body.prepend(part));
  await expect.poll(() => getBoxColors(page)).toEqual([dark, dark]);
});

test.each([
  "style-src 'unsafe-inline'",
  // Our own style elements may not show there.
  "style-src-elem 'nonce-own'",
])('follows styles that move and leaves nothing of those that go under "%s"', async (policy) => {
  const page = await openThemedPage(
    `<div class="box"></div>
    <style id="white" nonce="own">.box { background: #fff }</style>
    <style id="green" nonce="own">.box { background: #080 }</style>`,
    { headers: { 'content-security-policy': policy } },
  );
  // Both rules weigh the same, so the last style in the document decides: green here, white once
  // that is moved to the end, green again when white goes, and no background when both are gone.
  await expect.poll(() => getBoxColors(page)).toEqual([themed('background', '#080')]);
  await page.$eval('#white', (style) => document.body.append(style));
  await expect.poll(() => getBoxColors(page)).toEqual([dark]);
  await page.$eval('#white', (style) => style.remove());
  await expect.poll(() => getBoxColors(page)).toEqual([themed('background', '#080')]);
  await page.$eval('#green', (style) => style.remove());
  await expect.poll(() => getBoxColors(page)).toEqual(['rgba(0, 0, 0, 0)']);
  // The first style in the head is still there and may keep its themed sheet, so only the body is
  // searched.
  expect(await page.$$('body .noctilumen--sync')).toHaveLength(0);
});

test('keeps no shadow tree in memory that the page has dropped, and themes one that returns', async () => {
  const page = await openThemedPage(
    `<section><template shadowrootmode="open">${boxes}</template></section>`,
  );
  await page.evaluate(() => {
    const sheet = new CSSStyleSheet();
    sheet.replaceSync('.box { background: #080 }');
    // Adopted sheets come after the style elements of their tree, so green wins over white here.
    document.querySelector('section')!.shadowRoot!.adoptedStyleSheets = [sheet];
  });
  await expect.poll(() => getBoxColors(page)).toEqual([themed('background', '#080')]);

  await page.evaluate(() => {
    globalThis.part = document.querySelector('section')!;
    part!.remove();
  });
  // The page itself adopted one sheet, so a length of 1 means that nothing else is adopted while
  // the part is out of the document.
  await expect.poll(() => page.evaluate(() => part!.shadowRoot!.adoptedStyleSheets.length)).toBe(1);
  await page.evaluate(() => document.body.append(part!));
  await expect.poll(() => getBoxColors(page)).toEqual([themed('background', '#080')]);

  await page.evaluate(() => {
    part!.remove();
    // Once the other global is cleared, the page's globals hold the section only weakly, so it
    // stays reachable only if something else still refers to it.
    globalThis.formerPart = new WeakRef(part!);
    globalThis.part = null;
  });
  const isInMemory = async () => {
    // Asks the content processes to free memory, garbage included. Otherwise the section might
    // stay until the browser next collects by itself.
    await evaluateInBrowserWindow(`Services.obs.notifyObservers(null, 'child-mmu-request')`);
    return page.evaluate(() => formerPart.deref() !== undefined);
  };
  // One round may not free everything, so each poll asks again.
  await expect.poll(isInMemory, { timeout: 10_000, interval: 300 }).toBe(false);
});
