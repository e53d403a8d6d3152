/*
 * Opens pages of the archive in a browser and checks how they read once the assistant has turned
 * them into Chinese. Several tests change the page afterwards, as the site's own script would.
 * Translation runs beside the test, so most expectations poll textOf until the wanted text is
 * there. textOf takes the first match and folds white space, which is why the expected texts have
 * single spaces.
 */
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Page } from 'puppeteer-core';
import { expect, test } from 'vitest';
import { root } from '../../../tools/bundles.mjs';
import { answer, openPage } from '../../harness/index.ts';
import { openPageWith, textOf } from './page-with.ts';

const siteFolder = join(root, 'stand-in-site/archiveofourown.org');

/** Does what the site's script does when a reader asks for help. */
async function showHelp(page: Page, file: string, title: string): Promise<void> {
  const markup = readFileSync(join(siteFolder, 'pages/help', file), 'utf8');
  // The function runs in the browser, where it can't reach files or variables of this module, so
  // the markup is read beforehand and handed over as an argument.
  await page.evaluate(
    (content, name) => {
      const parse = (text: string) =>
        new DOMParser().parseFromString(text, 'text/html').body.childNodes;
      // The dialog is built on the first call only. Later calls refill the same elements, which by
      // then hold translated text.
      if (!document.querySelector('#modal')) {
        document.body.append(
          ...parse(`<div id="modal"><div class="content userstuff"></div><div class="footer">
            <span class="title"></span><a class="action modal-closer"></a></div></div>`),
        );
      }
      document.querySelector('#modal .content')!.replaceChildren(...parse(content));
      document.querySelector('#modal .title')!.textContent = name;
      // Set anew each time, since the last call left 关闭 here and the check for it would otherwise
      // pass on the old text.
      document.querySelector('#modal .modal-closer')!.textContent = 'Close';
    },
    markup,
    title,
  );
}

test('help texts follow one another in the same dialog', async () => {
  const page = await openPage('archiveofourown.org/works/new', { loggedIn: true });
  // The field shown is the whole title, and text is only a part of the content. The tag search
  // text is expected to stay English, and the rating help after it shows that translation goes on
  // behind such a dialog.
  const dialogs = [
    { file: 'tags_categories.html', title: 'Categories help', shown: '分类 帮助', text: '无CP' },
    { file: 'symbols_key.html', title: 'Symbols key', shown: '图标说明', text: '该作品状态未知。' },
    { file: 'html.html', title: 'Html help', shown: 'Html 帮助', text: '允许的 HTML' },
    { file: 'icon-alt-text.html', title: 'Icon alt text', shown: '图标替代文本', text: '徽标' },
    {
      file: 'bookmark-search-results-help.html',
      title: 'Bookmark search results help',
      shown: '书签搜索：结果 帮助',
      text: '“作品搜索”',
    },
    // It belongs to another page's form, so the site opens it nowhere else.
    {
      file: 'tag-search-text-help.html',
      title: 'Tag search text help',
      shown: 'Tag search text help',
      text: 'any characters',
    },
    {
      file: 'tags_ratings.html',
      title: 'Rating help',
      shown: '分级 帮助',
      text: '限制级 (Adult!)',
    },
  ];
  for (const { file, title, shown, text } of dialogs) {
    await showHelp(page, file, title);
    await expect.poll(() => textOf(page, '#modal .title')).toBe(shown);
    await expect.poll(() => textOf(page, '#modal .content')).toContain(text);
    await expect.poll(() => textOf(page, '#modal .modal-closer')).toBe('关闭');
  }
});

test.each([
  { path: '/about', selector: 'h2.heading', text: '关于 AO3 与 OTW' },
  { path: '/donate', selector: 'h2.heading', text: '捐赠' },
  { path: '/collections/new', selector: 'h2.collections', text: '新建合集' },
  {
    path: '/diversity',
    selector: '#main .userstuff p',
    text: '欢迎来到 Archive of Our Own（AO3）。',
  },
  {
    path: '/',
    selector: 'div.intro p.stats',
    text: '超过 73,210 个同人圈 | 9,104,000 名用户 | 15,870,000 篇作品',
  },
  { path: '/invite_requests', selector: '#main h2.heading', text: '邀请请求' },
  {
    path: '/invite_requests/show?email=queued%40example.org',
    selector: '#main p',
    text: '您目前在等待名单上的位置是第 812 位！按照当前速度，您应在 2026 年 9 月 20 日 前后收到邀请。',
  },
  {
    path: '/works/search?commit=Search&work_search%5Bquery%5D=lamp',
    selector: 'h3.heading',
    text: '找到 1,318 条结果 ?',
  },
])('$path reads $text', async ({ path, selector, text }) => {
  const page = await openPage(`archiveofourown.org${path}`);
  // The whole text has to match, so an English word left over fails the row, and so does a changed
  // number such as 1,318.
  await expect.poll(() => textOf(page, selector)).toBe(text);
});

test('names in the list of kudos stay, also when the site replaces it', async () => {
  const page = await openPage('archiveofourown.org/works/search');
  const show = (name: string) =>
    page.evaluate((user) => {
      const link = Object.assign(document.createElement('a'), { textContent: user });
      const paragraph = Object.assign(document.createElement('p'), { className: 'kudos' });
      paragraph.append(link, ' as well as 12 guests left kudos on this work!');
      const section = Object.assign(document.createElement('div'), { id: 'kudos' });
      section.append(paragraph);
      // The old section goes first, so the second name arrives in a new element with the same id,
      // not as a change to one already seen.
      document.querySelector('#kudos')?.remove();
      document.querySelector('#main')!.append(section);
    }, name);
  // Both names hold ordinary words of such a sentence, "and" and "guests", which must stay as they
  // are inside the link.
  for (const name of ['salt and sand', 'two guests']) {
    await show(name);
    await expect.poll(() => textOf(page, '#kudos')).toBe(`${name} ，以及 12 位访客点赞了此作品！`);
  }
});

test('the statistics chart has Chinese labels, also where they are cut short or in two lines', async () => {
  // "Word", an empty label and "Count" are one label in two lines: the first gets 字数 for both, and
  // the other two end up empty. "Comment Thr…" can be known only by its beginning.
  const labels = ['Top Five By Word Count', 'Word', '', 'Count', 'Comment Thr…', 'Oldest'];
  const texts = labels.map((label, i) => `<text y="${5 * i}">${label}</text>`).join('');
  const chart = `<div id="stat_chart"><svg>${texts}</svg></div>`;
  const page = await openPageWith(chart, '/users/owl/stats');
  const shown = await page.$$eval('text', (elements) => elements.map((text) => text.textContent));
  expect(shown).toEqual(['按字数排名前五', '字数', '', '', '评论串', '最早发布']);
});

test('the banner for the first login opens the tips as the site has written them', async () => {
  const page = await openPage('archiveofourown.org/users/saltmarsh_owl', { loggedIn: true });
  await expect.poll(() => textOf(page, '#first-login-help-banner')).toContain('新用户实用技巧');
  // The attribute gives the address as it is written, while the form's action property would give
  // it resolved to a full one.
  const address = await page.$eval('#first-login-help-banner form', (form) =>
    form.getAttribute('action'),
  );
  expect(address).toBe('/users/saltmarsh_owl/end_first_login');
  await page.click('#first-login-help-banner a');
  await expect.poll(() => textOf(page, '#modal .content')).toContain('Preferences. Pseuds Posting');
  // The address is still the same, so the click opened the dialog in place and did not follow the
  // link.
  expect(page.url()).toBe('https://archiveofourown.org/users/saltmarsh_owl');
});

test('a help dialog is as high as its Chinese text', async () => {
  const help = '/help/work-search-language-help.html';
  // The server sends 200 lines of English, but the dialog ends up with the Chinese text, so a
  // height taken from the answer would not fit.
  answer(`archiveofourown.org${help}`, { body: '<p>A line.</p>'.repeat(200) });
  const page = await openPage('archiveofourown.org/works/search');
  await page.waitForFunction(() => window.yarrowen_running);
  await page.setViewport({ width: 1200, height: 2000 });
  await page.click(`a[href="${help}"]`);
  // The class below is read just once, so the Chinese text has to be there first.
  await expect.poll(() => textOf(page, '#modal .content')).toMatch(/^作品搜索/);
  expect(await page.$eval('#modal', (dialog) => dialog.className)).toBe('');
});
