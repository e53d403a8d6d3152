import type { Page } from 'puppeteer-core';
import { expect, test } from 'vitest';
import { answer } from '../../harness/index.ts';
import { setTheme, switchExtension } from '../ask-background.ts';
import { findMarks } from '../page-marks.ts';
import { openLivePage } from './live-page.ts';
import { normalize, themed } from './themed-page.ts';

const ownSheet = `
  @import "own-import.css";
  @import "//cdn.example/import.css" screen;
  :root { --brand: #336699 }
  body { background-color: #ffffff; color: #202020 }
  #linked { background-color: #fff1e6 }
  #roles { background-color: var(--brand); color: var(--brand); border: 1px solid var(--brand) }
  @media screen { @supports (color: red) { #nested { & { background-color: #e6f1ff } } } }
  #sized { background: var(--brand); background-size: cover }
  #line { stroke: #cccccc }`;

const foreignSheet = `#foreign { color: #203040;
  border: 1px solid var(--brand); border-left: 2px solid red }`;

const script = `
  const addStyle = () => {
    const style = document.createElement('style');
    style.nonce = 'n';
    document.head.append(style);
    return style.sheet;
  };
  addStyle().insertRule('#early-rule { background-color: #f0e0ff }');
  const inline = document.querySelector('#inline');
  inline.style.backgroundColor = '#ffe0e0';
  inline.style.color = 'var(--brand)';
  document.documentElement.style.setProperty('--set-by-script', '#e0ffff');

  /** Goes on once the page is themed. */
  globalThis.continuePage = () => {
    const sheet = addStyle();
    sheet.insertRule('#late-rule { background-color: #ffe0ff }');
    sheet.insertRule('#root-variable { background-color: var(--set-by-script) }');
    const adopted = new CSSStyleSheet();
    adopted.replaceSync('p { background-color: #e0ffe0 } b { color: var(--brand) }');
    customElements.define('late-part', class extends HTMLElement {
      constructor() {
        super();
        const root = this.attachShadow({ mode: 'open' });
        root.adoptedStyleSheets = [adopted];
        const paragraph = document.createElement('p');
        paragraph.append(document.createElement('b'), document.createElement('i'));
        root.append(paragraph);
        root.querySelector('i').style.backgroundColor = '#ffffe0';
      }
    });
  };`;

const ids = [
  'linked',
  'own-import',
  'foreign-import',
  'foreign',
  'roles',
  'nested',
  'sized',
  'plain',
];
const lateIds = ['early-rule', 'inline', 'late-rule', 'root-variable'];
const body = `<link rel="stylesheet" href="own.css">
  <link rel="stylesheet" href="//cdn.example/foreign.css">
  <link rel="stylesheet" href="plain.css">
  ${[...ids, ...lateIds].map((id) => `<div id="${id}">Text</div>`).join('')}
  <table id="table" bgcolor="#ffffcc"><tr><td>Text</table>
  <svg width="200" height="200"><rect id="rect" fill="#ffffff" width="99" height="99"/><line id="line"/>
    <path id="path" fill="#000000" d="M0 0h9v9z"/></svg>
  <late-part></late-part><late-part></late-part>
  <script nonce="n">${script}</script>`;

type Row = [selector: string, property: string, role: Parameters<typeof themed>[0], color: string];

const colors: Row[] = [
  ['body', 'background-color', 'background', '#ffffff'],
  ['body', 'color', 'text', '#202020'],
  ['#linked', 'background-color', 'background', '#fff1e6'],
  ['#own-import', 'background-color', 'background', '#eeffee'],
  ['#foreign-import', 'background-color', 'background', '#eeeeff'],
  ['#foreign', 'color', 'text', '#203040'],
  ['#roles', 'background-color', 'background', '#336699'],
  ['#roles', 'color', 'text', '#336699'],
  ['#roles', 'border-top-color', 'border', '#336699'],
  ['#nested', 'background-color', 'background', '#e6f1ff'],
  ['#sized', 'background-color', 'background', '#336699'],
  ['#plain', 'background-color', 'background', '#336699'],
  ['#foreign', 'border-top-color', 'border', '#336699'],
  ['#early-rule', 'background-color', 'background', '#f0e0ff'],
  ['#inline', 'background-color', 'background', '#ffe0e0'],
  ['#inline', 'color', 'text', '#336699'],
  ['#late-rule', 'background-color', 'background', '#ffe0ff'],
  ['#root-variable', 'background-color', 'background', '#e0ffff'],
  ['#table', 'background-color', 'background', '#ffffcc'],
  ['#rect', 'fill', 'background', '#ffffff'],
  ['#line', 'stroke', 'background', '#cccccc'],
  ['#path', 'fill', 'text', '#000000'],
  ['late-part >>> p', 'background-color', 'background', '#e0ffe0'],
  ['late-part >>> b', 'color', 'text', '#336699'],
  ['late-part >>> i', 'background-color', 'background', '#ffffe0'],
  ['late-part + late-part >>> i', 'background-color', 'background', '#ffffe0'],
];

async function readColors(page: Page): Promise<Record<string, string>> {
  const values = await page.evaluate(
    (rows) =>
      rows.map(([selector, property]) => {
        const [outer = '', inner] = selector.split(' >>> ');
        const element = document.querySelector(outer);
        const target = inner ? element?.shadowRoot?.querySelector(inner) : element;
        return target ? getComputedStyle(target).getPropertyValue(property) : 'missing';
      }),
    colors,
  );
  return nameRows(values.map(normalize));
}

function nameRows(values: readonly string[]): Record<string, string> {
  return Object.fromEntries(
    colors.map(([selector, name], i) => [`${selector} ${name}`, values[i]!]),
  );
}

const themedColors = (mode: 0 | 1) =>
  nameRows(colors.map(([, , role, color]) => themed(role, color, { mode })));

/** What a script of the page can see of its styles. */
const describeStyles = (page: Page) =>
  page.evaluate(() => ({
    document: document.documentElement.outerHTML,
    sheets: document.styleSheets.length,
    adopted: [
      document,
      ...[...document.querySelectorAll('late-part')].map((e) => e.shadowRoot),
    ].map((root) => root?.adoptedStyleSheets.length),
    parts: [...document.querySelectorAll('late-part')].map((e) => e.shadowRoot?.innerHTML),
  }));

test('themes a page that uses everything at once, and leaves it as it was', async () => {
  const css = (text: string) => ({ body: text, type: 'text/css' });
  answer('live.example/own.css', css(ownSheet));
  answer('live.example/plain.css', css('#plain { background: var(--brand); background-size: 0 }'));
  answer('live.example/own-import.css', css('#own-import { background-color: #eeffee }'));
  answer('cdn.example/import.css', css('#foreign-import { background-color: #eeeeff }'));
  answer('cdn.example/foreign.css', css(foreignSheet));
  const policy = "default-src 'none'; script-src 'nonce-n'; style-src 'self' cdn.example 'nonce-n'";
  const page = await openLivePage(body, { 'content-security-policy': policy });
  await expect
    .poll(async () => (await readColors(page))['body color'])
    .toBe(themed('text', '#202020'));
  await page.evaluate('continuePage()');

  for (const mode of [1, 0, 1] as const) {
    await setTheme({ mode });
    await expect.poll(() => readColors(page)).toEqual(themedColors(mode));
  }

  await switchExtension(false);
  await expect.poll(() => findMarks(page)).toEqual([]);
  const left = await describeStyles(page);
  await page.reload();
  await page.evaluate('continuePage()');
  expect(left).toEqual(await describeStyles(page));
});
