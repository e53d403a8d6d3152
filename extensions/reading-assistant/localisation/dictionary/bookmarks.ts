/*
 * Supplies the Chinese wording for three bookmark pages: the list, a single bookmark, and the form
 * for works hosted elsewhere. Plain labels are exact English keys in `static`; a sentence that
 * wraps a live element is a row of selector, pattern and replacement in `innerHTML_regexp`, whose
 * `$1` carries the captured markup or address into the Chinese. `index.ts` spreads the exports
 * into the `zh-CN` section, so an export's name is its page key, and a name unknown to
 * `LanguageSection` fails type checking there.
 */
import type { PageDictionary } from './types.ts';

/**
 * The counter row keeps the whole span, not just its number: `<span>150</span> characters left`
 * becomes `剩余 <span>150</span> 字符`. Dropping the group would take the element that holds the count
 * out of the page. The pattern has no anchors, so it also matches when other markup stands around
 * the counter.
 */
export const bookmarks_index: PageDictionary = {
  static: {
    'My Bookmarks': '我的书签',
    'Recs': '推荐',
    'Private': '私人',
    'Public': '公开',
    'Notes & Tags': '注释与标签',
    'Your tags': '标签',
    "The creator's tags are added automatically.": '创作者的标签会自动添加。',
    'Comma separated, 150 characters per tag': '以逗号分隔，每个标签最多 150 字符',
    'Add to collections': '添加到合集',
    'Private bookmark': '私人书签',
    'Create': '创建',
  },
  innerHTML_regexp: [
    ['p.character_counter', /(<span[^>]*>\d+<\/span>)\s*characters left/s, '剩余 $1 字符'],
  ],
};

/**
 * These labels introduce a value that follows them, so `Bookmark by` gets its full-width colon
 * from the rendering; the English key has none and must stay without one to match.
 */
export const bookmarks_show: PageDictionary = {
  static: {
    'Bookmark by': '书签创建者：',
    "Bookmarker's Tags": '创建者的标签',
    "Bookmarker's Notes": '创建者的注释',
  },
};

/**
 * An English text may read differently from page to page: `Your tags` is `您的标签` here but `标签` in
 * `bookmarks_index`. In the bookmarklet row the script lives in the link's `href`, so `$1` has to
 * put it back, or the new link would do nothing. That pattern is anchored at both ends and skips
 * the middle with `.*`, so the paragraph is replaced as a whole, and the `title` hint comes from
 * the rendering alone.
 */
export const external_works_new: PageDictionary = {
  static: {
    'Bookmark an external work': '为外部作品创建书签',
    'Bookmark': '书签',
    'External Work': '外部作品',
    "Creator's Tags": '创作者的标签',
    'Write Comments': '撰写评论',
    'Choose Type and Post': '选择类型并发布',
    'URL*': 'URL *',
    'Creator*': '作者 *',
    'Title*': '标题 *',
    "Creator's Summary": '作者简介',
    '(please copy and paste from original work)': '(请从原作复制并粘贴)',
    'Fandoms*': '同人圈 *',
    'Rating': '分级',
    'Categories': '分类',
    'Relationships': '关系',
    'Characters': '角色',
    'Your tags': '您的标签',
    'Add to collections': '添加到合集',
    'Private bookmark': '私人书签',
    'Rec': '推荐',
    '* Required information': '* 处为必填信息',
    'If this URL has been bookmarked before, the work information will be filled in automatically.':
      '如果此 URL 曾被创建过书签，作品信息将自动填写。',
    'Plain text with limited HTML': '纯文本，支持有限 HTML',
    'Comma separated, 150 characters per tag': '以逗号分隔，每个标签最多 150 字符',
    'Create': '创建',
    'My Bookmarks': '我的书签',
  },
  innerHTML_regexp: [
    [
      'div.post.bookmark > p:first-of-type',
      /^\s*Bookmark external works with the <a href="(javascript:[^"]*)"[^>]*>AO3 External Bookmarklet<\/a>\..*<\/cite>\)?\s*\.?\)?\s*$/s,
      '使用 <a href="$1" title="右键单击并为此链接添加书签">AO3 外部书签工具</a>为外部作品创建书签。此工具适用于任何启用了脚本的浏览器。请右键单击该链接，然后选择<cite>将此链接加入书签</cite>或<cite>书签链接</cite>。',
    ],
    ['p.character_counter', /(<span[^>]*>\d+<\/span>)\s*characters left/s, '剩余 $1 字符'],
    [
      '#modal .content p:has(a[href*="content#II.J"])',
      /\(For more information, see the <a href="\/content#II.J">Ratings and Warnings section of the AO3 Terms of Service<\/a>\.\)/s,
      '（要了解更多信息，请参阅 <a href="/content#II.J">AO3 服务条款的分级与预警部分</a>。）',
    ],
  ],
};
