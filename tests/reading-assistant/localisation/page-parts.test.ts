/*
 * Checks parts of a page whose layout, order or state matters besides their words: dates, labels
 * on a narrow screen, closing marks, menus and lists of checkboxes. Most tests build a small page
 * from markup and read it back through one helper; the phone test measures boxes on larger pages.
 * The last one changes address and content without loading a page.
 */
import type { Page } from 'puppeteer-core';
import { expect, test } from 'vitest';
import { openPage } from '../../harness/index.ts';
import { openPageWith } from './page-with.ts';

/**
 * Runs of blanks count as one, so line breaks in the markup above a text make no difference to the
 * comparison.
 */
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
  // The year moves to the front and the weekday to the end, before the time. Hours keep their
  // numbers: 12:05AM is 凌晨 12:05 and 12:30PM is 下午 12:30. Where the markup names no zone, UTC is
  // added, even to a date without a time. The time in brackets stays as it was.
  expect(await getTexts(page, '.datetime, .notice')).toEqual([
    '最后编辑 2024年1月05日 星期五 下午 03:52 CST',
    '2024年1月05日 星期五 凌晨 12:05 CST (12:59PM UTC)',
    '2024年1月05日 星期五 下午 12:30 UTC',
    'On 2024年1月05日 星期五 UTC, this goes.',
  ]);
});

test('on a phone, Chinese dates and labels keep to their places', async () => {
  const listing = 'archiveofourown.org/tags/The%20Lantern%20Coast%20(TV)/works';
  const page = await openPage(listing, { phone: true, loggedIn: true });
  await page.waitForFunction(() => window.yarrowen_running);
  const covered = await page.$$eval('li.blurb', (entries) =>
    entries.flatMap((entry) => {
      const [title, date] = ['h4.heading', '.datetime'].map((part) => entry.querySelector(part));
      if (!title || !date) return [];
      // A range gives one box for each line of text. The heading's own box could reach under the
      // date where no letters do.
      const text = document.createRange();
      text.selectNodeContents(title);
      const { left, bottom } = date.getBoundingClientRect();
      // Enough for a date in the upper right corner. With its left edge at 300 and its bottom at
      // 40, a line from top 10 that ends at 320 meets it; one that starts at 40 does not.
      const meetsDate = (line: DOMRect) => line.right > left && line.top < bottom;
      return Array.from(text.getClientRects()).some(meetsDate) ? [title.textContent] : [];
    }),
  );
  expect(covered).toEqual([]);
  const linesOf = (selector: string) =>
    page.$$eval(selector, (labels) => labels.map((label) => label.getClientRects().length));
  // An inline label has one box for each line it takes, so 1 means that none wraps. If nothing
  // matched, the maximum would be -Infinity and the test would fail as well.
  expect(Math.max(...(await linesOf('dl.stats dt, #header li > a')))).toBe(1);

  // There no blanks stand between the numbers, where a line could end.
  await page.goto('https://archiveofourown.org/works/1002/chapters/2002');
  await page.waitForFunction(() => window.yarrowen_running);
  // The scroll width includes what sticks out sideways, so a row of numbers that can't break would
  // raise it.
  expect(await page.evaluate(() => document.documentElement.scrollWidth)).toBe(412);
});

test('a lone mark at the end of a sentence is a Chinese one, except in stories', async () => {
  // Only the first full stop stands alone after a link. The second belongs to its English
  // sentence, and the third is alone too but lies in a story.
  const page = await openPageWith(`<p>关于<a href="/tos">条款</a>.</p><p>It ends here.</p>
    <blockquote class="userstuff"><p>She was <em>gone</em>.</p></blockquote>`);
  expect(await getTexts(page, 'p')).toEqual(['关于条款 。', 'It ends here.', 'She was gone.']);
});

test('a menu keeps its choice when the text around it is rewritten', async () => {
  // The script chooses "heron" through the property, which leaves no trace in the markup. A menu
  // built anew from its markup would fall back to "owl", the first option.
  const page = await openPageWith(`<h4 class="heading">Comment as
    <select id="pseud"><option>owl</option><option>heron</option></select></h4>
    <script>document.getElementById('pseud').value = 'heron';</script>`);
  expect(await getTexts(page, '#main h4')).toEqual(['发表评论 owlheron']);
  expect(await page.$eval('#pseud', (menu) => (menu as HTMLSelectElement).value)).toBe('heron');
});

test('categories to choose from stand in one order, after those that only a collection has', async () => {
  // None of these stands where it should end up, so a list left unsorted fails. "Own" is the one
  // that isn't a category of the site, and it goes first.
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
    // The address changes before the content, so the new text arrives when the page already counts
    // as the search page. No load takes place that could start the assistant again.
    history.pushState(null, '', '/works/search');
    document.getElementById('main')!.replaceChildren('Work Search');
  });
  await expect.poll(() => getTexts(page, '#main')).toEqual(['作品搜索']);
});
