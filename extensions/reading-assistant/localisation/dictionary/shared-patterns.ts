/*
 * Holds the rules that turn recurring English wording of an Archive of Our Own page into
 * Simplified Chinese, as three lists of tuples that differ in what they look at. The first tests
 * plain text, the second ignores the present text and goes by selector alone, and the third tests
 * the markup inside elements picked by a selector. A replacement is either a string with $1-style
 * groups or, where a month name or an optional part has to be worked out, a function from the
 * rewriters that receives the match and its groups. Position within a list matters wherever two
 * patterns can fit the same input, so add a narrow rule above the broad one it overlaps.
 */
import { passage } from './passage.ts';
import { writeDate, writeLastVisited, writeOpenOrClosed, writeTimestamp } from './rewriters.ts';
import type { MarkupRule, PatternRule, SelectorRule } from './types.ts';

/**
 * Most patterns are anchored at both ends, so a sentence that merely contains "3 days" stays as
 * written. Matching is case-sensitive unless a rule has the i flag, which is why "bookmarks" and
 * "Bookmarks" have separate rules. The \1 in the untitled chapter rule demands the same number
 * twice: "3. Chapter 3" becomes "3. 第 3 章", while "3. Chapter 4" is left alone. The timestamp rule
 * accepts only +0000 and hands over hours and minutes without the seconds. The "found" rule leaves
 * English behind on purpose: "20 Works found by Ann" becomes "20 Works by Ann", which an
 * h2.heading markup rule can then read.
 */
export const sharedTextPatterns: PatternRule[] = [
  [/^(\d+) kudos$/, '$1 个赞'],
  [/^(\d+) bookmark(?:s)?$/, '$1 条书签'],
  [/^(\d+) comment(?:s)?$/, '$1 条评论'],
  [/^(\d+) hit(?:s)?$/, '$1 次点击'],
  [/^(\d{2}) (Jan|Feb|Mar|Apr|May|Jun|Jul|Aug|Sep|Oct|Nov|Dec) (\d{4})$/, writeDate],
  [/^[A-Z][a-z]{2}, (\d{2}) ([A-Z][a-z]{2}) (\d{4}) (\d{2}:\d{2}):\d{2} \+0000$/, writeTimestamp],
  [/^tip: /, '提示：'],
  [/^(\S+) on (Bluesky|Tumblr)$/, '$2 上的 $1'],
  // Between the site's licence and its owner
  [/^\s*by the\s*$/, '，提供者：'],
  [/^Your work (.*) was deleted\.$/, '您的作品 $1 已被删除。'],
  [/^Unsubscribe from (.*)$/, '取消订阅 $1'],
  [/^Chapter (\d+)$/, '第 $1 章'],
  // A chapter without a title, in the menu and the index of chapters
  [/^\s*(\d+)\. Chapter \1\s*$/, '$1. 第 $1 章'],
  [/^Unreviewed Comments \((\d+)\)$/, '未审核的评论（$1）'],
  [/^(\d+) more comments? in this thread$/, '此评论串还有 $1 条评论'],
  [/^Sorry, you can only save (\d+) favorite tags\.$/, '抱歉，您最多只能收藏 $1 个标签。'],
  [/^(.+) is closed to new submissions\.$/, '$1 不再接受新的提交。'],
  [/^The collection (.+) is not currently open\.$/, '合集 $1 目前未开放。'],
  [/^You are now listed as a co-creator on (.+)\.$/, '您现在已是 $1 的共同创作者。'],
  [/^You last changed your username on (.+)\.$/, '您上次更改用户名的时间为 $1。'],
  [/^(\d+) Bookmarks?$/, '$1 条书签'],
  [/^Read (\d+) Comments?$/, '阅读 $1 条评论'],
  [/^Request (\d+)$/, '请求 $1'],
  [/^Offer (\d+)$/, '提供 $1'],
  [/^Works translated by (.+)$/i, '$1 翻译的作品'],
  [/^Works that inspired (.+)$/, '启发了 $1 的作品'],
  [/^Works inspired by (.+)$/, '受 $1 启发的作品'],
  [/^Translations of (.+)'s works$/i, '$1 作品的译文'],
  [/^You have successfully unsubscribed from (.+)\.$/, '您已成功取消对 $1 的订阅。'],
  [/\[archived by\s*$/, '[存档者：'],
  // The site has a form for many things; those that readers fill in most have entries of their own.
  [/^Sorry! We couldn't save this [\w ]+ because:$/, '抱歉！我们无法保存，因为：'],
  // Only after a search within the list; the rules for headings know them without the word.
  [/^(\s*\d.*? (?:Works?|Bookmarks?|Bookmarked Items?)) found (by|in)\b/, '$1 $2'],
  // How long ago a comment in the inbox was written
  [/^\s*less than a minute\s*$/, '不到 1 分钟前'],
  [/^\s*(\d+) minutes?\s*$/, '$1 分钟前'],
  [/^\s*about (\d+) hours?\s*$/, '约 $1 小时前'],
  [/^\s*(\d+) days?\s*$/, '$1 天前'],
  [/^\s*about (\d+) months?\s*$/, '约 $1 个月前'],
  [/^\s*(\d+) months?\s*$/, '$1 个月前'],
  [/^\s*about (\d+) years?\s*$/, '约 $1 年前'],
  [/^\s*over (\d+) years?\s*$/, '$1 年多前'],
  [/^\s*almost (\d+) years?\s*$/, '将近 $1 年前'],
];

/**
 * These rules never check what an element says now; its whole content gives way to the text. A
 * selector must therefore be narrow enough to miss anything a user has written. The summary rule
 * shows how: it takes only a paragraph directly inside a blockquote.summary that comes right after
 * an h6, which itself comes right after a .mystery.module, so an ordinary work's summary is not
 * overwritten. The two selectors for the comment form's submit button may both hit the same input,
 * but they carry the same text, so their order has no effect.
 */
export const sharedSelectors: SelectorRule[] = [
  ['#tos_prompt button[name=commit]', '我同意并已阅读服务条款'],
  // The only summary that the site itself writes.
  ['.mystery.module + h6 + blockquote.summary > p', '这是正在进行的挑战活动的一部分，即将揭晓！'],
  ['.actions a.comment_form_placement_open', '评论'],
  ['#main .comment_error', '评论不能为空白。'],
  ['.post.comment .submit input[type=submit]', '评论'],
  ['form#new_comment .actions input[name=commit]', '评论'],
  ['#kudo_submit', '点赞'],
];

/**
 * Captured groups can hold whole links, which keeps them working after the words are rearranged.
 * Overlaps depend on order: "5 Works by Ann in Tag", with Tag a link, becomes "Tag（Ann）：5 篇作品";
 * were the plain "Works by" rule first, its group would take "Ann in Tag" as the name. Likewise
 * the byline rule for "Chapter 3 of" precedes the general "on" rule, which would consume the "on"
 * it needs. Alternatives such as "Bookmarked Items|书签作品" also accept wording already translated.
 * In the history rule, "once" leaves the count group undefined, as a missing "Marked for Later."
 * leaves the last group, so writeLastVisited must expect both.
 */
export const sharedMarkupPatterns: MarkupRule[] = [
  // Greeting
  ['h4.heading', /^\s*Hi,\s+(.+?)!\s*$/s, '您好，$1！'],
  // The site's script sets the class only when the page has loaded.
  [
    '#greeting li.dropdown > a, li.dropdown a.dropdown-toggle',
    /^\s*Hi,\s+(.+?)!\s*$/s,
    '您好，$1！',
  ],
  // User home pages
  ['li a, li span.current', /^\s*Works\s*\((\d+)\)\s*$/s, '作品（$1）'],
  ['li a, li span.current', /^\s*Drafts\s*\((\d+)\)\s*$/s, '草稿（$1）'],
  ['li a, li span.current', /^\s*Series\s*\((\d+)\)\s*$/s, '系列（$1）'],
  ['li a, li span.current', /^\s*Bookmarks\s*\((\d+)\)\s*$/s, '书签（$1）'],
  ['li a, li span.current', /^\s*Collections\s*\((\d+)\)\s*$/s, '合集（$1）'],
  ['li a, li span.current', /^\s*Subcollections\s*\((\d+)\)\s*$/s, '子合集（$1）'],
  ['li a, li span.current', /^\s*Fandoms\s*\((\d+)\)\s*$/s, '同人圈（$1）'],
  ['li a, li span.current', /^\s*Bookmarked Items\s*\((\d+)\)\s*$/s, '书签作品（$1）'],
  ['li a, li span.current', /^\s*Inbox\s*\((\d+)\)\s*$/s, '消息中心（$1）'],
  ['li a, li span.current', /^\s*Co-Creator Requests\s*\((\d+)\)\s*$/s, '共同创作请求（$1）'],
  ['li a, li span.current', /^\s*Sign-ups\s*\((\d+)\)\s*$/s, '报名挑战（$1）'],
  ['li a, li span.current', /^\s*Assignments\s*\((\d+)\)\s*$/s, '任务中心（$1）'],
  ['li a, li span.current', /^\s*Claims\s*\((\d+)\)\s*$/s, '我的认领（$1）'],
  ['li a, li span.current', /^\s*Related Works\s*\((\d+)\)\s*$/s, '相关作品（$1）'],
  ['li a, li span.current', /^\s*Gifts\s*\((\d+)\)\s*$/s, '接收赠文（$1）'],
  ['li a, li span.current', /^\s*Challenge Sign-ups\s*$/s, '挑战活动报名'],
  ['li a, li span.current', /^\s*Gifts\s*$/s, '接收赠文'],
  ['a', /^\s*Unsubscribe from (.+?)\s*$/s, '取消订阅 $1'],
  ['h2.heading', /^\s*Works by\s+(.+?)\s*$/s, '$1 的作品'],
  ['h2.heading', /^\s*Series by\s+(.+?)\s*$/s, '$1 的系列'],
  ['h2.heading', /^\s*Bookmarks by\s+(.+?)\s*$/s, '$1 的书签'],
  ['h2.heading', /^\s*Collections by\s+(.+?)\s*$/s, '$1 的合集'],
  ['h2.heading', /^\s*Gifts for\s+(.+?)\s*$/s, '$1 收到的赠文'],
  ['h2.heading', /^\s*(.+?)'s Related Works\s*$/s, '$1 的相关作品'],
  ['h2.heading', /^\s*(.+?)'s Collections\s*$/s, '$1 的合集'],
  ['h2.heading', /^\s*Challenge Sign-ups for\s+(.+?)\s*$/s, '$1 参加的挑战'],
  [
    'h2.heading',
    /^\s*(\d+)\s+Works?\s+by\s+(.+?)\s+in\s+(<a[^>]+>.+?<\/a>)\s*$/s,
    '$3（$2）：$1 篇作品',
  ],
  [
    'h2.heading',
    /^\s*(\d+)\s*-\s*(\d+)\s+of\s+([0-9,]+)\s+Works?\s+by\s+(.+?)\s+in\s+(<a[^>]+>.+?<\/a>)\s*$/s,
    '$5（$4）：$3 篇作品，第 $1 - $2 篇',
  ],
  [
    'h2.heading',
    /^\s*(\d+)\s*-\s*(\d+)\s+of\s+([0-9,]+)\s+Works?\s+in\s+(<a[^>]+>.+?<\/a>)\s*$/s,
    '$4：$3 篇作品，第 $1 - $2 篇',
  ],
  [
    'h2.heading',
    /^\s*(\d+)\s*-\s*(\d+)\s+of\s+([0-9,]+)\s+Works?\s+by\s+(.+?)\s*$/s,
    '$4：$3 篇作品，第 $1 - $2 篇',
  ],
  [
    'h2.heading',
    /^\s*(\d+)\s*-\s*(\d+)\s+of\s+([0-9,]+)\s+Series\s+by\s+(.+?)\s*$/s,
    '$4：$3 个系列，第 $1 - $2 个',
  ],
  [
    'h2.heading',
    /^\s*(\d+)\s*-\s*(\d+)\s+of\s+([0-9,]+)\s+Bookmarks?\s+by\s+(.+?)\s*$/s,
    '$4：$3 条书签，第 $1 - $2 条',
  ],
  ['h2.heading', /^\s*(\d+)\s+Works?\s+by\s+(.+?)\s*$/s, '$2：$1 篇作品'],
  ['h2.heading', /^\s*(\d+)\s+Series\s+by\s+(.+?)\s*$/s, '$2：$1 个系列'],
  ['h2.heading', /^\s*(\d+)\s+Bookmarks?\s+by\s+(.+?)\s*$/s, '$2：$1 条书签'],
  ['h2.heading', /^\s*(\d+)\s+Collections?\s+by\s+(.+?)\s*$/s, '$2：$1 个合集'],
  ['h2.heading', /^\s*(\d+)\s+Unposted\s+Drafts?\s*$/s, '未发布的草稿：$1'],
  // Browsing and listings
  [
    'p',
    /^\s*These are some of the latest works posted to the Archive\. To find more works, <a href="\/media">choose a fandom<\/a> or <a href="\/works\/search">try our advanced search<\/a>\.\s*(?:<!--.*?-->)?\s*$/s,
    '这里展示了一些最新发布的作品。若要查看更多作品，请<a href="/media">选择一个同人圈</a>或<a href="/works/search">尝试高级搜索</a>。',
  ],
  [
    'p',
    /^\s*These are some of the latest bookmarks created on the Archive\. To find more bookmarks,\s*<a href="\/media">choose a fandom<\/a>\s*or\s*<a href="\/bookmarks\/search">try our advanced search<\/a>\.\s*(?:<!--.*?-->)?\s*$/s,
    '这里展示了一些最新创建的书签。若要查看更多书签，请<a href="/media">选择一个同人圈</a>或<a href="/bookmarks/search">尝试高级搜索</a>。',
  ],
  [
    'p',
    /^\s*These are some of the most popular tags used on the Archive\. To find more tags,\s*<a href="\/tags\/search">try our tag search<\/a>\.\s*$/s,
    '这里展示了 Archive 中一些最热门的标签。若要查找更多标签，请<a href="/tags/search">尝试标签搜索</a>。',
  ],
  [
    'h2.heading',
    /^\s*Chapter Index for\s+(<a href="\/works\/\d+">.+?<\/a>)\s+by\s+(<a rel="author" href="\/users\/.+?">.+?<\/a>)\s*$/s,
    '章节索引：$1 by $2',
  ],
  ['p', /^\s*<strong>([\d,]+)\s+Found<\/strong>\s*$/, '找到 $1 条结果'],
  ['h2.heading', /^\s*([\d,]+)\s+Works?\s+in\s+(<a[^>]+>.+?<\/a>)\s*$/s, '$2：$1 篇作品'],
  ['dd.expandable dl.range dt label', /^From$/s, '从'],
  ['dd.expandable dl.range dt label', /^To$/s, '到'],
  [
    'label[for*="_work_search_category_ids_"] span:last-of-type',
    /^(Other)(\s*\(\d+\))$/s,
    '其她$2',
  ],
  [
    'label[for*="_bookmark_search_category_ids_"] span:last-of-type',
    /^(Other)(\s*\(\d+\))$/s,
    '其她$2',
  ],
  [
    'h2.heading',
    /^\s*(\d+)\s*-\s*(\d+)\s*of\s*([0-9,]+)\s*Bookmarks by\s*(.+)\s*$/s,
    '$4：$3 条书签，第 $1 - $2 条',
  ],
  [
    'h2.heading',
    /^\s*(\d+)\s*-\s*(\d+)\s+of\s+([0-9,]+)\s+(?:Bookmarked Items|书签作品) in\s+(<a[^>]+>.+?<\/a>)\s*$/s,
    '$4：$3 篇书签作品，第 $1 - $2 篇',
  ],
  [
    'h2.heading',
    /^\s*([\d,]+)\s+(?:Bookmarked Items?|书签作品) in\s+(<a[^>]+>.+?<\/a>)\s*$/s,
    '$2：$1 篇书签作品',
  ],
  ['h5.byline.heading', /^\s*Bookmarked by\s*(<a .*?<\/a>)/s, '创建者：$1'],
  ['li', /^\s*Part (<strong>\d+<\/strong>) of (<a .*?<\/a>)/, '$2 第 $1 部分'],
  ['h2.heading', /^New bookmark for (<a href="\/works\/\d+">.*?<\/a>)/, '为 $1 创建新书签'],
  ['h5.heading a', /^(\d+)\s+works?$/s, '$1 篇作品'],
  ['h5.heading a', /^(\d+)\s+recs?$/s, '$1 条推荐'],
  ['h2.heading', /^\s*Items\s+by\s+(.+?)\s+in\s+Collections\s*$/s, '$1 在合集中的作品'],
  ['dd a', /^([\d,]+)\s+works?$/s, '$1 篇作品'],
  ['h2.heading', /^\s*([\d,]+)\s+Works?\s*$/s, '$1 篇作品'],
  ['h2.heading', /^\s*([\d,]+)\s+Collections?\s*$/s, '$1 个合集'],
  ['dt', /(<\/a>)\s*\(Work\)\s+by\s*(<a\s+rel="author".*?>.*?<\/a>|[^<]+)/s, '$1（作品）by $2'],
  ['dt', /(<\/a>)\s*\(Series\)\s+by\s*(<a\s+rel="author".*)/s, '$1（系列）by $2'],
  [
    'h4.heading',
    /<img alt="\(Restricted\)" title="Restricted" src="\/images\/lockblue\.png"[^>]*>/g,
    '<img alt="(访问受限)" title="访问受限" src="/images/lockblue.png" width="15" height="15">',
  ],
  [
    'li.pseud ul a[href$="/pseuds"], li.pseud ul span.current',
    /^\s*All Pseuds\s*\((\d+)\)\s*$/s,
    '所有笔名 ($1)',
  ],
  // Profile and account settings
  ['p.character_counter', /(<span[^>]*>\d+<\/span>)\s*characters left/g, '剩余 $1 字符'],
  ['p#password-field-description', /^\s*6 to 40 characters\s*$/, '6 到 40 字符'],
  [
    'p.notice',
    /Any personal information you post on your public AO3 profile[\s\S]*?<a href="\/privacy">(?:Privacy Policy|隐私政策)<\/a>[\s\S]*?\./s,
    '您在公开的 AO3 个人资料中发布的任何个人信息都可被公众访问。要了解您使用本站时 AO3 如何处理数据，请参阅我们的<a href="/privacy">隐私政策</a>。',
  ],
  [
    'div.caution.notice',
    /<p>\s*<strong>Please use this feature with caution\.<\/strong>[\s\S]*?<\/p>/s,
    '<p><strong>请谨慎使用此功能。</strong>用户名每 7 天仅能更改一次。</p>',
  ],
  [
    'div.notice',
    /Changing your email will send a request for confirmation[\s\S]*?will <strong>invalidate any pending email change requests<\/strong>\./s,
    '更改邮箱后，系统将向您的新邮箱地址发送确认请求，并向您当前的邮箱地址发送通知。您必须使用确认邮件中的链接才能完成更改。再次提交更改请求将<strong>使任何待处理的邮箱更改请求失效</strong>。',
  ],
  [
    'p.footnote',
    /You cannot change the pseud that matches your username\. However, you can <a href="([^"]*change_username[^"]*)">change your username<\/a> instead\./g,
    '无法修改与用户名相同的笔名。如需修改，请<a href="$1">更改您的用户名</a>。',
  ],
  ['h2.heading', /^Pseuds for (.+)$/, '$1 的笔名'],
  [
    'div.caution.notice p:last-child',
    /For information on how changing your username will affect your account.*?contact Support.*?\./s,
    '如需了解更改用户名对您帐户的影响，请查阅帮助页面或联系支持团队。',
  ],
  [
    'p.note',
    /If that is not what you want.*?<a href="([^"]*)">create a new Pseud<\/a> instead\./s,
    '如果您不想更改用户名，也可以<a href="$1">创建一个新的笔名</a>。',
  ],
  [
    'p.footnote',
    /3 to 40 characters.*?underscore.*?\)/s,
    '3 至 40 个字符（仅限 A–Z、a–z、_、0–9），禁止使用空格，且不能以下划线开头或结尾',
  ],
  [
    'div.caution.notice p',
    /For information on how changing your username will affect your account[\s\S]*?<a href="\/support">[^<]*<\/a>[.。]?/s,
    '如需了解更改用户名对您帐户的影响，请查阅帮助页面或<a href="/support">联系支持团队</a>。',
  ],
  [
    'div.flash.notice',
    passage('Your password has been changed. To protect your account,', 'with your new password.'),
    '您的密码已更改。为保护您的帐户，您已在所有设备上退出登录。请使用新密码登录。',
  ],
  // Works
  [
    'h4.byline',
    /(<\/(?:a|span)>)\s+on\s+(<a href="[^"]+\/comments\/\d+">)Chapter (\d+) of (.+?)(<\/a>)/s,
    '$1 评论了 $2$4 第 $3 章$5',
  ],
  ['h4.byline', /(<\/(?:a|span)>)\s+on\s+(<a href="[^"]+\/comments\/\d+">)/, '$1 评论了 $2'],
  ['dt.landmark', /^\s*Note:\s*$/, '注意：'],
  ['span.parent', /^\s*on\s+(<a[^>]+>)Chapter\s+(\d+)(<\/a>)\s*$/is, '：$1第 $2 章$3'],
  [
    'span.parent',
    /^\s*on\s+(<a[^>]+>)Chapter\s+(\d+)\s+of\s+(\d+)(<\/a>)\s*$/is,
    '：$1第 $2 章 / 共 $3 章$4',
  ],
  [
    'h3.heading',
    /^\s*(\d+)\s*-\s*(\d+)\s+of\s+([0-9,]+)\s+Collections\s*$/s,
    '$3 个合集，第 $1 - $2 个',
  ],
  ['p.type', /^\s*\((Open|Closed)(.*)\)\s*$/s, writeOpenOrClosed],
  ['h2.heading', /^\s*Collections including\s+(.+?)\s*$/s, '包含 $1 的合集'],
  ['h3.heading', /^\s*(\d+)\s+Collections?\s*$/s, '$1 个合集'],
  // Bookmarks
  [
    'h4.heading',
    /^\s*<span class="byline">\s*(.+?),\s*(<input[^>]+>)\s*<\/span>\s*save a bookmark!\s*$/s,
    '保存书签（<span class="byline">$1$2</span>）',
  ],
  ['div.flash.notice', /^Added to collection\(s\):\s+(.*)\.$/s, '已添加到合集：$1 。'],
  [
    'p.note',
    /^\s*Copy and paste the following code to link back to this work \((<kbd>CTRL A<\/kbd>\/<kbd>CMD A<\/kbd>) will select all\), or use the Tweet or Tumblr links to share the work on your Twitter or Tumblr account\.\s*$/s,
    '请复制以下代码以添加指向此作品的链接（按 $1 可全选），或使用 Tweet / Tumblr 链接在您的 Twitter / Tumblr 账户上分享此作品。',
  ],
  ['h2.heading', /^\s*([\d,]+)\s+Bookmarks?\s*$/s, '$1 条书签'],
  [
    'h2.heading',
    /^\s*(\d+)\s*-\s*(\d+)\s+of\s+([0-9,]+)\s+Bookmarks?\s*$/s,
    '$3 条书签，第 $1 - $2 条',
  ],
  ['h6.landmark.heading', /^Bookmarker's Notes$/, '书签创建者的注释'],
  ['h4.heading', /^Mystery Work$/, '神秘作品'],
  ['h5.heading', /^Part of (<a href="\/collections\/.*?">.+?<\/a>)$/, '属于合集：$1'],
  [
    'p.notes',
    /^\s*Looking for prompts you claimed in a prompt meme\? Try\s+(<a [^>]+>)[^<]+(<\/a>)\.?\s*$/s,
    '想查看您在“接梗挑战”中认领的同人梗？请前往$1我的认领$2。',
  ],
  [
    'p.notes',
    /^\s*Looking for assignments you were given for a gift exchange\? Try\s+(<a [^>]+>)[^<]+(<\/a>)\.?\s*$/is,
    '想查看您在赠文交换活动中被分配的任务？请前往$1任务中心$2。',
  ],
  ['h4.heading a', /^Bookmark for (.*)$/, '书签：$1'],
  ['h5.heading', /^\s*in\s+(<span class="collection">.*?<\/span>)\s*$/s, '$1'],
  // Skins
  [
    'div.flash.notice',
    /^The skin (.+) has been set\. This will last for your current session\.$/s,
    '$1 界面已启用，此设置将在当前会话期间持续生效。',
  ],
  ['h2.heading', /^\s*(.+?)\s+skin by\s+(.+?)\s*$/s, '$1 界面，提供者：$2'],
  [
    'p.notes',
    /^\s*Can be overridden by custom\s+(<abbr [^>]+>[^<]+<\/abbr>)\.\s*$/,
    '可被自定义 $1 覆盖。',
  ],
  // Pseuds
  [
    'dd',
    /<ul class="notes">\s*<li>You can have one icon for each pseud\.<\/li>\s*<li>Icons can be in png, jpeg or gif form\.<\/li>\s*<li>Icons should be sized 100x100 pixels for best results\.<\/li>\s*<\/ul>/,
    '<ul class="notes"><li>每个笔名可设置一个头像。</li><li>头像格式支持 PNG、JPEG 和 GIF。</li><li>建议头像尺寸为 100×100 像素以获得最佳效果。</li></ul>',
  ],
  // Orphaning works
  ['h2.heading', /^\s*Orphan All Works by (.*?)\s*$/s, '匿名化 $1 的所有作品'],
  [
    'p.caution.notice',
    /^\s*Orphaning all works by (.*?) will\s*<strong>permanently<\/strong>\s*remove the pseud \1 from the following work\(s\), their chapters, associated series, and any feedback replies you may have left on them\.\s*$/s,
    '匿名化 $1 的所有作品将从以下作品、其章节、关联系列以及您可能留下的任何反馈回复中<strong>永久</strong>移除笔名 $1 。',
  ],
  [
    'p.caution.notice',
    passage('Unless another one of your pseuds is listed', 'edit or delete them.</strong>'),
    '除非您的另一个笔名是以下作品的创作者，否则匿名化会将这些作品从您的帐户中移除，并重新关联到专门创建的 orphan_account（匿名帐户）。请注意，此操作是<strong>永久且不可撤销的</strong>。<strong>您将失去对这些作品的控制权，包括编辑或删除它们的能力。</strong>',
  ],
  // Blocking and muting
  ['h2.heading', /^Mute (.*)$/s, '静音 $1'],
  [
    'div.caution.notice',
    /^\s*<p>\s*Are you sure you want to <strong>mute<\/strong> ([^<]+)\?\s*Muting a user:.*?<a href="([^"]+)">your Blocked Users page<\/a>.*?<a href="([^"]+)">instructions for reverting to the default site skin<\/a>.*$/s,
    '<p>您确定要静音 <strong>$1</strong> 吗？静音用户后：</p>' +
      '<ul><li>该用户的作品、系列、书签和评论将对您完全隐藏，不会留下空白、占位文字或其她痕迹</li></ul>' +
      '<p>静音用户不会：</p>' +
      '<ul><li>阻止您收到该用户的评论邮件或订阅邮件</li><li>对其她人隐藏该用户的内容</li></ul>' +
      '<p>要阻止用户与您互动，请访问<a href="$2">已屏蔽用户页面</a>。</p>' +
      '<p>如果您未使用默认站点界面，静音功能可能无法正常工作。请参阅<a href="$3">如何恢复默认站点界面</a>。</p>',
  ],
  ['div.flash.notice', /^You have muted the user ([^<]+)\.$/s, '您已静音用户 $1 。'],
  ['h2.heading', /^Block (.*)$/s, '屏蔽 $1'],
  [
    'div.caution.notice',
    /^\s*<p>\s*Are you sure you want to <strong>block<\/strong> ([^<]+)\?\s*Blocking a user prevents them from:.*?<a href="([^"]+)">your Muted Users page<\/a>.*$/s,
    '<p>您确定要屏蔽 <strong>$1</strong> 吗？屏蔽用户后，她们将无法：</p>' +
      '<ul><li>在您的作品上评论或点赞</li><li>在站点任何位置回复您的评论</li><li>在挑战活动任务和已认领的同人梗之外向您赠送作品</li></ul>' +
      '<p>屏蔽用户不会：</p>' +
      '<ul><li>对您隐藏她们的作品或书签</li><li>删除或隐藏她们之前在您作品上留下的评论；您可以逐条删除这些评论</li><li>隐藏她们在站点其她位置的评论</li></ul>' +
      '<p>要对您隐藏用户的内容，请访问<a href="$2">已静音用户页面</a>。</p>',
  ],
  [
    'p.actions',
    /<a href="([^"]+)">Cancel<\/a>\s*<input type="submit" name="commit" value="Yes, Block User">/s,
    '<a href="$1">取消</a> <input type="submit" name="commit" value="是的，屏蔽用户">',
  ],
  ['div.flash.notice', /^You have blocked the user ([^<]+)\.$/s, '您已屏蔽用户 $1 。'],
  ['h2.heading', /^Unblock (.*)$/s, '取消屏蔽 $1'],
  [
    'div.caution.notice',
    /^\s*<p>\s*Are you sure you want to <strong>unblock<\/strong> ([^<]+)\?\s*Unblocking a user allows them to resume:.*$/s,
    '<p>您确定要取消屏蔽 <strong>$1</strong> 吗？取消屏蔽后对方将恢复以下权限：</p>' +
      '<ul><li>在您的作品上评论或点赞</li><li>在站点任何位置回复您的评论</li><li>在挑战活动任务和已认领的同人梗之外向您赠送作品</li></ul>',
  ],
  ['div.flash.notice', /^You have unblocked the user ([^<]+)\.$/s, '您已取消屏蔽用户 $1 。'],
  ['h2.heading', /^Unmute (.*)$/s, '取消静音 $1'],
  [
    'div.caution.notice',
    /^\s*<p>\s*Are you sure you want to <strong>unmute<\/strong> ([^<]+)\?\s*Unmuting a user allows you to:\s*<\/p>[\s\S]*?<ul>\s*<li>see their works, series, bookmarks, and comments on the site<\/li>\s*<\/ul>\s*$/s,
    '<p>您确定要取消静音 <strong>$1</strong> 吗？取消静音后，您将可以：</p><ul><li>在站点上查看她们的作品、系列、书签和评论</li></ul>',
  ],
  ['div.flash.notice', /^You have unmuted the user ([^<]+)\.$/s, '您已取消静音用户 $1 。'],
  // History
  [
    'h4.viewed.heading',
    /^\s*<span>Last visited:<\/span>\s*(\d{1,2})\s+(Jan|Feb|Mar|Apr|May|Jun|Jul|Aug|Sep|Oct|Nov|Dec)\s+(\d{4})\s+\((.*?)\)\s+Visited\s+(once|(\d+)\s+times)(?:\s+\((Marked for Later\.)\))?\s*$/s,
    writeLastVisited,
  ],
];
