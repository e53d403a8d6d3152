/** Long texts, on whatever page they stand. */
import { passage } from './passage.ts';
import type { MarkupRule, PatternRule } from './types.ts';

/**
 * A row here has no selector, just a pattern and its Chinese. `passage` anchors both ends, so the
 * whole text must begin and end as given, in the same letter case. The beginning has to be long
 * enough to tell texts apart: two rows end in `count toward this limit.`, and a notice in
 * `sharedNotices` also starts with `If you've forgotten your password, we can send`. Nothing is
 * captured, so whatever stands in the middle is lost, and figures such as the 75 tags are fixed in
 * the Chinese; they need changing by hand if the site's limit changes.
 */
export const passages: PatternRule[] = [
  // Passwords
  [
    passage('If the email address you entered is currently', 'to reset your password.'),
    '如果您输入的邮箱地址当前已关联 AO3 帐户，您将收到一封说明如何重置密码的邮件。',
  ],
  [
    passage("If you've forgotten your password, we can send instructions", 'account.'),
    '如果您忘记了密码，我们可以向您发送重置说明。请告诉我们您 AO3 帐户的用户名或邮箱地址。',
  ],
  // Preferences, skins, statistics
  [
    passage('Do not allow guests to reply to my comments', 'for your works separately).'),
    '不允许访客回复我在动态和其她用户作品上的评论（您自己作品的评论设置需单独控制）',
  ],
  [
    passage('A site skin lets you change the way', 'are shown to others.'),
    '站点界面可以改变您登录后站点的呈现方式。作品界面可以改变您的作品向其她人展示的样式。 ',
  ],
  [
    passage('This form allows you to create a new', 'skin you are creating.'),
    '此表单用于创建新的站点界面或作品界面。请在“类型”列表中选择“作品界面”或“站点界面”。 ',
  ],
  [
    passage('You currently have no works posted to the', 'bookmarks of your works.'),
    '您目前还没有在 Archive 发布作品。发布作品后，您可以在此查看作品的点击、点赞、评论和书签统计。',
  ],
  [
    passage('Users can also see how many subscribers they', 'viewed or downloaded their works.'),
    '用户还可以查看自己有多少订阅者，但无法得知订阅者是谁，也无法得知谁查看或下载过自己的作品。',
  ],
  // Works
  [
    passage(
      'Tags are comma separated, 150 characters per tag. Fandom,',
      'count toward this limit.',
    ),
    '标签以逗号分隔，每个标签最多 150 字符。同人圈、关系、角色和附加标签的总数不得超过 75 个。Archive 预警、分类和分级标签不计入此限制。',
  ],
  [
    passage(
      'Please note! Fanfiction.net, Wattpad.com, and Quotev.com do',
      'imports from their sites.',
    ),
    '请注意！Fanfiction.net、Wattpad.com 和 Quotev.com 不允许从其站点导入作品。',
  ],
  [
    passage('Are you sure you want to delete this work?', 'and CANNOT BE UNDONE!'),
    '您确定要删除此作品吗？这将同时删除此作品的所有评论和点赞，且无法撤销！',
  ],
  // Collections
  [
    passage('Works and bookmarks listed here have been added', 'listed in the collection.'),
    '此处列出的作品和书签已添加到合集，但需经合集管理员批准后才会在合集中显示。',
  ],
  // Tag sets
  [
    passage('The tag set moderators might change or leave', 'your nomination was included).'),
    '标签集管理员可能会更改或略去您的提名（即使您的提名已被收录，也可能以不同的形式出现）。',
  ],
  [
    passage('Nominations are not forever!', 'have been cleaned up.'),
    '提名不会永久保留！如果您几个月后找不到自己的提名，请不要困惑：它们可能已被清理。',
  ],
  [
    passage(
      "The following characters and relationships don't seem to",
      'set up associations for them.',
    ),
    '以下角色和关系似乎未与标签集中的任何同人圈关联。您可能需要添加相应的同人圈，或为它们建立关联。',
  ],
  [
    passage('The moderators have chosen not to make the', 'while nominations are underway).'),
    '管理员已选择不公开此标签集中的标签（可能是因为提名仍在进行中）。',
  ],
  [
    passage('Tag names have to be unique. If necessary', 'used for the show.'),
    '标签名称必须是唯一的。如有必要，Archive 可能会在您的标签后添加标签类型：例如，当角色与作品同名时，角色标签会写作 “Buffy - Character”，因为 “Buffy” 已用于剧集。',
  ],
  // Bookmarks
  [
    passage(
      "Creator's Tags (comma separated, 150 characters per tag).",
      'count toward this limit.',
    ),
    '创作者的标签（以逗号分隔，每个标签最多 150 字符）。仅同人圈为必填项。同人圈、关系和角色标签的总数不得超过 75 个。分类和分级标签不计入此限制。',
  ],
  // Reports
  [
    passage('Please ensure this link leads to the page', 'the description field below.'),
    '请确保此链接指向您要举报的页面。此处仅可填写一个 URL，其她链接请填写在下方的描述字段中。',
  ],
  [
    passage('Please specify why you are contacting us and/or', '"commercial activities", etc.)'),
    '请说明您联系我们的原因，以及/或者涉及服务条款的哪一部分。（例如“骚扰”、“抄袭”、“商业活动”等。）',
  ],
  // Notices
  [
    passage('You have made too many requests', 'before trying again.'),
    '您在短时间内发出了过多请求。请稍等片刻再重试。',
  ],
  [
    passage('If you are receiving this error repeatedly,', 'fewer pages at a time.'),
    '如果您反复收到此错误，请放慢浏览速度，或减少同时加载的页面数量。',
  ],
  [
    passage('The page was responding too slowly. Please try again', 'a few minutes.'),
    '页面响应过慢。请几分钟后再重试。',
  ],
  [
    passage('This work is part of an ongoing challenge', 'You can find details here:'),
    '此作品是正在进行的挑战活动的一部分，即将揭晓！您可以在此处查看详情：',
  ],
];

/**
 * These passages are matched as markup, so tags in the beginning or end must be written exactly as
 * they stand: `<strong>` with an attribute would no longer match. The two orphaning rows share a
 * selector and are told apart by the words after `Orphaning will`. The two `log in now.` rows
 * begin like rows in `sharedNotices`, but those require a link to `/invite_requests` at the end.
 * The end anchor keeps the pairs separate: a paragraph that goes on to the invitation link does
 * not end in `log in now.`, so the short rendering cannot swallow that link.
 */
export const markupPassages: MarkupRule[] = [
  [
    'p.caution.notice',
    passage(
      'Orphaning will <strong>permanently</strong> remove your username and/or pseud from',
      'logged into this account.',
    ),
    '匿名化将从您登录此帐户时发布的所有作品、章节、系列和评论的署名中<strong>永久</strong>移除您的用户名和/或笔名。',
  ],
  [
    'p.caution.notice',
    passage(
      'Orphaning will automatically remove your personal information from',
      'in these places yourself</strong>.',
    ),
    '匿名化<strong>仅会自动移除署名</strong>中的个人信息。它<strong>不会</strong>移除作品标签、简介、注释和正文中的个人信息，<strong>不会</strong>移除评论内容中的个人信息，也<strong>不会</strong>移除其她用户提到您的内容。<strong>您需要自行移除这些位置的个人信息</strong>。',
  ],
  [
    'h3.heading + p',
    passage('This work is only available to registered users', 'log in now.'),
    '此作品仅对 Archive 的注册用户开放。如果您已有 AO3 帐户，请立即登录。',
  ],
  [
    'h3.heading + p',
    passage('Commenting on this work is only available to registered users', 'log in now.'),
    '此作品仅限 Archive 的注册用户评论。如果您已有 AO3 帐户，请立即登录。',
  ],
];
