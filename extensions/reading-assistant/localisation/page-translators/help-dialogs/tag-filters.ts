/*
 * Supplies the Chinese help texts for including and excluding tags in the filters of works and
 * bookmarks. The four bodies are put together from shared pieces when the module loads: two
 * paragraphs, and the beginning and end of the query in the example links. The finished list is
 * spread into the help entries of translate-help-dialog.ts, which picks one by the dialog's
 * English title and puts its body in place of the site's text.
 */
import type { HelpModalEntry } from './help-modal-entry.ts';

/**
 * Closes all four bodies. This constant and those below must stay above `tagFilterHelp`, as its
 * templates read them as soon as the module loads, and a `const` can't be read before its
 * declaration has run.
 */
const seeMore = `
      <p>要查找规范标签，请使用<a href="/tags/search">标签搜索</a>。</p>
      <p>要了解更多信息，请参阅<a href="/faq/tags">标签常见问题</a>和<a href="/wrangling_guidelines">标签整理指南</a>。</p>`;

/**
 * The paragraph on canonical tags, worded the same for works and bookmarks, so one edit reaches
 * all four dialogs.
 */
const canonicalTags =
  '<p>请尽可能从自动补全列表中选择标签，它会引导您使用标签的<em>规范</em>形式，其同义标签也会一并计入。</p>';

/**
 * Start of the example links to works. The query is already percent-encoded, `%5B` and `%5D` being
 * square brackets, and its separators are written `&amp;` because the string ends up in an `href`
 * within markup. It has no separator at its end, so the template has to put `&amp;` after it.
 */
const workFilterQuery = 'utf8=%E2%9C%93&amp;work_search%5Bsort_column%5D=revised_at';
/**
 * End of the same links, with the search fields that the examples leave alone and the tag whose
 * works are filtered. It starts without a separator as well: a link is built as `/works?`, the
 * start, `&amp;`, the conditions of the example, `&amp;`, and this end.
 */
const workFilterEnd =
  'work_search%5Bquery%5D=&amp;work_search%5Blanguage_id%5D=&amp;work_search%5Bcomplete%5D=0&amp;commit=Sort+and+Filter&amp;tag_id=F*s*F';
/**
 * Counterpart for bookmarks. The parameters are named `bookmark_search` instead of `work_search`
 * and sort by another column, so the two pairs can't be exchanged.
 */
const bookmarkFilterQuery = 'utf8=%E2%9C%93&amp;bookmark_search%5Bsort_column%5D=created_at';
/**
 * Here the search text has two fields, one for the bookmarked item and one for the bookmark, which
 * is why the bodies on bookmarks name two search fields where those on works name one.
 */
const bookmarkFilterEnd =
  'bookmark_search%5Bbookmarkable_query%5D=&amp;bookmark_search%5Bbookmark_query%5D=&amp;bookmark_search%5Brec%5D=0&amp;bookmark_search%5Bwith_notes%5D=0&amp;commit=Sort+and+Filter&amp;tag_id=F*s*F';

/**
 * Within a pair the bodies look alike but differ in logic: included tags are joined by AND,
 * excluded ones by OR. The example links follow this, with `include_…` parameters and
 * `other_tag_names` in one, and `exclude_…` parameters and `excluded_tag_names` in the other. An
 * example's link carries three conditions for the three tags its sentence names, so change the
 * sentence and the link together. The quoted field names should match the labels that the reader
 * sees on the filter form.
 */
export const tagFilterHelp: HelpModalEntry[] = [
  {
    name: 'translateTagFiltersIncludeTags',
    keys: ['Work filters include tags'],
    title: '作品筛选：包括标签',
    body: `
      <h4>标签筛选：包括标签</h4>
      <p>筛选器会列出每一类中使用最多的十个标签。您可以在“要包括的其她标签”字段中填写更多标签。</p>
      ${canonicalTags}
      <p>不在自动补全列表中的标签，只会按完全一致的标签或纯文本匹配。如果要搜索文本，“在结果中搜索”字段更为合适。</p>
      <p>您选择和填写的所有标签以 AND 组合。例如，在<a href="/tags/F*s*F/works">女/女分类的作品</a>中选择 <samp>青少年及以上</samp>、<samp>Romance</samp> 和 <samp>Drama</samp>，会得到<a href="/works?${workFilterQuery}&amp;include_work_search%5Brating_ids%5D%5B%5D=11&amp;include_work_search%5Bfreeform_ids%5D%5B%5D=60&amp;work_search%5Bother_tag_names%5D=Drama&amp;${workFilterEnd}">同时带有所有这些标签的作品</a>。</p>
      <p>要查找带有标签 A 或标签 B 的作品，请使用“在结果中搜索”字段。</p>
      ${seeMore}`,
  },
  {
    name: 'translateTagFiltersExcludeTags',
    keys: ['Work filters exclude tags'],
    title: '作品筛选：排除标签',
    body: `
      <h4>标签筛选：排除标签</h4>
      <p>筛选器会列出每一类中使用最多的十个标签。您可以在“要排除的其她标签”字段中填写更多标签。</p>
      ${canonicalTags}
      <p>不在自动补全列表中的标签，只会按完全一致的标签或纯文本匹配。如果要排除文本，“在结果中搜索”字段更为合适。</p>
      <p>您选择和填写的所有标签以 OR 组合。例如，在<a href="/tags/F*s*F/works">女/女分类的作品</a>中排除 <samp>主要角色死亡</samp>、<samp>Alternate Universe</samp> 和 <samp>Drama</samp>，会得到<a href="/works?${workFilterQuery}&amp;work_search%5Bother_tag_names%5D=&amp;exclude_work_search%5Bwarning_ids%5D%5B%5D=18&amp;exclude_work_search%5Bfreeform_ids%5D%5B%5D=968&amp;work_search%5Bexcluded_tag_names%5D=Drama&amp;${workFilterEnd}">不带有其中<em>任何</em>标签的作品</a>。</p>
      ${seeMore}`,
  },
  {
    name: 'translateBookmarkFiltersIncludeTags',
    keys: ['Bookmark filters include tags'],
    title: '书签筛选：包括标签',
    body: `
      <h4>标签筛选：包括标签</h4>
      <p>筛选器会列出每一类中使用最多的十个标签。您可以在“要包括的其她作品标签”和“要包括的其她创建者标签”字段中填写更多标签。</p>
      ${canonicalTags}
      <p>不在自动补全列表中的标签，只会按完全一致的标签或纯文本匹配。如果要搜索文本，“在结果中搜索”和“搜索创建者的标签和注释”字段更为合适。</p>
      <p>您选择和填写的所有标签以 AND 组合。例如，在<a href="/tags/F*s*F/bookmarks">女/女分类的书签</a>中选择 <samp>青少年及以上</samp>、<samp>Romance</samp> 和 <samp>Drama</samp>，会得到<a href="/bookmarks?${bookmarkFilterQuery}&amp;include_bookmark_search%5Brating_ids%5D%5B%5D=11&amp;include_bookmark_search%5Bfreeform_ids%5D%5B%5D=60&amp;bookmark_search%5Bother_tag_names%5D=Drama&amp;${bookmarkFilterEnd}">同时带有所有这些标签的书签</a>。</p>
      <p>要查找带有标签 A 或标签 B 的书签，请使用“在结果中搜索”或“搜索创建者的标签和注释”字段。</p>
      ${seeMore}`,
  },
  {
    name: 'translateBookmarkFiltersExcludeTags',
    keys: ['Bookmark filters exclude tags'],
    title: '书签筛选：排除标签',
    body: `
      <h4>标签筛选：排除标签</h4>
      <p>筛选器会列出每一类中使用最多的十个标签。您可以在“要排除的其她作品标签”和“要排除的其她创建者标签”字段中填写更多标签。</p>
      ${canonicalTags}
      <p>不在自动补全列表中的标签，只会按完全一致的标签或纯文本匹配。如果要排除文本，“在结果中搜索”和“搜索创建者的标签和注释”字段更为合适。</p>
      <p>您选择和填写的所有标签以 OR 组合。例如，在<a href="/tags/F*s*F/bookmarks">女/女分类的书签</a>中排除 <samp>主要角色死亡</samp>、<samp>Alternate Universe</samp> 和 <samp>Drama</samp>，会得到<a href="/bookmarks?${bookmarkFilterQuery}&amp;exclude_bookmark_search%5Bwarning_ids%5D%5B%5D=18&amp;exclude_bookmark_search%5Bfreeform_ids%5D%5B%5D=968&amp;bookmark_search%5Bexcluded_tag_names%5D=Drama&amp;${bookmarkFilterEnd}">不带有其中任何标签的书签</a>。</p>
      ${seeMore}`,
  },
];
