/*
 * Gives single pages of the site their own Chinese wording, one exported dictionary for each page
 * or pair of similar pages. Fixed labels go into static as whole texts, while texts with a number
 * or a link inside go through patterns so that the variable part is carried over or matched
 * loosely. Selectors serve where an element's place identifies it better than its words. The
 * dictionaries share no state and do not refer to one another, so a label used on two pages is
 * entered in both.
 */
import { passage } from './passage.ts';
import type { PageDictionary } from './types.ts';

/**
 * The banner link is found by its place and its whole content replaced, so the rule holds even if
 * the site rewords the link.
 */
export const front_page: PageDictionary = {
  static: {
    'What is AO3?': 'AO3 是什么？',
  },
  selector: [['.front.home-banner .heading a', '进入 AO3']],
};

/**
 * Replaces the link in each fandom group's actions paragraph whatever it says, without touching
 * the fandom names listed beside it.
 */
export const media_index: PageDictionary = {
  selector: [['.media.fandom.index.group p.actions a', '全部']],
};

/**
 * "Comments (12)" and "Hide Comments (12)" need separate rules because both patterns start at ^;
 * the first gives "评论（12）". The key "(Plain text with limited HTML" and its value both leave the
 * bracket open, so a closing bracket after them still pairs up. The notice pattern accepts its
 * support link in English or Chinese, since another rule may have translated the link first.
 */
export const admin_posts_show: PageDictionary = {
  static: {
    'AO3 News': 'AO3 最新动态',
    'Previous Post': '上一篇',
    'Next Post': '下一篇',
    'Published:': '发布于：',
    'Original:': '原文：',
    'Tags:': '标签：',
    'Translations:': '翻译版本：',
    '↑ Top': '↑ 返回顶部',
    'Back to AO3 News Index': '返回 AO3 动态总览',
    'Thread': '评论串',
    'Parent Thread': '上级评论串',
    'Block': '屏蔽',
    'RSS Feed': 'RSS 订阅',
    'Edit': '编辑',
    'Comment': '评论',
    'Comment on': '评论于：',
    '(Plain text with limited HTML': '(纯文本，支持有限 HTML',
    "Sorry, this news post doesn't allow comments.": '抱歉，此动态不允许评论。',
    'Sorry, comments are disabled for this post.': '抱歉，此动态的评论已停用。',
    'Comments on this news post are moderated. Your comment will not appear until it has been approved.':
      '此动态的评论需审核。您的评论在获得批准后才会显示。',
  },
  innerHTML_regexp: [
    ['p.character_counter', /(<span[^>]*>\d+<\/span>)\s*characters left/, '剩余 $1 字符'],
    ['ul.actions a', /^Read (\d+) Comments$/, '阅读 $1 条评论'],
    [
      'p.notice',
      /^\s*Sorry, this news post doesn't allow non-Archive users.*?<a href="\/support">(?:contact Support|联系支持团队)<\/a>.*?any feedback or questions\.\s*$/s,
      '抱歉，此动态不允许非 Archive 用户评论。如有任何反馈或疑问，请随时<a href="/support">联系支持团队</a>。',
    ],
  ],
  regexp: [
    [/^Comments \((\d+)\)$/, '评论（$1）'],
    [/^Hide Comments \((\d+)\)$/, '收起评论（$1）'],
    [/^View all (\d+) comments$/, '查看全部 $1 条评论'],
  ],
  selector: [['input[name="commit"][value="Comment"]', '评论']],
};

/**
 * The first notice is recognised through passage by its opening and closing words, not by its full
 * text. The second pattern accepts each link's label in English or Chinese and either kind of full
 * stop, so it still matches when the links were translated earlier.
 */
export const faq_page: PageDictionary = {
  static: {
    'Archive FAQ': 'Archive 常见问题',
    'Expand Categories': '展开分类',
    'Collapse Categories': '收起分类',
    'Available Categories': '可用分类',
  },
  innerHTML_regexp: [
    [
      'p.notice',
      passage('The FAQs are currently being updated and translated', 'back later for updates.'),
      '常见问题目前正由志愿者更新和翻译。其她语言的版本可能落后于英文版本，请稍后再来查看更新。',
    ],
    [
      'p.notes',
      /^\s*Some commonly asked questions about the Archive are.*?<a href="\/tos_faq\?language_id=[\w-]+">(?:TOS FAQ|服务条款常见问题)<\/a>.*?<a href="\/known_issues\?language_id=[\w-]+">(?:Known Issues|已知问题)<\/a>.*?<a href="\/support\?language_id=[\w-]+">(?:contact Support|联系支持团队)<\/a>\s*[.。]\s*$/s,
      '这里解答了一些关于 Archive 的常见问题。有关服务条款的问题，请参阅<a href="/tos_faq?language_id=en">服务条款常见问题</a>。您也可以查看我们的<a href="/known_issues?language_id=en">已知问题</a>。如需更多帮助，请<a href="/support?language_id=en">联系支持团队</a>。',
    ],
  ],
};

/**
 * The list item rule is anchored at both ends, so among all the li elements only one consisting
 * entirely of that sentence changes. Its \s+ and \s* tolerate line breaks within the markup.
 */
export const site_map: PageDictionary = {
  static: {
    'Explore': '探索',
    'Homepage': '主页',
    'Additional Tags Cloud': '附加标签云',
    'Languages': '语言',
    'Collections and Challenges': '合集与挑战',
    'About the Archive of Our Own': '关于 Archive of Our Own',
    'Terms of Service FAQ': '服务条款常见问题',
    'Archive FAQ': 'Archive 常见问题',
    'AO3 News': 'AO3 最新动态',
    'Access your account': '访问您的帐户',
    'My Home': '我的主页',
    'My Collections and Challenges': '我的合集与挑战活动',
    'Change your account settings': '更改您的帐户设置',
    'My Profile': '我的个人资料',
    'Donations': '捐赠',
  },
  innerHTML_regexp: [
    [
      'li',
      /^\s*The Archive of Our Own is a project\s+of the\s+<a [^>]*>\s*<acronym[^>]*>OTW<\/acronym>\s*<\/a>\.?\s*$/s,
      'Archive of Our Own 是再创作组织（OTW）旗下项目',
    ],
  ],
};

/**
 * Covers both the abuse report form and the support form, hence the two wordings of the name
 * field. Static keys must agree to the last character, including "(required)" and the presence or
 * absence of a final full stop. The guide link may be a bare #reporthow or carry its path; the
 * replacement writes the full path in either case.
 */
export const report_and_support_page: PageDictionary = {
  static: {
    'Your name or username (optional)': '您的姓名或用户名（可选）',
    'Your name (optional)': '您的姓名（可选）',
    'Your email (required)': '您的电子邮箱（必填）',
    'We cannot contact you if the email address you provide is invalid.':
      '如果您提供的邮箱地址无效，我们将无法联系您。',
    'Select language (required)': '选择语言（必填）',
    'Link to the page you are reporting (required)': '您要举报的页面链接（必填）',
    'Please enter the link to the page you are reporting.': '请输入您要举报的页面链接。',
    'Brief summary of Terms of Service violation (required)': '违反服务条款情况的简要说明（必填）',
    'Please enter a subject line for your report.': '请输入举报主题',
    'Description of the content you are reporting (required)': '您要举报的内容描述（必填）',
    'Please describe what you are reporting and why you are reporting it.':
      '请描述您要举报的内容以及举报原因。',
    'Brief summary of your question or problem (required)': '您的疑问或问题的简要说明（必填）',
    'Please enter a brief summary of your message': '请输入您消息的简要说明',
    'Your question or problem (required)': '您的疑问或问题（必填）',
    'Please be as specific as possible, including error messages and/or links':
      '请尽可能具体，包括错误消息和/或链接',
    'Please enter your feedback': '请输入您的反馈',
    'Send': '发送',
    'Submit': '提交',
  },
  innerHTML_regexp: [
    [
      'p#comment-field-description',
      /^\s*Explain how the content you are reporting violates.*?<a href="\/content">(?:Content Policy|内容政策)<\/a>.*?<a href="\/tos">(?:Terms of Service|服务条款)<\/a>.*?<a href="(?:\/abuse_reports\/new)?#reporthow">[^<]*<\/a>.*?will remain confidential\.\s*$/s,
      '请说明您举报的内容如何违反了我们的<a href="/content">内容政策</a>或<a href="/tos">服务条款</a>。请参阅<a href="/abuse_reports/new#reporthow">如何填写举报</a>。您提供的所有信息都将保密。',
    ],
    [
      'h3.heading',
      /^\s*Please use this form for questions about how to use the Archive and for reporting any technical problems\.\s*$/s,
      '请使用此表单咨询有关如何使用 Archive 的问题，或报告任何技术问题。',
    ],
  ],
};

/**
 * Every field of PageDictionary is optional, so an empty object is valid and adds no rules for
 * this page.
 */
export const admin_posts_index: PageDictionary = {};
