/*
 * Supplies the Chinese help for the forms that search works, people, bookmarks and tags, and for
 * two of the result lists. Passages that several dialogs share are kept once at the top, as
 * strings or as functions that fill in what differs. All of them are put into the bodies while the
 * module loads, so each finished body is a plain string and nothing is composed when a dialog
 * opens.
 */
import type { HelpModalEntry } from './help-modal-entry.ts';

/**
 * The paragraph is left open on purpose, and each body that uses this must close it. The help on
 * searching works first adds a sentence of its own to the same paragraph; those for people and
 * bookmarks close it at once. A closing tag added here would leave that extra sentence outside the
 * paragraph and a stray closing tag in all three.
 */
const specialCharacters = '<p>冒号（:）和 @ 符号具有特殊含义，请不要在搜索中使用。';

/**
 * This paragraph is closed, so it can stand between other blocks. The date help for works uses it
 * directly and describeDates passes it on to the two bookmark dialogs about dates, so a change
 * here shows in three places.
 */
const periodWords =
  '<p>可以使用以下时间单位：<kbd>year</kbd>（年）、<kbd>month</kbd>（月）、<kbd>week</kbd>（周）、<kbd>day</kbd>（天）、<kbd>hour</kbd>（小时）。</p>';

/**
 * Bare sentences without a tag, because both bookmark dialogs about tags append them inside a
 * paragraph that they open and close themselves.
 */
const workTagKinds =
  '包括分级、预警、分类、同人圈、角色、关系和附加标签。输入时，自动补全会列出规范标签。';

/** What the search forms have in common; each of them names its own examples. */
function describeOperators(operators: [term: string, explanation: string][]): string {
  // Each pair becomes a term and its explanation, in the order given. The pair '空格：AND' and its
  // example gives one dt followed by one dd. Both strings go in as markup, which the examples need
  // for their kbd and samp elements, so a literal angle bracket has to be written as an entity by
  // the caller. The empty separator matters: without it join would put a comma between the pairs,
  // visible in the list.
  return `<dl>${operators.map(([term, text]) => `<dt>${term}</dt><dd>${text}</dd>`).join('')}</dl>`;
}

/**
 * The word passed in has to be a verb that reads well both before 于 and before 的内容, since it lands
 * in four places. With 更新 the first example reads 更新于最近 3 天内 and the closing remark speaks of
 * 恰好在一天前更新的内容; with 创建 the same sentences speak of creation.
 */
function describeDates(what: string): string {
  // The result is a run of blocks, with paragraphs, a heading and a list, so it must not be placed
  // inside a paragraph: the parser would end that paragraph at the first block. Both callers close
  // theirs before it.
  return `
      ${periodWords}
      <h5>示例：</h5>
      <dl>
        <dt><kbd>&lt; 3 days ago</kbd></dt>
        <dd>${what}于最近 3 天内</dd>
        <dt><kbd>&gt; 3 years ago</kbd></dt>
        <dd>${what}于 3 年多以前</dd>
        <dt><kbd>3-9 months ago</kbd></dt>
        <dd>${what}于 3 到 9 个月前</dd>
      </dl>
      <p>“ago” 可以省略。请注意，<kbd>1 day ago</kbd> 不是一个范围，只会找到恰好在一天前${what}的内容；如果您想搜索一段时间，请输入范围。</p>`;
}

/**
 * The operators differ from form to form, so their lists are not interchangeable: "or" is a single
 * bar for people and a double one elsewhere, and tags exclude with NOT where works and bookmarks
 * use a minus. Four entries name no page type: the text help for works and for bookmarks, and both
 * result lists. The examples in the date help for works depend on one assumed day. From Wednesday
 * 25 April 2012, 7 days back is 18 April, and the week before runs from Monday 16 to Sunday 22, so
 * a new day means working them all out again.
 */
export const searchFormHelp: HelpModalEntry[] = [
  {
    name: 'translateWorkSearchTips',
    keys: ['Work search text help'],
    title: '作品搜索：文本 帮助',
    body: `
      <h4>作品搜索：任意字段</h4>
      <p>搜索作品信息的所有字段，包括简介、注释和标签，但不包括作品正文。</p>
      ${specialCharacters}与标题和创作者字段一样，您可以使用运算符组合搜索词。</p>
      ${describeOperators([
        [
          '*：任意字符',
          '<kbd>book*</kbd> 可找到 <samp>book</samp>、<samp>books</samp> 和 <samp>booking</samp>，但找不到 <samp>ebook</samp>。',
        ],
        [
          '空格：同一字段中的 AND',
          '<kbd>Harry Potter</kbd> 可找到 <samp>Harry Potter</samp> 和 <samp>Harry James Potter</samp>，但找不到仅含 <samp>Harry</samp> 的作品。',
        ],
        [
          'AND：任意字段中的 AND',
          '<kbd>Harry AND Potter</kbd> 可找到两个词分别出现在不同字段中的作品，但找不到仅含其中一个词的作品。',
        ],
        [
          '||：或',
          '<kbd>Harry || Larry</kbd> 可找到含有 <samp>Harry</samp>、<samp>Larry</samp> 或两者兼有的作品，但找不到两者皆无的作品。',
        ],
        [
          '" "：完整词组',
          '<kbd>"Harry Lockhart"</kbd> 可找到 <samp>Harry Lockhart</samp>，但找不到 <samp>Harry Potter/Gilderoy Lockhart</samp>。',
        ],
        [
          '-：排除',
          '<kbd>Harry -Lockhart</kbd> 可找到 <samp>Harry Potter</samp>，但找不到 <samp>Harry Lockhart</samp>。',
        ],
      ])}
      <h5>示例</h5>
      <dl>
        <dt><kbd>"Battlestar Galactica" F/F -"Not Rated"</kbd></dt>
        <dd>此同人圈中分类为女/女且设有分级的作品</dd>
        <dt><kbd>(Kara || Laura) -"Major Character Death"</kbd></dt>
        <dd>含有两位角色之一且没有主要角色死亡预警的作品</dd>
        <dt><kbd>"Kara Thrace/Lee Adama" "Graphic Depictions Of Violence" (Mature || Explicit)</kbd></dt>
        <dd>含有此关系和暴力场景描写预警，且分级为成人向或限制级的作品</dd>
      </dl>`,
  },
  {
    name: 'translateWorkSearchDateTips',
    keys: ['Work search date help'],
    title: '作品搜索：日期 帮助',
    pageType: 'works_search',
    body: `
      <h4>作品搜索：日期</h4>
      <p>请输入时间范围。如果您只输入一段时间，系统会为您计算范围。</p>
      ${periodWords}
      <ul>
        <li><kbd>x days ago</kbd>：从 0 点到 24 点的一整天</li>
        <li><kbd>x weeks ago</kbd>：从周一到周日的一整周</li>
        <li><kbd>x months ago</kbd>：一个完整的日历月</li>
        <li><kbd>x years ago</kbd>：一个完整的日历年</li>
      </ul>
      <p>示例（假设今天是 2012 年 4 月 25 日星期三）：</p>
      <ul>
        <li><kbd>7 days ago</kbd>：2012 年 4 月 18 日发布的所有作品</li>
        <li><kbd>1 week ago</kbd>：2012 年 4 月 16 日至 22 日这一周发布的所有作品</li>
        <li><kbd>2 months ago</kbd>：2012 年 2 月发布的所有作品</li>
        <li><kbd>3 years ago</kbd>：2009 年发布的所有作品</li>
        <li><kbd>&lt; 7 days</kbd>：最近 7 天内发布的所有作品</li>
        <li><kbd>&gt; 8 weeks</kbd>：8 周多以前发布的所有作品</li>
        <li><kbd>13-21 months</kbd>：13 到 21 个月前发布的所有作品</li>
      </ul>
      <p>“ago” 可以省略。</p>`,
  },
  {
    name: 'translateWorkSearchCrossoverTips',
    keys: ['Work search crossover help'],
    title: '搜索：跨圈作品 帮助',
    pageType: 'works_search',
    body: `
      <h4>作品搜索：跨圈作品</h4>
      <p><a href="https://fanlore.org/wiki/Crossover">跨圈作品</a>将不同同人圈的角色或设定结合在一起。对于此筛选条件，如果作品带有两个或更多<em>互不相关</em>的同人圈标签，就算作跨圈作品；同人圈是否相关由标签整理员判定。</p>
      <p>要查找两个特定同人圈的跨圈作品，请在表单的同人圈字段中填写这两个同人圈，或在筛选器中同时选择它们。</p>`,
  },
  {
    name: 'translateWorkSearchNumericalTips',
    keys: ['Work search numerical help'],
    title: '作品搜索：数值 帮助',
    pageType: 'works_search',
    body: `
      <h4>作品搜索：数值</h4>
      <p>您可以按字数、点击、点赞、评论和书签的数量搜索。句点和逗号会被忽略：<kbd>1000</kbd>、<kbd>1,000</kbd> 和 <kbd>1.000</kbd> 的含义相同。</p>
      <dl>
        <dt><kbd>10</kbd></dt>
        <dd>恰好为 10</dd>
        <dt><kbd>&lt; 100</kbd></dt>
        <dd>小于 100</dd>
        <dt><kbd>&gt; 100</kbd></dt>
        <dd>大于 100</dd>
        <dt><kbd>100–1000</kbd></dt>
        <dd>介于 100 和 1000 之间</dd>
      </dl>`,
  },
  {
    name: 'translateWorkSearchLanguageTips',
    keys: ['Work search language help'],
    title: '作品搜索：语言 帮助',
    pageType: 'works_search',
    body: `
      <h4>作品搜索：语言</h4>
      <p>从下拉列表中选择一种语言，即可仅搜索该语言的作品。列表包含 Archive 支持的所有语言，因此并非每种语言都能找到作品。</p>`,
  },
  {
    name: 'translateWorkSearchTagsTips',
    keys: ['Work search tags help'],
    title: '作品搜索：标签 帮助',
    pageType: 'works_search',
    body: `
      <h4>作品搜索：标签</h4>
      <p>在同人圈、角色、关系和附加标签字段中输入时，会显示标签建议。如果您选择了建议中的<a href="/faq/tags#whatcanonical">规范标签</a>，搜索也会包括它的同义标签和子标签：例如，选择 <kbd>James T. Kirk/Spock</kbd> 也会找到标签为 <samp>Spock/James T. Kirk</samp> 的作品。</p>
      <p>没有出现在建议中的标签也可能存在，您可以输入任何词语或词组。如果输入的词组不匹配任何规范标签，搜索会找到含有这些词的所有标签，例如 <kbd>first kiss</kbd> 可匹配 <samp>First Kiss</samp>、<samp>First Kisses</samp> 和 <samp>Their First Kiss</samp>，结果也因此较难预料。</p>
      <p>默认情况下，所有条件以 AND 组合：如果您填写两个同人圈、两位角色，或者选择“女/男”和“男/男”两个分类，只会找到同时符合全部条件的作品，而不是符合其中<em>任一</em>条件的作品。</p>
      <p>要了解更多信息，请参阅<a href="/faq/tags">标签常见问题</a>和<a href="/faq/search-and-browse/">搜索与浏览常见问题</a>。</p>`,
  },
  {
    name: 'translatePeopleSearchTips',
    keys: ['People search all fields'],
    title: '用户搜索：所有字段 帮助',
    pageType: 'people_search',
    body: `
      <h4>用户搜索：搜索所有字段</h4>
      <p>查找用户名、笔名或笔名简介中含有搜索词的用户。</p>
      ${specialCharacters}</p>
      ${describeOperators([
        ['*：任意字符', '<kbd>ast*</kbd> 可找到 <samp>astolat</samp> 和 <samp>asteria</samp>。'],
        ['空格：AND', '<kbd>podfic reader</kbd> 可找到简介中同时含有两个词的用户。'],
        ['|：或', '<kbd>podfic | fanart</kbd> 可找到含有其中一个词或两者兼有的用户。'],
        [
          '" "：完整词组',
          '<kbd>"fan artist"</kbd> 可找到 <samp>fan artist</samp>，但找不到 <samp>artist and fan</samp>。',
        ],
      ])}`,
  },
  {
    name: 'translateBookmarkSearchTips',
    keys: ['Bookmark search text help'],
    title: '书签搜索：文本 帮助',
    body: `
      <h4>书签搜索：文本</h4>
      <p>任意字段会搜索表单中的所有文本字段，包括标签。书签创建者字段用于查找某位用户的书签，注释字段则搜索所有书签创建者的注释。</p>
      ${specialCharacters}</p>
      ${describeOperators([
        [
          '*：任意字符',
          '<kbd>book*</kbd> 可找到 <samp>book</samp>、<samp>books</samp> 和 <samp>booking</samp>。',
        ],
        ['空格：AND', '<kbd>slow burn</kbd> 可找到同时含有两个词的书签。'],
        ['||：或', '<kbd>angst || fluff</kbd> 可找到含有其中一个词或两者兼有的书签。'],
        [
          '" "：完整词组',
          '<kbd>"slow burn"</kbd> 可找到 <samp>slow burn</samp>，但找不到 <samp>burn slowly</samp>。',
        ],
        [
          '-：排除',
          '<kbd>angst -fluff</kbd> 可找到含有 <samp>angst</samp> 但不含 <samp>fluff</samp> 的书签。',
        ],
      ])}`,
  },
  {
    name: 'translateBookmarkSearchWorkTagsTips',
    keys: ['Bookmark search work tag'],
    title: '书签搜索：作品标签 帮助',
    pageType: 'bookmarks_search',
    body: `
      <h4>书签搜索：作品标签</h4>
      <p>搜索创作者为书签内容添加的标签，而不是书签创建者自己的标签。${workTagKinds}</p>`,
  },
  {
    name: 'translateBookmarkSearchTypeTips',
    keys: ['Bookmark search type help'],
    title: '书签搜索：类型 帮助',
    pageType: 'bookmarks_search',
    body: `
      <h4>书签搜索：类型</h4>
      <p>将结果限定为作品、系列或外部作品的书签。“外部作品”包括所有托管于 Archive 之外的作品的书签。</p>`,
  },
  {
    name: 'translateBookmarkSearchDateUpdatedTips',
    keys: ['Bookmark search date updated help'],
    title: '书签搜索：更新日期 帮助',
    pageType: 'bookmarks_search',
    body: `
      <h4>书签搜索：更新日期</h4>
      <p>请输入书签内容发布或更新的时间范围，例如作品发布新章节，或系列添加新作品。如果创作者设置了回溯日期，则以该日期为准。</p>
      ${describeDates('更新')}`,
  },
  {
    name: 'translateBookmarkSearchBookmarkerTagsTips',
    keys: ['Bookmark search bookmarker tag'],
    title: '书签搜索：书签创建者标签 帮助',
    pageType: 'bookmarks_search',
    body: `
      <h4>书签搜索：书签创建者标签</h4>
      <p>搜索书签创建者添加的标签，而不是书签内容本身的标签。${workTagKinds}</p>`,
  },
  {
    name: 'translateBookmarkSearchRecTips',
    keys: ['Bookmark search rec help'],
    title: '书签搜索：推荐 帮助',
    pageType: 'bookmarks_search',
    body: `
      <h4>书签搜索：推荐</h4>
      <p>仅搜索被书签创建者标记为推荐的书签。</p>`,
  },
  {
    name: 'translateBookmarkSearchNotesTips',
    keys: ['Bookmark search notes help'],
    title: '书签搜索：注释 帮助',
    pageType: 'bookmarks_search',
    body: `
      <h4>书签搜索：含注释</h4>
      <p>仅搜索含有书签创建者注释的书签。</p>`,
  },
  {
    name: 'translateBookmarkSearchDateBookmarkedTips',
    keys: ['Bookmark search date bookmarked help'],
    title: '书签搜索：添加日期 帮助',
    pageType: 'bookmarks_search',
    body: `
      <h4>书签搜索：添加日期</h4>
      <p>请输入书签创建的时间范围。它可能与书签内容发布或更新的时间不同。</p>
      ${describeDates('创建')}`,
  },
  {
    name: 'translateTagSearchTips',
    keys: ['Tag search text help'],
    title: '标签搜索：文本 帮助',
    pageType: 'tags_search',
    body: `
      <h4>标签搜索：文本</h4>
      ${describeOperators([
        [
          '*：任意字符',
          '<kbd>book*</kbd> 可找到 <samp>book</samp>、<samp>books</samp> 和 <samp>booking</samp>。',
        ],
        ['空格：AND', '<kbd>slow burn</kbd> 可找到同时含有两个词的标签。'],
        ['||：或', '<kbd>angst || fluff</kbd> 可找到含有其中一个词或两者兼有的标签。'],
        [
          '" "：完整词组',
          '<kbd>"slow burn"</kbd> 可找到 <samp>Slow Burn</samp>，但找不到 <samp>Burn Slowly</samp>。',
        ],
        [
          'NOT：排除',
          '<kbd>angst NOT fluff</kbd> 可找到含有 <samp>angst</samp> 但不含 <samp>fluff</samp> 的标签。',
        ],
      ])}`,
  },
  {
    name: 'translateWorkSearchResultsHelp',
    keys: ['Work search results help'],
    title: '作品搜索：结果 帮助',
    body: `
      <h4>作品搜索：结果</h4>
      <p>最新的匹配作品排在最前面，其余结果按相关性排序。如果结果太多，与其逐页翻阅，不如改用更准确的搜索词。</p>`,
  },
  {
    name: 'translateTagSearchResultsHelp',
    keys: ['Tag search results help'],
    title: '标签搜索:结果 帮助',
    body: `
      <h4>标签搜索结果</h4>
      <p><span class="canonical">突出显示</span>的标签是规范标签。</p>
      <p>最新的标签排在最前面，其余标签先按类型、再按名称的字母顺序排列。</p>
      <p>如果标签太多，与其逐页翻阅，不如缩小搜索范围。</p>`,
  },
];
