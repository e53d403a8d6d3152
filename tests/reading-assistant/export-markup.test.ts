/*
 * Checks how the export's XHTML writer turns the markup of works into markup that books can have.
 * The writer is loaded once into a blank page, and each row runs through it there. Only what lies
 * within the wrapping div is compared, so the rows needn't repeat the document around it.
 */
import type { Page } from 'puppeteer-core';
import { beforeAll, expect, test } from 'vitest';
import { loadModule, openPage } from '../harness/index.ts';

/**
 * This gives types only. The value exists in the page once the module is loaded, so it can be used
 * just in functions that run there.
 */
declare const module: typeof import('../../extensions/reading-assistant/tools/export/xhtml-writer.ts');

let page: Page;

beforeAll(async () => {
  page = await openPage('untouched.example');
  await loadModule(page, 'extensions/reading-assistant/tools/export/xhtml-writer.ts');
});

// Identifiers show the rule best: "1 a" becomes "_1_20a", with an underscore before the leading
// digit and the space written as its hexadecimal code. Links are decoded first, so "#1%20a" finds
// the same anchor, while a link to nothing loses its address. A list that starts at 3 sets its
// counter to 2, because the first item adds one.
test.each([
  {
    what: 'elements without an equal',
    markup: '<u>a</u><center>b</center><details><summary>c</summary>d</details>',
    written:
      '<span style="text-decoration: underline;">a</span>' +
      '<div style="text-align: center;">b</div>' +
      '<div><div style="font-weight: bold;">c</div>d</div>',
  },
  {
    what: 'readings of characters',
    markup: '<ruby>海<rp>(</rp><rt>うみ</rt><rp>)</rp>霧<rt>ぎり</rt></ruby>',
    written: '海(うみ)霧(ぎり)',
  },
  {
    what: 'pictures and sound',
    markup:
      '<img src="https://a.example/1.png" alt="A chart"><audio><source src="https://a.example/2"></audio>',
    written:
      '<a href="https://a.example/1.png">A chart</a>' +
      '<a href="https://a.example/2">https://a.example/2</a>',
  },
  {
    what: 'anchors and links to them',
    markup:
      '<a name="1 a">a</a><p id="1 a">b</p><a href="#1%20a">c</a><a href="#gone">d</a>' +
      '<a href="javascript:e()">e</a><a id="①"></a><a href="#①">f</a><a href="#②">g</a>',
    written:
      '<a id="_1_20a">a</a><p>b</p><a href="#_1_20a">c</a><a>d</a>' +
      '<a>e</a><a id="_2460"></a><a href="#_2460">f</a><a>g</a>',
  },
  {
    what: 'loose text in quotes and lists',
    markup: '<blockquote>a <b>b</b><p>c</p>d</blockquote><ol start="3">e<li>f</li></ol>',
    written:
      '<blockquote><p>a <b>b</b></p><p>c</p><p>d</p></blockquote>' +
      '<ol style="counter-reset: list-item 2;"><li>e</li><li>f</li></ol>',
  },
  {
    what: 'blocks within inline elements',
    markup: '<span class="a"><p>a</p></span><em><p>b</p></em>',
    written: '<div class="a"><p>a</p></div><em><span style="display: block;">b</span></em>',
  },
  {
    what: 'tables',
    markup:
      '<table border="1"><thead><tr><th align="right">a</th></tr></thead><tr><td colspan="2">b</td></tr></table>',
    written:
      '<table border="1"><tr><th style="text-align: right;">a</th></tr><tr><td colspan="2">b</td></tr></table>',
  },
  {
    what: 'translations that run the other way',
    markup: '<span dir="auto">مرحبا</span>',
    written: '<span dir="rtl">مرحبا</span>',
  },
])('writes $what as books can have them', async ({ markup, written }) => {
  const file = await page.evaluate((body) => module.writeXHTML('T', `<div>${body}</div>`), markup);
  // The s flag lets the dot match line breaks too. Without a match the value is undefined, which
  // fails the comparison.
  expect(/<body><div>(.*)<\/div><\/body>/s.exec(file)?.[1]).toBe(written);
});
