import type { Page } from 'puppeteer-core';
import { beforeAll, expect, test } from 'vitest';
import { loadModule, openPage } from '../harness/index.ts';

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
    what: 'link targets',
    source: '<a href="/中文 a">a</a><a href="/b" title="t">b</a>',
    reply: '<a href="/中文a">甲</a><a href="/b" title="译">乙</a><a href="//evil.example">丙</a>',
    kept: '<a href="/中文 a">甲</a><a href="/b" title="译">乙</a><a>丙</a>',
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
      const { head } = new DOMParser().parseFromString(
        `<template>${sourceMarkup}</template>`,
        'text/html',
      );
      const unit = document.createElement('div');
      unit.append((head.firstElementChild as HTMLTemplateElement).content);
      return module.sanitizeMarkup(text, unit);
    },
    source,
    reply,
  );
  expect(markup).toBe(kept);
});
