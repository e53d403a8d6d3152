/*
 * Puts small pieces of markup, and one stored page, before the assistant and compares the text it
 * leaves with the expected Chinese. Many cases pair a word of the site with the same kind of word
 * used as a name, where only the surrounding markup or the address tells them apart. Later tests
 * act on the page after it has been translated: they send a form, replace a notice and click a
 * link. Since such work happens some time after the change, they poll for the outcome.
 */
import { expect, test } from 'vitest';
import { answer, openPage, requestsTo } from '../../harness/index.ts';
import { openPageWith, textOf } from './page-with.ts';

test('texts are looked up by what they say and where they stand', async () => {
  // The place decides as much as the word. In a tag index "Explicit" becomes 限制级 but "May" stays;
  // behind a fandom_id link "Movies" stays, while "Original Work" and, with a page number, "Next
  // →" are translated. The word "constructor" is there because plain JavaScript objects inherit a
  // property of that name, which a careless lookup would find.
  const texts: [markup: string, text: string][] = [
    ['<p>\n Works \n</p>', '作品'],
    ['<p>Explicit, Gen (12)</p>', '限制级, 无CP (12)'],
    ['<p>12 kudos</p>', '12 个赞'],
    ['<select><option>3. Chapter 3</option></select>', '3. 第 3 章'],
    ['<p>less than a minute</p>', '不到 1 分钟前'],
    ['<p>almost 2 years</p>', '将近 2 年前'],
    [
      '<h2 class="heading">1 - 20 of 1,300 Works found in <a href="/tags/x">Tide</a></h2>',
      'Tide：1,300 篇作品，第 1 - 20 篇',
    ],
    [
      '<h2 class="heading">1 Bookmarked Item in <a href="/tags/x">Tide</a></h2>',
      'Tide：1 篇书签作品',
    ],
    ["<h4>Sorry! We couldn't save this chapter because:</h4>", '抱歉！我们无法保存，因为：'],
    ['<p>constructor</p>', 'constructor'],
    ['<p class="actions"><a href="/works/1">Cancel</a></p>', '取消'],
    ['<a class="tag" href="/tags/Other/works">Other</a>', '其她'],
    // Names can be words of the site, or hold some.
    ['<a href="/tags/x">Asagiri Gen</a>', 'Asagiri Gen'],
    ['<a class="tag" href="/tags/May/works">May</a>', 'May'],
    ['<p><a href="/users/May">May</a></p>', 'May'],
    ['<h4 class="byline"><a href="/users/Gen">Gen</a></h4>', 'Gen'],
    ['<h5 class="byline"><a href="/users/x/pseuds/June/bookmarks">June</a></h5>', 'June'],
    ['<p><a href="/works/1">Sunday</a></p>', 'Sunday'],
    ['<p><a href="https://archiveofourown.org/works/1">Sunday</a></p>', 'Sunday'],
    ['<ul><li><a href="/collections/x/works/1">Gifts</a></li></ul>', 'Gifts'],
    ['<h4 class="heading">by x for <a href="/users/June/gifts">June</a></h4>', 'by x for June'],
    ['<div class="tag home"><div class="header"><h2>April</h2></div></div>', 'April'],
    ['<h4><span>May</span><span class="role"> (Guest)</span></h4>', 'May (访客)'],
    ['<h2 class="title heading">Gifts for Everyone</h2>', 'Gifts for Everyone'],
    ['<h2 class="collections"> June </h2>', 'June'],
    ['<ol class="tags index"><li>May</li></ol>', 'May'],
    ['<ol class="tags index"><li>Explicit</li></ol>', '限制级'],
    ['<ul><li class="added tag">Translation</li></ul>', 'Translation'],
    ['<h3>Works inspired by Gen</h3>', '受 Gen 启发的作品'],
    ['<ul><li><a href="/users/x/works?fandom_id=1">Movies</a></li></ul>', 'Movies'],
    ['<ul><li><a href="/users/x/works?fandom_id=1">Original Work</a></li></ul>', '原创作品'],
    ['<ol><li><a href="/users/x/works?fandom_id=1&page=2">Next →</a></li></ol>', '下一页 →'],
    ['<blockquote class="userstuff"><p>Works</p></blockquote>', 'Works'],
  ];
  // All rows share one page. Each gets its own section, so the n-th section answers to the n-th
  // row, and no row may contain a section itself.
  const page = await openPageWith(texts.map(([markup]) => `<section>${markup}</section>`).join(''));
  const shown = await page.$$eval('section', (sections) =>
    sections.map(({ textContent }) => textContent.trim()),
  );
  expect(shown).toEqual(texts.map(([, text]) => text));
});

// Within each row something is translated and something beside it is not: the heading "Tags"
// becomes 标签 but stays English in the user's text, and "None" becomes 无 where a moderator's name
// would stand.
test.each([
  {
    path: '/admin_posts',
    markup: `<h3>Tags</h3><select id="tag"><option>Search</option></select>
      <div class="userstuff"><h3>Tags</h3><p>See <a href="/faq">this</a>.</p></div>`,
    text: '标签Search TagsSee this.',
  },
  {
    path: '/users/June/change_username',
    markup:
      '<dl><dt>Current username</dt> <dd><p class="important informational">June</p></dd></dl>',
    text: '当前用户名 June',
  },
  {
    path: '/tag_sets/new',
    markup: `<ul class="mods"><li>June</li></ul> <ul class="mods"><li>None</li></ul>`,
    text: 'June 无',
  },
])('$path leaves the words and names of people alone', async ({ path, markup, text }) => {
  const page = await openPageWith(markup, path);
  expect(await textOf(page, '#main')).toBe(text);
});

test('what was searched for is repeated as it was typed', async () => {
  // The comma is part of the title that was searched for, so the "June," in the heading has to
  // keep it, although a comma also separates the parts of that sentence.
  const page = await openPageWith(
    `<h2 class="heading">Search Results</h2>
    <h4 class="heading">You searched for: Other title: June, Tags: Explicit</h4>`,
    '/works/search?work_search[query]=Other&work_search[title]=June,',
  );
  // "Other" comes from the query and stays, though as a tag it would be 其她. The labels around it
  // and the rating are translated.
  expect(await textOf(page, 'h4')).toBe('您搜索了：Other 标题：June, 标签：限制级');
});

test('a button shows Chinese and sends what the site gave it', async () => {
  const page = await openPageWith(
    `<form action="/sent"><input type="submit" name="commit" value="Delete"></form>`,
  );
  // For a submit button the value is both the label and what the form sends, so changing the one
  // would change the other.
  const button = 'input[type=submit]';
  expect(await page.$eval(button, (input) => (input as HTMLInputElement).value)).toBe('删除');
  answer('archiveofourown.org/sent', { body: 'Sent' });
  await page.click(button);
  // The form names no method and is sent with GET, which puts its fields into the address. The
  // request follows some time after the click, hence the poll.
  await expect
    .poll(() => requestsTo('archiveofourown.org/sent').map(({ url }) => url.search))
    .toContainEqual(expect.stringContaining('commit=Delete'));
});

test('one notice after the other is put into Chinese in the same place', async () => {
  const page = await openPageWith('<div class="flash notice"></div>');
  // The text is handed over as an argument because the callback runs in the page and can't see
  // variables of the test.
  const show = (text: string) =>
    page.$eval('.flash', (notice, content) => (notice.textContent = content), text);
  await show('You have muted the user someone.');
  await expect.poll(() => textOf(page, '.flash')).toBe('您已静音用户 someone 。');
  // The element already holds a translated sentence by now, so this checks that having been
  // rewritten once doesn't keep it from being looked at again.
  await show('Comment deleted.');
  await expect.poll(() => textOf(page, '.flash')).toBe('评论已删除。');
});

test('a link that the site listens at stays itself when its sentence is rewritten', async () => {
  // A listener belongs to the node itself. A copy of the link, or one parsed anew from markup,
  // would look the same and have lost it.
  const page = await openPageWith(
    `<div id="slot"></div><script>
      const link = Object.assign(document.createElement('a'), { href: '/users/x/readings', textContent: 'Marked for Later list' });
      link.addEventListener('click', (event) => { event.preventDefault(); document.title = 'heard'; });
      const notice = Object.assign(document.createElement('div'), { className: 'flash notice' });
      notice.append('This work was added to your ', link, '.');
      document.querySelector('#slot').append(notice);
    </script>`,
  );
  await expect.poll(() => textOf(page, '.flash')).toBe('已将此作品添加至稍后阅读列表。');
  // The listener cancels the navigation, so the title can still be read here. Without it the click
  // would lead away to the readings page.
  await page.click('.flash a');
  expect(await page.title()).toBe('heard');
});

test('giving up an assignment is not named like the default skin', async () => {
  const page = await openPage('archiveofourown.org/users/quietlantern/assignments', {
    loggedIn: true,
  });
  // The place of the button decides: inside the main part it gives up an assignment, in the footer
  // it chooses a skin.
  await expect.poll(() => textOf(page, '#main form button')).toBe('放弃任务');
  expect(await textOf(page, '#footer form button')).toBe('默认界面');
});
