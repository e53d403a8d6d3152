import type { Page } from 'puppeteer-core';
import { expect, test } from 'vitest';
import { openPageWith } from './page-with.ts';

const getTexts = (page: Page, selector: string) =>
  page.$$eval(selector, (elements) =>
    elements.map(({ textContent }) => textContent.replace(/\s+/g, ' ').trim()),
  );

const date = '<abbr class="day" title="Friday">Fri</abbr> <span class="date">05</span> ';
const month = '<abbr class="month" title="January">Jan</abbr> <span class="year">2024</span>';
const timeAt = (time: string) => `<span class="time">${time}</span>`;

test('dates are Chinese, and what stands around them stays', async () => {
  const zone = '<abbr class="timezone" title="CST">CST</abbr>';
  const page = await openPageWith(`<div class="comment">
    <p class="edited datetime">Last Edited ${date}${month} ${timeAt('03:52PM')} ${zone}</p>
    <p class="posted datetime">${date}${month} ${timeAt('12:05AM')} ${zone} (12:59PM UTC)</p>
    <p class="posted datetime">${date}${month} ${timeAt('12:30PM')}</p></div>
    <p class="notice">On <span>${date}${month}</span>, this goes.</p>`);
  expect(await getTexts(page, '.datetime, .notice')).toEqual([
    '最后编辑 2024年1月05日 星期五 下午 03:52 CST',
    '2024年1月05日 星期五 凌晨 12:05 CST (12:59PM UTC)',
    '2024年1月05日 星期五 下午 12:30 UTC',
    'On 2024年1月05日 星期五 UTC, this goes.',
  ]);
});

test('a lone mark at the end of a sentence is a Chinese one, except in stories', async () => {
  const page = await openPageWith(`<p>关于<a href="/tos">条款</a>.</p><p>It ends here.</p>
    <blockquote class="userstuff"><p>She was <em>gone</em>.</p></blockquote>`);
  expect(await getTexts(page, 'p')).toEqual(['关于条款 。', 'It ends here.', 'She was gone.']);
});

test('a menu keeps its choice when the text around it is rewritten', async () => {
  const page = await openPageWith(`<h4 class="heading">Comment as
    <select id="pseud"><option>owl</option><option>heron</option></select></h4>
    <script>document.getElementById('pseud').value = 'heron';</script>`);
  expect(await getTexts(page, '#main h4')).toEqual(['发表评论 owlheron']);
  expect(await page.$eval('#pseud', (menu) => (menu as HTMLSelectElement).value)).toBe('heron');
});

test('categories to choose from stand in one order, after those that only a collection has', async () => {
  const names = ['Other', 'Gen', 'F/M', 'Own'];
  const items = names.map((name) => `<li><input type="checkbox" value="${name}"></li>`);
  const page = await openPageWith(
    `<div id="x_category_tagnames_checkboxes"><ul class="options">${items.join('')}</ul></div>`,
    '/tag_sets/new',
  );
  const order = await page.$$eval('input', (boxes) => boxes.map(({ value }) => value));
  expect(order).toEqual(['Own', 'F/M', 'Gen', 'Other']);
});

test('follows to the next page within the page', async () => {
  const page = await openPageWith('<h3 id="heading">Chapter 2</h3>', '/works/1');
  await page.evaluate(() => {
    history.pushState(null, '', '/works/search');
    document.getElementById('main')!.replaceChildren('Work Search');
  });
  await expect.poll(() => getTexts(page, '#main')).toEqual(['作品搜索']);
});
