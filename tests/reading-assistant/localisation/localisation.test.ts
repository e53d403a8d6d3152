import type { Page } from 'puppeteer-core';
import { expect, test } from 'vitest';
import { answer, openPage, requestsTo } from '../../harness/index.ts';

const textOf = (page: Page, selector: string) =>
  page.$eval(selector, (element) => element.textContent.trim());

async function openSitePage(main: string, path = '/works/search'): Promise<Page> {
  const address = `archiveofourown.org${path}`;
  const body = `<!doctype html><html lang="en"><title>Page</title><body><div id="main">${main}</div>`;
  answer(address, { body });
  return openPage(address);
}

test.each([
  { markup: '<p id="a">\n Works \n</p>', text: '作品' },
  { markup: '<p id="a">Explicit, Gen (12)</p>', text: '限制级, 无CP (12)' },
  { markup: '<a id="a" href="/tags/x">Asagiri Gen</a>', text: 'Asagiri Gen' },
  { markup: '<p id="a">12 kudos</p>', text: '12 个赞' },
  { markup: '<p id="a">constructor</p>', text: 'constructor' },
  {
    markup: '<h2 class="title heading" id="a">Gifts for Everyone</h2>',
    text: 'Gifts for Everyone',
  },
  { markup: '<blockquote class="userstuff"><p id="a">Works</p></blockquote>', text: 'Works' },
])('$markup reads $text', async ({ markup, text }) => {
  const page = await openSitePage(markup);
  await expect.poll(() => textOf(page, '#a')).toBe(text);
});

test('a button shows Chinese and sends what the site gave it', async () => {
  const page = await openSitePage(
    `<form action="/sent"><input type="submit" name="commit" value="Delete"></form>`,
  );
  const button = 'input[type=submit]';
  await expect
    .poll(() => page.$eval(button, (input) => (input as HTMLInputElement).value))
    .toBe('删除');
  answer('archiveofourown.org/sent', { body: 'Sent' });
  await page.click(button);
  await expect
    .poll(() => requestsTo('archiveofourown.org/sent').map(({ url }) => url.search))
    .toContainEqual(expect.stringContaining('commit=Delete'));
});

test('one notice after the other is put into Chinese in the same place', async () => {
  const page = await openSitePage('<div class="flash notice"></div>');
  const show = (text: string) =>
    page.$eval('.flash', (notice, content) => (notice.textContent = content), text);
  await show('You have muted the user someone.');
  await expect.poll(() => textOf(page, '.flash')).toBe('您已静音用户 someone 。');
  await show('Comment deleted.');
  await expect.poll(() => textOf(page, '.flash')).toBe('评论已删除。');
});

test('a link that the site listens at stays itself when its sentence is rewritten', async () => {
  const page = await openSitePage(
    `<div id="slot"></div><script>
      const link = Object.assign(document.createElement('a'), { href: '/users/x/readings', textContent: 'Marked for Later list' });
      link.addEventListener('click', (event) => { event.preventDefault(); document.title = 'heard'; });
      const notice = Object.assign(document.createElement('div'), { className: 'flash notice' });
      notice.append('This work was added to your ', link, '.');
      document.querySelector('#slot').append(notice);
    </script>`,
  );
  await expect.poll(() => textOf(page, '.flash')).toBe('已将此作品添加至稍后阅读列表。');
  await page.click('.flash a');
  expect(await page.title()).toBe('heard');
});

test('giving up an assignment is not named like the default skin', async () => {
  const page = await openPage('archiveofourown.org/users/quietlantern/assignments', {
    loggedIn: true,
  });
  await expect.poll(() => textOf(page, '#main form button')).toBe('放弃任务');
  expect(await textOf(page, '#footer form button')).toBe('默认界面');
});
