/*
 * Supplies the Chinese texts for the pages where works, chapters and series are posted, imported,
 * edited, orphaned and read, with one dictionary per page type. It is data alone: buildPageConfig
 * merges a dictionary with the shared one and, for some types, with that of a parent type. Static
 * keys stand for whole texts, regexp rules work on plain text, and innerHTML_regexp rules on the
 * markup of the elements that their selector finds. Keys and patterns have to follow the site's
 * English closely, as a key that is off by one space no longer fits.
 */
import { passage } from './passage.ts';
import { writeChapterNotesLink, writePromptResponse, writeWorkNotesLink } from './rewriters.ts';
import type { PageDictionary } from './types.ts';

/**
 * The link labels are accepted in English or Chinese because the walk over the single texts runs
 * before the markup rules and may have translated them already. The pattern is anchored at both
 * ends, so it fits only an element that holds nothing but this notice.
 */
const contentPolicyNotice =
  /^\s*All works on AO3 must comply with our\s+<a href="\/content">(?:Content Policy|内容政策)<\/a>.*?<a href="\/tos_faq#content_faq">(?:Terms of Service FAQ|服务条款常见问题)<\/a>\s*[.。]\s*$/s;
/**
 * Replaces the whole notice, so both links are written out again, and their addresses have to stay
 * the same as in the pattern above. It serves as a replacement string, in which a dollar sign
 * would have a special meaning.
 */
const contentPolicySentence =
  'AO3 上的所有作品均必须遵守我们的<a href="/content">内容政策</a>。更多信息请参阅我们的<a href="/tos_faq#content_faq">服务条款常见问题</a>。';

/**
 * Only the opening and closing words of the passage are given. They are matched against markup, so
 * a tag within them would have to be written out too.
 */
const tagLimits = passage(
  'Tags are comma separated, 150 characters per tag. Fandom,',
  'count toward this limit.',
);
/**
 * The numbers are plain text and not captured from the page: if the site changes its limits, they
 * have to be changed here by hand.
 */
const tagLimitsSentence =
  '标签以逗号分隔，每个标签最多 150 字符。同人圈、关系、角色和附加标签的总数不得超过 75 个。Archive 预警、分类和分级标签不计入此限制。';

/**
 * Also the base for works_edit, works_edit_tags, chapters_new and works_edit_multiple, and through
 * chapters_new for chapters_edit, so a change here reaches those pages too. The counter rule keeps
 * the whole span: "<span>4300</span> characters left" becomes "剩余 <span>4300</span> 字符". In the
 * claim rule neither name may contain " in ": "Moon Tale in Winter Gifts" before a link is split
 * into title and collection, while "Lost in Space in Winter Gifts" does not match and keeps its
 * wording.
 */
export const works_new: PageDictionary = {
  static: {
    'Post New Work': '发布新作品',
    'Import From An Existing URL Instead?': '从现有 URL 导入',
    '* Required information': '* 必填信息',
    'Rating*': '分级*',
    'Archive Warnings*': 'Archive 预警*',
    'Fandoms*': '同人圈*',
    'If this is the first work for a fandom, it may not show up in the fandoms page for a day or two.':
      '如果这是某个同人圈的第一篇作品，它可能需要一两天才会出现在同人圈页面上。',
    'Preface': '前言',
    'Work Title*': '作品标题*',
    'We need a title! (At least 1 character long, please.)': '需要一个标题！(请至少输入 1 个字符)',
    'Add co-creators?': '添加共同创作者？',
    'at the beginning': '在开头',
    'at the end': '在结尾',
    'End Notes': '尾注',
    'Associations': '关联',
    'Post to Collections / Challenges': '发布到合集 / 挑战活动',
    '(Details)': '（详情）',
    'Gift this work to': '将此作品赠予',
    'This work is a remix, a translation, a podfic, or was inspired by another work':
      '此作品是混编、翻译、播客小说，或受其她作品启发',
    'This work is part of a series': '此作品属于某个系列',
    'This work has multiple chapters': '此作品有多个章节',
    'Set a different publication date': '设置其她发布日期',
    'Choose a language *': '选择语言 *',
    'Please select a language': '请选择语言',
    'Select work skin': '选择作品界面',
    'Basic Formatting': '基本格式',
    'Homestuck Skin': 'Homestuck 界面',
    'Undertale Work Skin': 'Undertale 作品界面',
    'Only show your work to registered users': '仅向注册用户显示您的作品',
    'Enable comment moderation': '启用评论审核',
    'Registered users and guests can comment': '注册用户及访客可评论',
    'Only registered users can comment': '仅注册用户可评论',
    'No one can comment': '禁止评论',
    'Work Text*': '作品正文*',
    'Rich Text': '富文本',
    'Preview': '预览',
    "Sorry! We couldn't save this work because:": '抱歉！我们无法保存此作品，因为：',
    'Language cannot be blank.': '语言不能为空白。',
    'Please fill in at least one fandom.': '请至少填写一个同人圈。',
    'Please select at least one warning.': '请至少选择一项预警。',
    'For a work in the Archive, only the URL is required.':
      '如果是 Archive 中的作品，只需填写 URL。',
    'This is a translation': '这是翻译作品',
    'Choose one of your existing series:': '从您的现有系列中选择：',
    'Please select': '请选择',
    'Or create and use a new one:': '或创建并使用新系列：',
    'Chapter Title:': '章节标题：',
    'Set publication date': '设置发布日期',
  },
  innerHTML_regexp: [
    ['p.character_counter', /(<span[^>]*>\d+<\/span>)\s*characters left/s, '剩余 $1 字符'],
    // A name with an "in" of its own leaves open where the collection's begins.
    [
      'label[for^="work_challenge_claim_ids"]',
      /(<input [^>]+>)((?:(?! in )[^<])+) in ((?:(?! in )[^<])+)(?=<a )/,
      '$1$2，合集：$3',
    ],
    [
      'fieldset.work.text p.notice',
      passage(
        '<strong>Note:</strong> Text entered in the posting form is <strong>not</strong>',
        'copy of your work.',
      ),
      '<strong>注意：</strong>在发布表单中输入的文本<strong>不会</strong>自动保存。请务必保留一份作品副本。',
    ],
    ['fieldset.create p.notice', contentPolicyNotice, contentPolicySentence],
  ],
  selector: [
    ['dt.permissions.comments', '谁可以评论此作品'],
    ['#chapters-options label[for="work_wip_length"]', '第 1 章 / 共'],
    // Its languages are left alone.
    ['#work_language_id > option[value=""]', '请选择语言'],
  ],
};

/**
 * Holds just what the edit form adds to works_new, its parent in page-config.ts. The page's own
 * texts are merged after the parent's, so a key repeated here would replace the inherited text.
 */
export const works_edit: PageDictionary = {
  static: {
    'Edit Work': '编辑作品',
    'Add Chapter': '添加章节',
    'Edit Chapter:': '编辑章节:',
  },
};

/**
 * Has no parent type, so entries that the import form shares with works_new are repeated here, and
 * a change to one has to be made in both. Near twins are not interchangeable: this form's key is
 * "Choose a language*", the other's has a space before the asterisk. The rule for the import FAQ
 * is not anchored, so it replaces that one sentence and leaves the rest of its paragraph, whereas
 * the content policy rule takes the whole element.
 */
export const works_import: PageDictionary = {
  static: {
    'Import New Work': '导入新作品',
    'Post New Work Instead?': '改为发布新作品？',
    'Works URLs': '作品 URL',
    'Rating*': '分级*',
    'Archive Warnings*': 'Archive 预警*',
    'Fandoms*': '同人圈*',
    'Choose a language*': '选择语言*',
    'Please select a language': '请选择语言',
    'Set custom encoding': '设置自定义编码',
    'Import as': '作为以下内容导入',
    'Works (limit of 25)': '作品（限 25 个）',
    'Chapters in a single work (limit of 200)': '单部作品的多个章节（限 200 个）',
    'Preferences': '偏好设置',
    'Post without previewing.': '不预览直接发布。',
    'Override tags and notes': '覆盖标签与注释',
    'Enable comment moderation': '启用评论审核',
    'Registered users and guests can comment': '注册用户及访客可评论',
    'Only registered users can comment': '仅注册用户可评论',
    'No one can comment': '禁止评论',
    'Set the following tags and/or notes on all works, overriding whatever the importer finds in the content.':
      '为所有作品设置以下标签和/或注释，覆盖导入工具在内容中找到的信息。',
    'Use values extracted from the content for blank fields if possible':
      '如果可能，对空白字段使用从内容中提取的值',
    'Do not use values extracted from the content at all; use Archive defaults for blank fields':
      '完全不使用从内容中提取的值；对空白字段使用 Archive 默认值',
    'Only show imported works to registered users': '仅向注册用户显示导入的作品',
    'Notes at the beginning': '开头注释',
    'Submit': '提交',
    'Import': '导入',
  },
  innerHTML_regexp: [
    ['p.character_counter', /(<span[^>]*>\d+<\/span>)\s*characters left/s, '剩余 $1 字符'],
    [
      'div.notice p',
      /You might find the <a href="\/faq\/posting-and-editing#importwork">Import FAQ<\/a> useful\./s,
      '<a href="/faq/posting-and-editing#importwork">导入常见问题</a>可能会对您有所帮助。',
    ],
    [
      'p.footnote#url-field-description',
      /URLs for existing work\(s\) or for the chapters of a single work; <strong>one URL per line\.<\/strong>/s,
      '现有作品或单部作品各章节的 URL ；<strong>每行一个 URL 。</strong>',
    ],
    ['p.note', tagLimits, tagLimitsSentence],
    [
      'p.footnote',
      /If this is the first work for a fandom, it may not show up in the fandoms page for a day or two\./s,
      '如果这是某个同人圈的第一篇作品，它可能需要一两天才会出现在同人圈页面上。',
    ],
    ['fieldset p.notice', contentPolicyNotice, contentPolicySentence],
  ],
  selector: [['dt.permissions.comments', '谁可以评论此作品']],
};

/**
 * Builds on works_new and is itself the parent of chapters_edit, which thus inherits from both.
 * Where a key occurs in both, like "End Notes", the text given here is the one that holds for
 * chapters.
 */
export const chapters_new: PageDictionary = {
  static: {
    'Post New Chapter': '发布新章节',
    'Name, Order and Date': '名称、顺序和日期',
    'Chapter Title': '章节标题',
    'Chapter Number': '章节编号',
    'Chapter Publication Date': '章节发布日期',
    'Chapter Preface': '章节前言',
    'Chapter Summary': '章节简介',
    'Chapter Notes': '章节注释',
    'End Notes': '尾注',
    'Chapter Text*': '章节正文*',
    'Post Chapter': '发布章节',
    'Warning: Unchecking this box will delete the existing beginning note.':
      '警告：取消勾选此框将删除现有的开头注释。',
    'Warning: Unchecking this box will delete the existing end note.':
      '警告：取消勾选此框将删除已有的结尾注释。',
  },
  selector: [['label[for="chapter_wip_length"]', '共']],
};

/**
 * The heading is matched as markup, so a link around the title survives in $1: 'Edit Work Tags for
 * <a href="/works/12">Moon</a>' becomes '编辑作品标签：<a href="/works/12">Moon</a> '. The other texts of
 * the form come from works_new.
 */
export const works_edit_tags: PageDictionary = {
  static: {
    'Post Work': '发布作品',
    'Update': '更新',
  },
  innerHTML_regexp: [['h2.heading', /^\s*Edit Work Tags for (.*)\s*$/s, '编辑作品标签：$1 ']],
};

/**
 * Three rules share the selector p.caution.notice, and the wording alone decides which paragraph
 * gets which translation. Their order here does not matter: buildPageConfig sorts markup rules by
 * the length of their pattern, and these begin with different words. The strong tags are part of
 * the matched text, as the patterns are applied to innerHTML.
 */
export const orphans_new: PageDictionary = {
  static: {
    'Orphan All Works': '匿名化所有作品',
    'Take my pseud off as well': '同时移除我的笔名',
    'Leave a copy of my pseud on': '保留我的笔名副本',
    'Read More About The Orphaning Process': '进一步了解匿名化流程',
    "Yes, I'm sure": '是，我确定',
  },
  innerHTML_regexp: [
    [
      'p.caution.notice',
      passage(
        'Orphaning will <strong>permanently</strong> remove all identifying data from',
        'have left on them.',
      ),
      '匿名化将从以下作品、其章节、关联系列以及您可能留下的任何反馈回复中<strong>永久</strong>移除所有可识别您身份的信息。',
    ],
    [
      'p.caution.notice',
      passage('Orphaning a work removes it from your account', 'edit or delete it.</strong>'),
      '匿名化会将作品从您的帐户中移除，并重新关联到专门创建的 orphan_account（匿名帐户）。请注意，此操作是<strong>永久且不可撤销的</strong>。<strong>您将失去对该作品的控制权，包括编辑或删除它的能力。</strong>',
    ],
    [
      'p.caution.notice',
      /Are you\s*<strong>really<\/strong>\s*sure you want to do this\?/s,
      '您<strong>真的</strong>确定要这样做吗？',
    ],
  ],
};

/**
 * Not a child of works_new, unlike works_edit_multiple. "All" and "None" are the labels for
 * selecting works here, and their Chinese says so; as shared entries they would give the wrong
 * sense elsewhere. The legend rule keeps the fandom: "Select Moon Tale works" becomes "选择 Moon
 * Tale 的作品". The draft pattern is tied to the end of the text only, so a title may stand before
 * it.
 */
export const works_show_multiple: PageDictionary = {
  static: {
    'Edit Multiple Works': '编辑多篇作品',
    'You have no works or drafts to edit.': '您没有可编辑的作品或草稿。',
    'All': '全选',
    'None': '取消勾选',
    'Actions': '操作',
    'Orphan': '匿名化',
  },
  innerHTML_regexp: [
    ['fieldset.fandom.listbox > legend', /^Select (.*) works$/s, '选择 $1 的作品'],
  ],
  regexp: [[/\(Draft\)$/, '（草稿）']],
};

/**
 * Inherits from works_new. In the first notice the emphasised words are matched but not captured,
 * so the Chinese says "全部" whatever stood there; this also lets the rule fit when that word has
 * been translated before.
 */
export const works_edit_multiple: PageDictionary = {
  static: {
    'Edit Multiple Works': '编辑多篇作品',
    'Visibility': '可见性',
    'Keep current visibility settings': '保持当前的可见性设置',
    'Show to all': '向所有人显示',
    'Only show to registered users': '仅向注册用户显示',
    'Comment moderation': '评论审核',
    'Keep current comment moderation settings': '保持当前的评论审核设置',
    'Disable comment moderation': '停用评论审核',
    'Who can comment on these works': '谁可以评论这些作品',
    'Keep current comment settings': '保持当前的评论设置',
    'Add co-creators': '添加共同创作者',
    'Choose a language': '选择语言',
    'Update All Works': '更新所有作品',
    'Are you sure? Remember this will replace all existing values!':
      '您确定吗？请注意，这将替换所有现有的值！',
  },
  innerHTML_regexp: [
    [
      'p.caution.notice',
      /^\s*Your edits will be applied to <strong>.*?<\/strong> of the following works:\s*$/s,
      '您的编辑将应用于以下<strong>全部</strong>作品：',
    ],
    [
      'p.caution.notice',
      passage(
        'Your edits will <strong>replace</strong> the existing values!',
        'it will remain unchanged.)',
      ),
      '您的编辑将<strong>替换</strong>现有的值！（如果您将某个字段留空，它将保持不变。）',
    ],
  ],
};

/**
 * Keys are case-sensitive: "kudos" is the unit after a number, hence the leading space in its
 * text, while "Kudos" in works_chapters_show is a label of its own. Both chapter patterns are
 * anchored, so they cannot compete: "Chapter 3 of 12" fits only the first and becomes "第 3 章 / 共
 * 12 章".
 */
export const works_show: PageDictionary = {
  static: {
    'Download': '下载',
    'Subscribe': '订阅',
    'Unsubscribe': '取消订阅',
    'kudos': ' 个赞',
    'Comments': '评论',
    'Chapter Notes': '章节注释',
    'Work Notes': '作品注释',
    'End Notes': '章节尾注',
    'Inspired by': '灵感来源',
  },
  regexp: [
    [/^Chapter (\d+) of (\d+)$/, '第 $1 章 / 共 $2 章'],
    [/^Chapter (\d+)$/, '第 $1 章'],
  ],
  selector: [['#workskin .preface .notes .landmark', '注释']],
};

/**
 * The arrow links are listed with and without a space, as whole texts have to match exactly. Of
 * the two h3.title rules the one with the colon is tried first because its pattern is longer,
 * wherever it stands here. Where a function is the replacement, it receives the match and its
 * groups; the optional "more " group is undefined if the word is absent. The prompt rule is
 * anchored at both ends because its selector takes in plain list items. The series rule swaps its
 * parts: "Part 2 of" a link becomes the link and "第 2 部分".
 */
export const works_chapters_show: PageDictionary = {
  static: {
    'Chapter by Chapter': '逐章阅读',
    'Mark for Later': '稍后阅读',
    'Mark as Read': '标记为已读',
    'Cancel Bookmark': '取消书签',
    'Share': '分享',
    '↑ Top': '↑ 回到顶部',
    'Kudos': '点赞',
    'Thread': '评论串',
    'Parent Thread': '上级评论串',
    '←Previous Chapter': '← 上一章',
    '← Previous Chapter': '← 上一章',
    'Next Chapter →': '下一章 →',
    'Next Chapter→': '下一章 →',
    '← Previous Work': '← 上一篇作品',
    'Next Work →': '下一篇作品 →',
    'Download': '下载',
    'Comment': '评论',
    'Hide Comments': '隐藏评论',
    '(Plain text with limited HTML': '(纯文本，支持有限 HTML',
    'Thank you for leaving kudos!': '感谢您的点赞！',
    'You have already left kudos here. :)': '您已经点赞过了 :)',
    'Your tags': '您的标签',
    "The creator's tags are added automatically.": '创作者的标签会自动添加。',
    'Comma separated, 150 characters per tag': '以逗号分隔，每个标签最多 150 字符',
    'Add to collections': '添加到合集',
    'Private bookmark': '私人书签',
    'Create': '创建',
    'Series this work belongs to:': '此作品所属的系列：',
    'Works inspired by this one:': '衍生作品：',
  },
  innerHTML_regexp: [
    [
      'div.flash.notice',
      /^\s*This work was removed from your <a href="([^"]*)">Marked for Later list<\/a>\.\s*$/s,
      '已将此作品移出<a href="$1">稍后阅读列表</a>。',
    ],
    ['p.character_counter', /(<span[^>]*>\d+<\/span>)\s*characters left/, '剩余 $1 字符'],
    ['h3.title', /<a (.*?)>Chapter (\d+)<\/a>:\s*(.*)/s, '<a $1>第 $2 章</a>: $3'],
    ['h3.title', /<a (.*?)>Chapter (\d+)<\/a>/s, '<a $1>第 $2 章</a>'],
    [
      'p.jump',
      /\(See the end of the work for (<a.*?>)(more )?notes(<\/a>)\.\)/,
      writeWorkNotesLink,
    ],
    [
      'div.chapter div.notes > p',
      /\(See the end of the chapter for\s*(<a.*?>)(more )?notes(<\/a>)\.\)/,
      writeChapterNotesLink,
    ],
    [
      'p.jump',
      /\(See the end of the work for (<a href="[^"]*#children">)other works inspired by this one(<\/a>)\.\)/,
      '（在作品结尾查看$1相关衍生作品$2。）',
    ],
    [
      'li',
      /^\s*In response to a\s+(<a[^>]+>)prompt(<\/a>)\s+by\s+(.+?)\s+in the\s+(<a[^>]+>.+?<\/a>)\s+collection\.\s*$/s,
      writePromptResponse,
    ],
    [
      'div.series span.position, dd.series span.position',
      /^\s*Part (\d+) of (<a href="\/series\/.*?">.*?<\/a>)(.*)$/is,
      '$2 第 $1 部分$3',
    ],
    [
      'p.notice',
      passage("This work's creator has chosen to moderate comments", 'approved by the creator.'),
      '此作品的创作者已选择审核评论。您的评论在获得创作者批准后才会显示。',
    ],
    [
      'p#notes-field-description',
      /^\s*The creator's summary is added automatically\.\s*Plain text with limited HTML\s*(<a[^>]+>[\s\S]*?<\/a>)\s*$/s,
      '创作者的简介会自动添加。纯文本，支持有限 HTML $1',
    ],
  ],
  regexp: [
    [/^Comments \((\d+)\)$/, '评论（$1）'],
    [/^Hide Comments \((\d+)\)$/, '隐藏评论（$1）'],
  ],
};

/**
 * These short labels apply to series pages alone and are merged after the shared texts, so "Words"
 * can mean the total of a series here without changing its sense on other pages.
 */
export const series_show: PageDictionary = {
  static: {
    'Works in Series': '系列中的作品',
    'Series Begun': '系列开始于',
    'Series Updated': '系列更新于',
    'Words': '总字数',
    'Description': '系列描述',
  },
};

/**
 * Empty, as the fields of a dictionary are optional: this type gets its texts and rules from what
 * all pages share.
 */
export const works_index: PageDictionary = {};

export const series_index: PageDictionary = {};
