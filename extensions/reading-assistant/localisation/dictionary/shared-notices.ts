/*
 * Translates notices, errors and headings whose text is mixed with markup or varying values, as
 * rows of selector, pattern and replacement. Short or variable texts have a pattern of their own
 * with groups for what must survive, such as links, names and dates; long fixed ones use
 * `passage`, which compares just the beginning and the end. Where a fixed string is not enough, a
 * function from `rewriters.ts` builds the Chinese from the groups. `index.ts` places these rows in
 * the `public` section, between the shared markup patterns and `markupPassages`.
 */
import { passage } from './passage.ts';
import {
  writeDeletedWork,
  writeNotesAndInspiredWorksLinks,
  writeRequestBy,
  writeSynonym,
  writeTagCategory,
} from './rewriters.ts';
import type { MarkupRule } from './types.ts';

/**
 * Keep narrow rows ahead of wide ones: the general skin preview pattern also fits the text ending
 * in `This is a randomly chosen page.` and would capture that sentence as part of the skin's name.
 * Groups reach the writer functions by position, so adding or removing one shifts their arguments;
 * optional groups arrive as undefined. Alternatives such as `(?:canonical tag|规范标签)` let a row
 * match after the link inside it has been translated. The `g` flag on the gift and comma rows
 * covers several names in one element; without it just the first would change.
 */
export const sharedNotices: MarkupRule[] = [
  // Notices
  [
    '#modal .content p:has(a[href*="content#II.J"])',
    /\(For more information, see the <a href="\/content#II.J">Ratings and Warnings section of the AO3 Terms of Service<\/a>\.\)/s,
    '（要了解更多信息，请参阅 <a href="/content#II.J">AO3 服务条款的分级与预警部分</a>。）',
  ],
  [
    'div.flash.error',
    /Sorry, additional invitations are unavailable\..*?<a href="\/invite_requests">use the queue<\/a>.*?<a href="\/support">[^<]*<\/a>.*?<a href="([^"]+)">contact Open Doors<\/a>\s*\./s,
    `抱歉，暂时无法提供更多邀请。请<a href="/invite_requests">使用排队系统</a>！
如果您是正在 Archive 举办挑战活动的管理员，请<a href="/support">联系支持</a>。
如果您是处于风险 Archive 站点的维护者，请<a href="$1">联系 Open Doors</a>。`,
  ],
  [
    'div.flash.error',
    /^\s*Password resets are disabled for that user\.\s*For more information, please\s*<a href="\/abuse_reports\/new">[^<]*<\/a>\.\s*$/s,
    '此用户的密码重置功能已被禁用。要了解更多信息，请<a href="/abuse_reports/new">联系我们的策略与滥用团队</a>。',
  ],
  [
    'div.flash.error, p',
    passage('Your current session has expired and we', 'continue to experience problems.'),
    '您当前的会话已过期，无法验证您的请求。如问题持续存在，请重新登录、刷新页面，或清除缓存。',
  ],
  ['h2.heading', /^\s*Error (\d+)\s*$/, '错误 $1'],
  ['h3.heading', /^The page you were looking for doesn't exist\.$/, '您要查找的页面不存在。'],
  [
    'div.error-404 p',
    /^You may have mistyped the address or the page may have been deleted\.$/,
    '您可能输错了地址，或者该页面已被删除。',
  ],
  ['h3.heading', /^\s*The page was responding too slowly\.\s*$/s, '页面响应过慢。'],
  [
    'div[class*="error-"] p',
    /^\s*Check our <a href="([^"]+)">(?:status page|站点状态页面)<\/a> and follow (<a [^>]+>.+?<\/a>) on Bluesky or (<a [^>]+>ao3org<\/a>) on Tumblr for updates if this keeps happening\.\s*$/s,
    '如果此情况持续存在，请查看我们的<a href="$1">站点状态页面</a>，或在 Bluesky 上关注 $2 、在 Tumblr 上关注 $3 以获取最新动态。',
  ],
  [
    'div[class*="error-"] p',
    /^\s*Check our <a href="([^"]+)">[^<]*<\/a> and follow (<a [^>]+>[^<]+<\/a>) on Bluesky or (<a [^>]+>[^<]+<\/a>) on Tumblr for updates\.\s*$/s,
    '请查看我们的<a href="$1">站点状态页面</a>，或在 Bluesky 上关注 $2 、在 Tumblr 上关注 $3 以获取最新动态。',
  ],
  [
    'p.message.footnote',
    passage('If you accept cookies from our site and', 'never be asked again.'),
    '如果您接受本站的 Cookie 并选择“是，继续”，在您关闭浏览器之前不会再次询问。如果您已登录，可以保存您的偏好，以后将不再询问。',
  ],
  [
    'p.notice',
    /^\s*Sorry, this work doesn't allow non-Archive users to comment\.\s+You can however still leave Kudos!\s*$/s,
    '抱歉，此作品仅限 Archive 用户评论。不过您可以留下点赞！',
  ],
  [
    'h4.heading',
    /^\s*Comment as\s+(<span class="byline">.*?<\/span>)\s*(<input[^>]*>)\s*$/is,
    '发表评论（$1）$2',
  ],
  ['h4.heading', /^\s*Comment as\s+(<select[^>]*>[\s\S]*?<\/select>)\s*$/is, '发表评论 $1'],
  [
    'h4.heading',
    /^\s*(<span class="byline">\s*.+?),\s*(<input[^>]+>)\s*<\/span>\s*save a bookmark!\s*$/is,
    '保存书签（$1$2</span>）',
  ],
  ['h4.heading', /^\s*(<select[^>]*>[\s\S]*?<\/select>)\s*save a bookmark!\s*$/is, '保存书签 $1'],
  [
    'p',
    /^\s*<strong>Reminder:<\/strong>\s*This site is in beta\. Things may break or crash without notice\.\s*Please report any pesky bugs and <a href="(\/support)">give us your feedback<\/a>!\s*$/s,
    '<strong>提示：</strong>本站处于测试阶段。功能可能会无预警地出现故障或崩溃。欢迎报告任何烦人的 Bug 以及<a href="$1">提交您的反馈</a>！',
  ],
  [
    'p',
    /^\s*Forgot your password or username\?\s*<a href="(\/users\/password\/new)">Reset (?:your )?password<\/a>\.\s*<br.*?>\s*Don't have an account\?\s*<a href="(\/invite_requests)">Request an invitation to join<\/a>\.?\s*$/s,
    '忘记了您的密码或用户名？<a href="$1">重置密码</a>。<br>还没有帐户？<a href="$2">获取邀请</a>。',
  ],
  [
    'label[for="reset_login"]',
    /^\s*Email address\s*<strong>or<\/strong>\s*username\s*$/s,
    '电子邮箱地址 <strong>或</strong> 用户名',
  ],
  [
    'p.muted.notice',
    /^\s*You have muted some users on the Archive\.\s*Some items may not be shown, and any counts may be inaccurate\.\s*You can mute or unmute users on\s*<a href="(\/users\/[^/]+\/muted\/users)">your Muted Users page<\/a>\s*[.。]?\s*$/s,
    '您已在 Archive 上静音了部分用户。部分内容可能因此不予显示，相关计数也可能并不准确。您可在<a href="$1">已静音用户</a>页面静音或取消静音用户。',
  ],
  [
    'p.caution.notice',
    /^\s*This draft will be <strong>scheduled for deletion<\/strong> on\s*(<abbr class="day".*?<\/span>)\s*\.\s*$/s,
    '此草稿将于 <span>$1</span> <strong>预定删除</strong>。',
  ],
  [
    'p:has(a[href="/content"]):has(a[href="/tos_faq#content_faq"])',
    /All works (?:you post )?on AO3 must comply with our\s+<a href="\/content">(?:Content Policy|内容政策)<\/a>\..*?<a href="\/tos_faq#content_faq">(?:Terms of Service FAQ|服务条款常见问题)<\/a>\s*[.。]/s,
    '您在 AO3 发布的所有作品均必须遵守我们的<a href="/content">内容政策</a>。更多信息请参阅我们的<a href="/tos_faq#content_faq">服务条款常见问题</a>。',
  ],
  [
    'p.notice',
    /^\s*This work is a draft and has not been posted\. The draft will be <strong>scheduled for deletion<\/strong> on\s*(<abbr class="day".*?<\/span>)\s*\.\s*$/s,
    '此作品是尚未发布的草稿。将于 <span>$1</span> <strong>预定删除</strong>。',
  ],
  ['p.notice', /^\s*Sorry, this work doesn't allow comments\.\s*$/s, '抱歉，此作品不允许评论。'],
  ['h4.heading.byline', /^\s*Chapter by (<a\s+rel="author".*?<\/a>)\s*$/s, '章节作者：$1'],
  [
    'div.flash.notice',
    /^Draft was successfully created\. It will be <strong>scheduled for deletion<\/strong>\s+on\s+(.*)\.$/s,
    '草稿已成功创建。它将于 <span class="datetime">$1</span> <strong>预定删除</strong>。',
  ],
  [
    'p',
    /^\s*This tag has not been marked common and can't be filtered on \(yet\)\.\s*$/,
    '此标签尚未被标记为常用标签，（暂时）无法用于筛选。',
  ],
  ['h3.heading', /^\s*Works which have used it as a tag:\s*$/, '使用过此标签的作品：'],
  [
    'div.flash.error',
    /^We couldn't add your submission to the following collections: (.*?) does not exist\.$/s,
    '我们无法将您的提交添加到以下合集：$1 不存在。',
  ],
  ['h2.heading', /^\s*Editing bookmark for (<a href="\/works\/\d+">.*?<\/a>)\s*$/s, '编辑书签：$1'],
  [
    'div.flash.notice',
    /^\s*Bookmark was successfully updated\.\s+Added to collection\(s\):\s*(.*?)\.\s*$/s,
    '书签已成功更新。已添加到合集：$1。',
  ],
  [
    'li',
    /^\s*Translation into\s+(<span lang="[^"]+">[^<]+<\/span>)\s+available:\s+(<a href="[^"]+">.*?<\/a>)\s+by\s+(.+?)\s*$/,
    '已有 $1 译本：$2 ，译者：$3',
  ],
  [
    'li',
    /^\s*A translation of\s+(<a href="[^"]+">.*?<\/a>)\s+by\s+(.+?)\s*$/,
    '翻译自：$1 ，作者：$2',
  ],
  ['li', /^\s*Inspired by\s+(<a href="[^"]+">.*?<\/a>)\s+by\s+(.+?)\s*$/, '衍生自：$1 ，作者：$2'],
  ['li', /^\s*For\s+(<a href="\/users\/[^"]+\/gifts">.*?<\/a>)\s*[.。]?\s*$/, '赠送给：$1'],
  [
    'main',
    /^\s*<h2[^>]*>[^<]*down for maintenance[^<]*<\/h2>\s*<p>\s*Check our (<a [^>]+>status page<\/a>),? (?:and )?follow (<a [^>]+>[^<]+<\/a>) on Bluesky,? or (<a [^>]+>ao3org<\/a>) on Tumblr for updates\.\s*<\/p>\s*$/s,
    '<h2> Archive 正在进行维护。</h2><p>请查看我们的 $1、Bluesky 上的 $2 或 Tumblr 上的 $3，以获取最新动态。</p>',
  ],
  ['h3.heading', /^\s*Sorry!\s*$/s, '抱歉！'],
  [
    'h3.heading + p',
    /^\s*This work is only available to registered users.*?<a href="\/invite_requests">[^<]*<\/a>\s*[.。]?\s*$/s,
    '此作品仅对 Archive 的注册用户开放。如果您已有 AO3 帐户，请立即登录。如果您还没有帐户，可以<a href="/invite_requests">获取邀请</a>。',
  ],
  [
    'h3.heading + p',
    /^\s*Commenting on this work is only available to registered users.*?<a href="\/invite_requests">[^<]*<\/a>\s*[.。]?\s*$/s,
    '此作品仅限 Archive 的注册用户评论。如果您已有 AO3 帐户，请立即登录。如果您还没有帐户，可以<a href="/invite_requests">获取邀请</a>。',
  ],
  ['div#error.error ul', /<li>(.+?) does not accept gifts\.<\/li>/g, '<li>$1 不接受赠文。</li>'],
  [
    'div.flash.error',
    /^We couldn't add your submission to the following collection\(s\): <br><ul><li>(.*?), because this item has already been submitted\.<\/li><\/ul>$/s,
    '我们无法将您的提交添加到以下合集：<br><ul><li>$1，因为该项目已被提交。</li></ul>',
  ],
  [
    'p.note',
    /^\s*Follow AO3 on Bluesky or Tumblr for status.*?<a href="([^"]+\/where-find-us\/)">Organization for Transformative Works' news outlets<\/a>.*$/s,
    '在 Bluesky 或 Tumblr 上关注 AO3 以获取最新动态；要了解我们其她项目的消息，请查看<a href="$1">再创作组织的动态发布渠道</a>。',
  ],
  [
    'p.jump',
    /^\s*\(See the end of the work for\s*(<a[^>]+>)(more )?notes(<\/a>)\s+and\s+(<a[^>]+>)other works inspired by this one(<\/a>)\.\)\s*$/s,
    writeNotesAndInspiredWorksLinks,
  ],
  [
    'div.flash.notice',
    /^\s*This work was added to your <a href="([^"]*)">Marked for Later list<\/a>\.\s*$/s,
    '已将此作品添加至<a href="$1">稍后阅读列表</a>。',
  ],
  [
    'h4.viewed.heading',
    /^\s*\(Deleted work, last visited (\d{1,2}) (Jan|Feb|Mar|Apr|May|Jun|Jul|Aug|Sep|Oct|Nov|Dec) (\d{4})\)\s*$/s,
    writeDeletedWork,
  ],
  [
    'div.flash.notice li',
    /^\s*You are previewing the skin (.*?)\. This is a randomly chosen page\.\s*$/,
    '您正在预览界面：$1。这是一个随机选择的页面。',
  ],
  ['div.flash.notice li', /^\s*You are previewing the skin (.*?)\.\s*$/, '您正在预览界面：$1。'],
  [
    'div.flash.notice li',
    /^\s*Go back or (?:click|follow) any link to remove the skin\.\s*$/,
    '返回或点击任意链接即可移除该界面。',
  ],
  [
    'div.flash.notice li',
    /^\s*Tip: You can preview any archive page you want by .*?\?site_skin=(\[skin_id\]|\d+).*$/s,
    '提示：您可以通过在 URL 末尾添加 “?site_skin=$1” 来预览任意 Archive 页面，如上方地址栏所示。',
  ],
  ['div.flash.notice li a', /^\s*Return To Skin To Use\s*$/, '返回界面以使用'],
  // With a link to what they name
  [
    'div.flash, div.flash li',
    /^\s*You are now listed as a co-creator on (<a .+<\/a>)\.\s*$/s,
    '您现在已是 $1 的共同创作者。',
  ],
  [
    'div.flash, div.flash li',
    /^\s*(<a .+<\/a>) is closed to new submissions\.\s*$/s,
    '$1 不再接受新的提交。',
  ],
  [
    'div.flash, div.flash li',
    /^\s*The collection (<a .+<\/a>) is not currently open\.\s*$/s,
    '合集 $1 目前未开放。',
  ],
  [
    'div.flash.alert',
    /^You are already logged in to an account\. Please log out and try again\.$/,
    '您已登录一个帐户。请退出登录后重试。',
  ],
  ['p', /^\s*The creator's summary is added automatically\.\s*$/s, '创作者的简介会自动添加。'],
  [
    'p',
    /^\s*If you've forgotten your password, we can send you an email with instructions to reset your password\.\s*$/s,
    '如果您忘记了密码，我们可以向您发送一封邮件，说明如何重置密码。',
  ],
  [
    'p',
    /^\s*Please enter the email address associated with your AO3 account\. You may only request a password reset a limited number of times per day\.\s*$/s,
    '请输入与您的 AO3 帐户关联的邮箱地址。您每天只能申请有限次数的密码重置。',
  ],
  [
    'div.caution.notice',
    /<p>\s*<strong>Please use this feature with caution\.<\/strong>\s*You can change your username once every 7 days\.\s*<\/p>/s,
    '<p><strong>请谨慎使用此功能。</strong>用户名每 7 天仅能更改一次。</p>',
  ],
  ['span#more_pseuds_connector', /^\s*,\s+and\s*$/s, '，和 '],
  ['dd.pseuds', /(<\/a>),\s+(<a)/g, '$1，$2'],
  ['dd.pseuds', /(<a[^>]+>.*?<\/a>)\s+and\s+(<a[^>]+>.*?<\/a>)/i, '$1 和 $2'],
  [
    'div.flash.error',
    /^\s*Your (?:old )?password was incorrect\..*?<a href="\/support">[^<]*<\/a> for help\.\s*$/s,
    '您的密码不正确。请重试，或退出登录后通过登录表单重置密码。如仍有问题，请<a href="/support">联系支持团队</a>。',
  ],
  ['p.notice', /^\s*Sorry, you can't comment on a draft\.\s*$/s, '抱歉，您无法评论草稿。'],
  [
    'div.flash.alert',
    /^\s*The password or username you entered doesn't match our records\. Please try again or <a href="([^"]+)">reset your password<\/a>\. If you still can't log in, please visit <a href="([^"]+)">Problems When Logging In<\/a> for help\.\s*$/s,
    '您输入的用户名或密码与我们的记录不符。请重试或<a href="$1">重置密码</a>。若仍无法登录，请访问<a href="$2">登录问题</a>寻求帮助。',
  ],
  ['h2', /Shields are up!/, '安全防御已启动！'],
  [
    'p',
    /We apologize for the interruption, please prove that you are not a robot:/,
    '很抱歉打扰您，请证明您不是机器人：',
  ],
  ['small', /<b>Your IP:<\/b>\s*<a([^>]+)>Show IP<\/a>/, '<b>您的 IP:</b> <a$1>显示 IP</a>'],
  ['div.flash.notice', /^Invitation resent to (.+?)\.$/, '邀请已重新发送至 $1 。'],
  ['h2.heading, h4.heading', /^\s*Request\s+by\s+(.+?)\s*$/s, writeRequestBy],
  [
    'p.note',
    passage('You need to be at least 13 years old', 'when the time comes.)'),
    '您必须年满 13 周岁才能成为注册成员。（如果您还没有到这个年龄，我们深表歉意，期待届时欢迎您的加入！）',
  ],
  [
    'label[for="user_registration_age_over_13"]',
    /Yes, I am at least 13\./s,
    '是的，我已年满 13 周岁。',
  ],
  [
    'p',
    /^\s*Before you begin using AO3, you must agree.*?opens in new window.*?opens in new window.*?opens in new window\)<\/a>\s*[.。]\s*$/s,
    '在开始使用 AO3 之前，您必须同意我们的<a target="_blank" rel="noopener" href="/tos">服务条款（在新窗口打开）</a>，包括<a target="_blank" rel="noopener" href="/content">内容政策（在新窗口打开）</a>和<a target="_blank" rel="noopener" href="/privacy">隐私政策（在新窗口打开）</a>。',
  ],
  [
    'label[for="user_registration_terms_of_service"]',
    /Yes, I have read the Terms of Service, including the Content Policy and Privacy Policy, and agree to them\./s,
    '是的，我已阅读服务条款，包括内容政策和隐私政策，并同意其内容。',
  ],
  [
    'label[for="user_registration_data_processing"]',
    passage('By checking this box, you consent to the processing', 'refer to our Privacy Policy.'),
    '勾选此框即表示您同意在美国及其她司法管辖区处理您的个人数据，以便向您提供 AO3 服务，并知悉这些地区的数据隐私法律可能与您所在地区的不同。要了解更多信息，请参阅我们的隐私政策。',
  ],
  [
    'div.userstuff p',
    /You should soon receive an activation email.*?will come from <strong>(.*?)<\/strong> -- you might want to add this to your address book to make sure you get the email\./s,
    '您很快就会在提供的邮箱地址收到一封激活邮件。邮件中包含激活账户并完成创建流程所需的链接。激活邮件将由 <strong>$1</strong> 发送 —— 您可以将其添加到通讯录中，以确保能收到邮件。',
  ],
  [
    'div.userstuff p',
    /If you haven't received this email within 24 hours.*?please <a href="\/support">[^<]*<\/a> for help\./s,
    '如果您在 24 小时内仍未收到此邮件，请检查您的垃圾邮件文件夹。如仍未找到，请<a href="/support">联系支持团队</a>寻求帮助。',
  ],
  [
    'div.userstuff p',
    /^\s*<strong>Important!<\/strong>\s*You must activate your account within\s+(\d+)\s+days.*?using the same invitation\.\s*$/s,
    '<strong>重要提示！</strong>您必须在 $1 天内激活您的帐户，否则帐户将过期。届时您可以使用同一份邀请重新注册。',
  ],
  // Tag pages
  [
    'p',
    /^\s*This tag belongs to the (Fandom|Relationship|Character|Category|Archive Warning|Rating|Additional Tags) Category\.(\s*It's a <a href="\/faq\/glossary#canonicaldef">(?:canonical tag|规范标签)<\/a>[.。]\s*You can use it to <a href="([^"]+)">(?:filter works|筛选作品)<\/a> and to <a href="([^"]+)">(?:filter bookmarks|筛选书签)<\/a>[.。]\s*(\s*You can also access a list of <a href="([^"]+)">(?:Relationship tags in this fandom|此同人圈中的关系标签)<\/a>\s*)?[.。]?)?\s*$/s,
    writeTagCategory,
  ],
  ['div.merger > h3.heading', /^Mergers$/, '合并'],
  [
    'div.merger p',
    /^\s*(')?([^'<]+)(')?\s+has been made a synonym of (<a class="tag"[^>]*>.*<\/a>)\.\s*Works and bookmarks tagged with ('?)([^'<]+)(')?\s+will show up in (.*)'s filter\.\s*$/s,
    writeSynonym,
  ],
  [
    'p.caution.notice',
    /^\s*Are you sure you want to <strong><em>delete<\/em><\/strong> all your subscriptions\? This <strong>cannot be undone<\/strong>\s*[.。]?\s*$/s,
    '您确定要<strong>删除</strong>所有订阅吗？此操作<strong>无法撤销</strong>。',
  ],
];
