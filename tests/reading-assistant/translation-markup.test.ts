/*
 * Runs the markup sanitizer inside a browser page and compares the HTML it gives with an expected
 * string. Each case pairs the markup of a source unit with a service's reply and the markup that
 * should be kept. The source is parsed into an element, and that one element guides both the
 * escaping and the sanitizing of the reply. All cases share one page, so a case must leave nothing
 * behind in it.
 */
import type { Page } from 'puppeteer-core';
import { beforeAll, expect, test } from 'vitest';
import { loadModule, openPage } from '../harness/index.ts';

/**
 * The name exists in the page once `loadModule` has run, not in the test process, so use it only
 * inside functions given to `evaluate`.
 */
declare const module: typeof import('../../extensions/reading-assistant/translation/markup-sanitizer.ts');

let page: Page;

beforeAll(async () => {
  page = await openPage('lighthouse.example');
  await loadModule(page, 'extensions/reading-assistant/translation/markup-sanitizer.ts');
});

test.each([
  {
    what: 'emphasis that the source lacks',
    source: '<em>a</em>',
    reply: '<strong>甲</strong> <em class="x">乙</em>',
    kept: '甲 <em>乙</em>',
  },
  {
    what: 'brackets that belong to the text',
    source: '&lt;Y/N&gt; &lt;b&gt;',
    reply: '<Y/N> <b> x < y <名字>',
    kept: '&lt;Y/N&gt; &lt;b&gt; x &lt; y &lt;名字&gt;',
  },
  {
    what: 'links that a service changed',
    source: '<a href="/%E4%B8%AD">a</a><a href="/b" title="t">b</a><a href="/c">c</a>',
    reply: '<a href="/中">甲</a><a href=“/b/” title="译">乙</a><a>丙</a>',
    kept: '<a href="/%E4%B8%AD">甲</a><a href="/b" title="译">乙</a><a href="/c">丙</a>',
  },
  {
    what: 'links in another order',
    source: '<a href="/a">a</a><a href="/b" title="t">b</a><a href="/c">c</a>',
    reply: '<a href="/c">丙</a><a href="/b" title="译">乙</a><a href="/a/">甲</a>',
    kept: '<a href="/c">丙</a><a href="/b" title="译">乙</a><a href="/a">甲</a>',
  },
  {
    what: 'links that a service added',
    source: '<a href="/a">a</a><a href="/b" title="t">b</a>',
    reply: '<a href="/a">甲</a><a href="/b" title="译">乙</a><a href="//evil.example">丙</a>',
    kept: '<a href="/a">甲</a><a href="/b" title="译">乙</a><a>丙</a>',
  },
  {
    what: 'the cells of a row',
    source: '<td>a</td><td>b</td>',
    reply: '<td>甲</td><td>乙</td>',
    kept: '<td>甲</td><td>乙</td>',
  },
  {
    what: 'event handlers',
    source: '<i onclick="x()">a</i>',
    reply: '<i onclick="x()">甲</i><!-- x -->',
    kept: '<i>甲</i>',
  },
  {
    what: 'brackets in attributes',
    source: '<img alt="a > b" src="c">',
    reply: '<img alt="甲 > 乙" src="c">',
    kept: '<img alt="甲 &gt; 乙" src="c">',
  },
  {
    what: 'code and styles',
    source: 'a',
    reply: '<script>x()</script>甲<style>p{}</style></template><svg onload="x()">',
    kept: '甲&lt;/template&gt;&lt;svg onload="x()"&gt;',
  },
])('treats $what', async ({ source, reply, kept }) => {
  const markup = await page.evaluate(
    (sourceMarkup, text) => {
      // Inside a template the parser keeps bare `<td>` cells, which it would drop in a div. A
      // leading template lands in the head.
      const { head } = new DOMParser().parseFromString(
        `<template>${sourceMarkup}</template>`,
        'text/html',
      );
      const unit = document.createElement('div');
      unit.append((head.firstElementChild as HTMLTemplateElement).content);
      // Escaping comes first, while the reply is still a string: `<Y/N>` becomes `&lt;Y/N&gt;`
      // because the source has it as text.
      return module.sanitizeMarkup(module.escapeTextBrackets(text, unit), unit).innerHTML;
    },
    source,
    reply,
  );
  expect(markup).toBe(kept);
});
