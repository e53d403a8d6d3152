/*
 * Translates the introduction on the front page part by part: heading, figures, the line about the
 * parent organisation, and the box about accounts. Each part is looked up by itself, so one that
 * is absent does not hold up the others. The mark is set last and ends later runs early.
 */
import { isLocalised, markLocalised } from '../localised-mark.ts';
import { relabel, setText } from './set-text.ts';

const benefits = [
  '分享您自己的同人作品',
  '在您喜欢的作品、系列或用户更新时收到通知',
  '参与各种活动',
  '记录您已浏览以及想要稍后查看的作品',
];

/** What visitors see who are not logged in. */
export function translateFrontPageIntro(): void {
  const intro = document.querySelector('div.intro.module');
  if (!intro || isLocalised(intro)) return;
  setText(
    intro,
    'h2.heading',
    '一个由同人爱好者创建并运营、非营利且非商业的再创作同人作品库，收录同人小说、同人画作、同人视频和播客小说等作品',
  );
  const stats = intro.querySelector('p.stats');
  const counts = stats?.querySelectorAll('span.count') ?? [];
  // The figures are told apart by position alone, so with any other number of them the line stays
  // as it is. The spans themselves move into the new text: 10, 20 and 30 become 10 个同人圈, 20 名用户
  // and 30 篇作品.
  if (counts.length === 3) {
    const [fandoms, users, works] = counts;
    stats?.replaceChildren(
      '超过 ',
      fandoms!,
      ' 个同人圈 | ',
      users!,
      ' 名用户 | ',
      works!,
      ' 篇作品',
    );
  }
  const parent = intro.querySelector('p.parent');
  const organisation = parent?.querySelector('a');
  if (organisation) {
    const link = relabel(organisation, '再创作组织');
    parent?.replaceChildren('Archive of Our Own 是隶属于', link, '的一个项目。');
  }
  const account = intro.querySelector('div.account.module');
  if (account) translateAccountModule(account);
  markLocalised(intro);
}

function translateAccountModule(account: Element): void {
  setText(account, 'h4.heading', '拥有 AO3 账户，您可以：');
  const items = account.querySelectorAll('ul li');
  for (const [index, benefit] of benefits.entries()) {
    // Benefits go to list items by position. Surplus benefits are dropped, and surplus items keep
    // their text.
    if (items[index]) items[index].textContent = benefit;
  }
  for (const paragraph of account.querySelectorAll('p')) {
    if (paragraph.textContent.includes('You can join by getting an invitation')) {
      paragraph.textContent =
        '您可以通过自动邀请排队系统获取邀请并加入。我们欢迎所有同人爱好者和同人作品！';
    }
  }
  // The same place can hold the link for opening an account.
  setText(account, 'p.actions a[href^="/invite_requests"]', '获取邀请！');
}
