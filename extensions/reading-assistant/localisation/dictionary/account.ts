/*
 * Holds the Chinese wording for the pages of a reader's account, as data without any logic. Each
 * export is the dictionary of one kind of page, and apart from users_common they bear the names of
 * page types that detectPageType can return, so a name has to change in both places. Fixed texts
 * are listed as pairs, while texts with numbers or links have a pattern whose groups carry the
 * changing parts into the translation as $1, $2 and so on.
 */
import type { PageDictionary } from './types.ts';

/**
 * The groups in the pattern below catch the whole attribute, not just the address: $1 is
 * href="/works/new", so "<a $1>" becomes a complete link. The s flag lets the dots run across line
 * breaks in the markup.
 */
export const profile: PageDictionary = {
  static: {
    'User Profile': '用户简介',
    'My Pseud': '我的笔名',
    'Pseuds': '笔名',
    'Joined': '加入于',
    'Bio': '简介',
    'Dismiss permanently': '不再显示',
    'Hide first login help banner': '隐藏首次登录帮助横幅',
    '×': '×',
  },
  innerHTML_regexp: [
    [
      'p.alt.message',
      /^\s*You don't have anything posted under this name yet\..*?<a (href="\/works\/new")>[^<]*<\/a>.*?<a (href="\/external_works\/new")>[^<]*<\/a>\s*\?\s*$/s,
      '您还没有以这个笔名发布任何作品。您想要<a $1>发布新作品</a>或者创建<a $2>一个新的书签</a>吗？',
    ],
  ],
};

export const users_common: PageDictionary = {
  static: {
    Profile: '个人资料',
  },
};

/**
 * The pattern for the missing invitations has no groups, so the link's address is written out in
 * both the pattern and the replacement, and the two have to be changed together.
 */
export const users_invitations: PageDictionary = {
  flexible: {
    'Unsent': '未发送',
    'Sent But Unused': '已发送但未使用',
    'Used': '已使用',
  },
  static: {
    'Invite a friend': '邀请朋友',
    'Invitations': '邀请',
    'Manage Invitations': '管理邀请',
    'Request Invitations': '获取邀请',
    'Your Invitations': '您的邀请',
    'Manage:': '管理：',
    'All': '全部',
  },
  innerHTML_regexp: [
    [
      'div.module p',
      /Sorry, you have no unsent invitations right now\. <a href="\/user_invite_requests\/new">Request invitations<\/a>/s,
      '抱歉，您当前没有未发送的邀请。<a href="/user_invite_requests/new">获取邀请</a>',
    ],
  ],
};

/**
 * Both patterns are for the same selector and are told apart by their first sentence, "You can
 * block" or "You can mute", so a notice fits at most one. They span the notice from start to end,
 * and the lists in the replacement are fixed wording: only the limit ($1) and the links ($2, $3)
 * come from the page. The link in $2 contains the user's name, which is why it is caught and not
 * written out.
 */
export const users_block_mute_list: PageDictionary = {
  static: {
    'Blocked Users': '已屏蔽的用户',
    'Muted Users': '已静音的用户',
    'Block a user': '屏蔽用户',
    'Mute a user': '静音用户',
    'Block': '屏蔽',
    'Mute': '静音',
    'Unblock': '取消屏蔽',
    'Unmute': '取消静音',
    'You have not muted any users.': '您尚未静音任何用户。',
    'You have not blocked any users.': '您尚未屏蔽任何用户。',
  },
  innerHTML_regexp: [
    [
      'div.notice',
      /^\s*<p>\s*You can block up to ([\d,]+) users\..*?<a href="(\/users\/[^/"]+\/muted\/users)">your Muted Users page<\/a>.*$/s,
      '<p>您最多可以屏蔽 $1 位用户。屏蔽用户后，她们将无法：</p>' +
        '<ul><li>在您的作品上评论或点赞</li><li>在站点任何位置回复您的评论</li><li>在挑战活动任务和已认领的同人梗之外向您赠送作品</li></ul>' +
        '<p>屏蔽用户不会：</p>' +
        '<ul><li>对您隐藏她们的作品或书签</li><li>删除或隐藏她们之前在您作品上留下的评论；您可以逐条删除这些评论</li><li>隐藏她们在站点其她位置的评论</li></ul>' +
        '<p>要对您隐藏用户的内容，请访问<a href="$2">已静音用户页面</a>。</p>',
    ],
    [
      'div.notice',
      /^\s*<p>\s*You can mute up to ([\d,]+) users\..*?<a href="(\/users\/[^/"]+\/blocked\/users)">your Blocked Users page<\/a>.*?<a href="(\/faq\/skins-and-archive-interface#restoresiteskin)">instructions for reverting to the default site skin<\/a>.*$/s,
      '<p>您最多可以静音 $1 位用户。静音用户后：</p>' +
        '<ul><li>该用户的作品、系列、书签和评论将对您完全隐藏，不会留下空白、占位文字或其她痕迹</li></ul>' +
        '<p>静音用户不会：</p>' +
        '<ul><li>阻止您收到该用户的评论邮件或订阅邮件</li><li>对其她人隐藏该用户的内容</li></ul>' +
        '<p>要阻止用户与您互动，请访问<a href="$2">已屏蔽用户页面</a>。</p>' +
        '<p>如果您未使用默认站点界面，静音功能可能无法正常工作。请参阅<a href="$3">如何恢复默认站点界面</a>。</p>',
    ],
  ],
};

export const preferences: PageDictionary = {
  static: {
    'Edit My Preferences': '编辑我的偏好设置',
    'Privacy': '隐私',
    'Interface': '界面',
    'Work Display': '作品显示',
    'Site Skins': '站点界面',
    'When I post a work, credit me as:': '发布作品时，将我署名为：',
    'Show': '显示',
    'Hide': '隐藏',
    'Turn on Creator Styles': '启用创作者界面样式',
    'Update': '确定',
  },
};

export const users_signups: PageDictionary = {
  static: {
    'Challenge Sign-ups': '挑战活动报名',
    'As': '报名身份：',
  },
};

/**
 * Tied to the button by the end of its form's address, not by its label.
 */
export const users_assignments: PageDictionary = {
  // Elsewhere the same word means the default skin.
  selector: [['form[action$="/default"] button', '放弃任务']],
};

/**
 * The colon is part of the key: "Subscriptions:" and "Subscriptions" have different translations,
 * so neither can stand for the other. In the pattern, "(1,234 words)" becomes "（1,234 字）", with
 * the number kept as the site wrote it.
 */
export const users_stats: PageDictionary = {
  static: {
    'Navigation and Sorting': '导航与排序',
    'Stats': '数据统计',
    'All Years': '所有年份',
    'Totals': '总计',
    'User Subscriptions:': '用户订阅:',
    'Comment Threads:': '评论串:',
    'Subscriptions:': '作品订阅:',
    'View Sorting and Actions': '查看排序与操作',
    'Fandoms View': '同人圈视图',
    'Flat View': '平铺视图',
    'Listing Statistics': '统计列表',
    'A chart.': '图表',
    'Comment Threads': '评论串',
    'Subscriptions': '订阅列表',
  },
  innerHTML_regexp: [['span.words', /^\(([\d,]+)\s+words\)$/s, '（$1 字）']],
};

/**
 * The plain pair covers the bare heading, the pattern the one with counts: "My Inbox (12 comments,
 * 3 unread)" becomes "收件箱：12 条评论, 3 条未读". The optional s admits a single comment.
 */
export const users_inbox: PageDictionary = {
  static: {
    'My Inbox': '收件箱',
  },
  regexp: [[/^My Inbox \((\d+) comment(?:s)?, (\d+) unread\)$/, '收件箱：$1 条评论, $2 条未读']],
};

export const session_login: PageDictionary = {
  static: {
    'Log In': '用户登录',
    'Password': '密码',
    'Remember Me': '记住我',
    'Forgot password?': '忘记密码?',
    "It seems you're using an ad blocker.": '您似乎正在使用广告拦截器。',
  },
};

export const session_logout: PageDictionary = {
  static: {
    'You have been logged out.': '您已退出登录。',
    'Log back in?': '重新登录？',
  },
};

/**
 * Empty, like several below: the page type has a dictionary but adds no wording of its own here.
 */
export const users_settings: PageDictionary = {};

export const users_works_index: PageDictionary = {};

export const users_drafts_index: PageDictionary = {};

export const users_series_index: PageDictionary = {};

export const users_bookmarks_index: PageDictionary = {};

export const users_collections_index: PageDictionary = {};

/**
 * These labels can be listed whole because the titles in them are fixed; a label with the title of
 * a particular work matches none of them.
 */
export const users_subscriptions_index: PageDictionary = {
  static: {
    'Mystery Work (Work)': '神秘作品（作品）',
    'Unsubscribe from Mystery Work': '取消订阅神秘作品',
    'Unsubscribe from Deleted item': '取消订阅已删除的内容',
  },
};

/**
 * Each group takes a complete link, so addresses and link texts pass into the translation
 * unchanged. The pattern spans the whole cell, and a cell with anything besides the two links and
 * their words does not match.
 */
export const users_related_works_index: PageDictionary = {
  innerHTML_regexp: [
    ['td', /^\s*From\s+(<a [^>]+>[^<]+<\/a>)\s+to\s+(<a [^>]+>[^<]+<\/a>)\s*$/, '从 $1 译为 $2'],
  ],
};

export const users_gifts_index: PageDictionary = {};
