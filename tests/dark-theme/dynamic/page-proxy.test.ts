/*
 * Checks the events by which a proxy inside the page tells the theme of changes to stylesheets,
 * shadow roots and custom elements, and what the page itself can notice of it. openProxiedPage
 * wraps dispatchEvent so that events are noted as short strings in a global list, then starts the
 * proxy. The tests act through eventsOf, which empties that list, runs the action in the page and
 * returns what was noted.
 */
import type { Page } from 'puppeteer-core';
import { beforeEach, expect, test } from 'vitest';
import { answer, openPage } from '../../harness/index.ts';
import { openLivePage } from './live-page.ts';

declare global {
  /** What the proxy has told, as "event target detail". */
  var events: string[];
}

// The page has one style of its own and one whose class marks it as the extension's, so tests can
// compare how the two are treated.
beforeEach(() => {
  answer('page.example/', {
    body: `<!doctype html><head><style id="style">a {}</style>
      <style id="own" class="noctilumen">a {}</style></head><body><div id="host"></div></body>`,
  });
});

/** Starts the proxy and records what it tells. */
async function openProxiedPage(): Promise<Page> {
  const page = await openPage('page.example');
  // The theme starts the proxy too.
  await page.waitForSelector('[data-noctilumen-mode="dynamic"]');
  await page.evaluate(() => {
    globalThis.events = [];
    // The prototype above Node's is EventTarget's, so the wrapper sees events sent to documents,
    // elements and shadow roots alike.
    const prototype = Object.getPrototypeOf(Node.prototype) as EventTarget;
    const native = Object.getOwnPropertyDescriptor(prototype, 'dispatchEvent')!;
    prototype.dispatchEvent = function (event) {
      const name = event.type.replace('__noctilumen__', '');
      // Elements go by their id and other targets by their class, as in "updateSheet style" or
      // "adoptedStyleSheetsChange ShadowRoot".
      const target = this instanceof Element ? this.id : this.constructor.name;
      const { detail } = event as CustomEvent<unknown>;
      events.push([name, target, detail ? JSON.stringify(detail) : ''].join(' ').trim());
      // The event still goes out, so the theme's listeners work as usual.
      return native.value.call(this, event) as boolean;
    };
  });
  await send(page, 'startProxy');
  return page;
}

async function send(page: Page, name: string, detail?: object): Promise<void> {
  await page.evaluate(
    (type, value) => document.dispatchEvent(new CustomEvent(type, { detail: value })),
    `__noctilumen__${name}`,
    detail,
  );
}

/** Runs an action of the page and gives the events that come of it. */
async function eventsOf(page: Page, action: () => unknown): Promise<string[]> {
  // Emptying the list first drops events from the setup and from earlier actions, among them those
  // that send dispatches.
  await page.evaluate(() => (globalThis.events = []));
  await page.evaluate(action);
  return page.evaluate(async () => {
    // The proxy may tell of changes after the task that made them, so the list is read one timeout
    // later.
    await new Promise((resolve) => setTimeout(resolve));
    return events;
  });
}

test('tells once of the rules that a task inserts, and never of those in own styles', async () => {
  const page = await openProxiedPage();
  const insertRules = () => {
    for (const { sheet } of document.querySelectorAll<HTMLStyleElement>('#style, #own')) {
      for (let i = 0; i < 10; i++) sheet!.insertRule(`b { top: ${i}px }`);
    }
  };
  expect(await eventsOf(page, insertRules)).toEqual(['updateSheet style']);
  // The second round shows that telling once holds for a task and not for the life of the sheet.
  expect(await eventsOf(page, insertRules)).toEqual(['updateSheet style']);
  await send(page, 'cleanUp');
  expect(await eventsOf(page, insertRules)).toEqual([]);
});

test('tells of a change through declarations that the page took before the theme came', async () => {
  // This replaces the page from beforeEach and must come before the page is opened. Its script
  // keeps a declaration object that was made before the proxy started.
  answer('page.example/', {
    body: `<!doctype html><style id="style">a {}</style>
      <script>var taken = document.querySelector('#style').sheet.cssRules[0].style</script>`,
  });
  const page = await openProxiedPage();
  const change = () => {
    (globalThis as unknown as { taken: CSSStyleDeclaration }).taken.color = 'red';
  };
  expect(await eventsOf(page, change)).toEqual(['updateSheet style']);
});

test('leaves the failures of the page to the page', async () => {
  const page = await openProxiedPage();
  const events = await eventsOf(page, () => {
    const { sheet } = document.querySelector<HTMLStyleElement>('#style')!;
    try {
      sheet!.deleteRule(99);
    } catch (error) {
      // The error's name goes into the same list as the events. A single entry thus proves both
      // that the page got its error and that no change was told.
      globalThis.events.push((error as Error).name);
    }
  });
  expect(events).toEqual(['IndexSizeError']);
});

test('a change that it cannot tell of succeeds all the same', async () => {
  const page = await openProxiedPage();
  const count = await page.evaluate(() => {
    // Without this constructor the proxy cannot make its events, yet both calls below must do
    // their work.
    Object.assign(window, { CustomEvent: undefined });
    const { sheet } = document.querySelector<HTMLStyleElement>('#style')!;
    sheet!.insertRule('b {}');
    document.querySelector('#host')!.attachShadow({ mode: 'open' });
    return sheet!.cssRules.length;
  });
  // The rule from the markup and the inserted one.
  expect(count).toBe(2);
});

test('tells of adopted sheets however their list is changed', async () => {
  const page = await openProxiedPage();
  const listChange = 'adoptedStyleSheetsChange ShadowRoot';
  const attach = () => {
    document.querySelector('#host')!.attachShadow({ mode: 'open' }).adoptedStyleSheets = [
      new CSSStyleSheet(),
    ];
  };
  expect(await eventsOf(page, attach)).toEqual(['shadowDomAttaching host', listChange]);
  const push = () => {
    document.querySelector('#host')!.shadowRoot!.adoptedStyleSheets.push(new CSSStyleSheet());
  };
  expect(await eventsOf(page, push)).toEqual([listChange]);
  // First a copy with the same sheets is assigned, then the list itself. Neither changes which
  // sheets apply or their order, so nothing is told.
  const assignSame = () => {
    const root = document.querySelector('#host')!.shadowRoot!;
    const { adoptedStyleSheets } = root;
    root.adoptedStyleSheets = [...adoptedStyleSheets];
    root.adoptedStyleSheets = adoptedStyleSheets;
  };
  expect(await eventsOf(page, assignSame)).toEqual([]);
  const reverse = () => {
    const root = document.querySelector('#host')!.shadowRoot!;
    // The list holds two sheets by now. Their order decides which rules win, so a mere reversal
    // counts as a change.
    root.adoptedStyleSheets = root.adoptedStyleSheets.toReversed();
  };
  expect(await eventsOf(page, reverse)).toEqual([listChange]);
  const adoptOwn = () => {
    const override = new CSSStyleSheet();
    // A rule with this selector marks the sheet as the extension's own, and adding such a sheet is
    // not told.
    override.insertRule('#__noctilumen__adoptedOverride {}');
    document.querySelector('#host')!.shadowRoot!.adoptedStyleSheets.push(override);
  };
  expect(await eventsOf(page, adoptOwn)).toEqual([]);
  const changeRules = () => {
    const [sheet] = document.querySelector('#host')!.shadowRoot!.adoptedStyleSheets;
    // Replacing the rules and changing one declaration are told by separate events, even within
    // one task.
    sheet!.replaceSync('p { color: red }');
    (sheet!.cssRules[0] as CSSStyleRule).style.setProperty('color', 'blue');
  };
  expect(await eventsOf(page, changeRules)).toEqual([
    'adoptedStyleSheetChange ShadowRoot',
    'adoptedStyleDeclarationChange ShadowRoot',
  ]);
});

test("keeps own sheets out of the page's list", async () => {
  const page = await openProxiedPage();
  // Reads the list by iteration, length, keys, item and index, since an own sheet could show
  // through any of these. It must also remain a real StyleSheetList and the same object on each
  // reading.
  const readList = () =>
    page.evaluate(() => {
      const { styleSheets } = document;
      const owners = Array.from(styleSheets, ({ ownerNode }) => (ownerNode as Element).id);
      return {
        owners,
        length: styleSheets.length,
        keys: Object.keys(styleSheets),
        last: styleSheets.item(1) ?? styleSheets[1] ?? null,
        isList: styleSheets instanceof StyleSheetList && styleSheets === document.styleSheets,
      };
    });
  const visible = { owners: ['style'], length: 1, keys: ['0'], last: null, isList: true };
  expect(await readList()).toEqual(visible);
  // A style that the page adds later must appear, so the filtered list has to stay live.
  await page.evaluate(() => document.head.append(document.createElement('style')));
  expect(await readList()).toMatchObject({ owners: ['style', ''], length: 2 });
});

test('answers when an element is defined and whether blobs can be shown', async () => {
  const page = await openProxiedPage();
  await send(page, 'addUndefinedResolver', { tag: 'x-late' });
  const define = () => customElements.define('x-late', class extends HTMLElement {});
  // Defining the element answers the request sent just before, and the answer names the tag.
  expect(await eventsOf(page, define)).toContain('isDefined HTMLDocument {"tag":"x-late"}');
  await send(page, 'blobURLCheckRequest');
  // The list is not emptied here and also holds the request itself, so the test looks for the
  // answer among the entries.
  const answers = () => page.evaluate(() => events);
  await expect.poll(answers).toContain('blobURLCheckResponse HTMLDocument {"blobURLAllowed":true}');
});

test('serves pages that forbid inline scripts', async () => {
  const page = await openLivePage('<p>Text', { 'content-security-policy': "default-src 'self'" });
  // The page brings no sheet of its own. A length of zero therefore means that the theme's sheets
  // are hidden here too, although the policy blocks inline scripts.
  expect(await page.evaluate(() => document.styleSheets.length)).toBe(0);
});
