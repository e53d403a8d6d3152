/*
 * Supplies the Chinese help texts for the form on which works are posted, edited and imported,
 * from warnings and tags to comments and text encodings. The entries are plain data:
 * translate-help-dialog.ts spreads them into its table, finds one by the dialog's English title
 * and replaces the dialog's content with the body. Wording that is needed more than once is put in
 * when the module loads, either from the constant below or from the category terms shared with the
 * symbols key.
 */
import { genExplained, multiExplained } from './category-terms.ts';
import type { HelpModalEntry } from './help-modal-entry.ts';

/**
 * Used by the entries on categories, relationships, characters and additional tags. The fandom
 * entry links to the same page in a sentence of its own, so a change of the address has to be made
 * there too. It must be declared above the list, whose templates read it while the module loads.
 */
const seeTagsFAQ =
  '<p>（要了解更多信息，请参阅 Archive 的<a href="/faq/tags">标签常见问题</a>。）</p>';

/**
 * Some entries have several keys because the same help opens under different titles, for instance
 * for one work or for several; a further title needs only another key. None of them names a page
 * type, so they apply wherever a dialog has the title. The bodies are parsed as markup: characters
 * meant to be read need escaping, as in the relationship example with `&amp;` and the work skin
 * example, where `&lt;span` shows a tag instead of creating one. Names of ratings, warnings and
 * categories also occur in symbol-keys.ts and should stay the same in both.
 */
export const workFormHelp: HelpModalEntry[] = [
  {
    name: 'translateWarningHelpModal',
    keys: ['Warning help'],
    title: '预警 帮助',
    body: `
      <h4>预警标签</h4>
      <p>出于法律和其她方面的考虑，Archive 要求每位创作者决定是否就一组常见内容作出预警：暴力场景描写、主要角色死亡、强暴/非自愿性行为和未成年性行为。您可以选择不使用其中的部分预警，也可以添加更多预警。</p>
      <dl>
        <dt>不使用 Archive 预警：</dt>
        <dd>如果您不想使用预警，或者不想透露全部预警，请选择此项。作品中可能包含任何一种预警内容。</dd>
        <dt>暴力场景描写：</dt>
        <dd>适用于血腥、直白的暴力描写。程度由您自行判断。</dd>
        <dt>主要角色死亡：</dt>
        <dd>谁是主要角色由您自行判断。</dd>
        <dt>Archive 预警不适用：</dt>
        <dd>作品中没有上述四种内容时，请选择此项。您仍可以在附加标签中提供其她预警。</dd>
        <dt>强暴/非自愿性行为：</dt>
        <dd>适用于非自愿的性行为。如果您不确定是否属于此类，可以选择不使用 Archive 预警。</dd>
        <dt>未成年性行为：</dt>
        <dd>适用于涉及 18 岁以下角色的性行为描写。这里指的是人类角色；其她情况由您自行判断。</dd>
      </dl>
      <p>您可以使用附加标签添加其她预警或更详细的说明。要了解我们的预警政策，请参阅<a href="/content#II.J">服务条款</a>和<a href="/tos_faq#ratings_warnings_faq">服务条款常见问题</a>。</p>`,
  },
  {
    name: 'translateFandomHelpModal',
    keys: ['Fandom help'],
    title: '同人圈 帮助',
    body: `
      <h4>同人圈标签</h4>
      <p>请填写每个同人圈的完整名称，不要使用缩写。如果有多个同人圈（例如跨圈作品），请用逗号分隔。</p>
      <p>要了解更多关于标签的信息，包括如何添加 Archive 中尚不存在的标签，请参阅<a href="/faq/tags">标签常见问题</a>。</p>`,
  },
  {
    name: 'translateRatingHelpModal',
    keys: ['Rating help'],
    title: '分级 帮助',
    body: `
      <h4>分级标签</h4>
      <p>（要了解更多信息，请参阅<a href="/content#II.J">服务条款的分级与预警部分</a>。）</p>
      <dl id="help">
        <dt>未分级 (Adult!)</dt>
        <dd>未设定分级。在搜索和筛选时，此类作品按限制级处理，读者在打开前会看到成人内容提示。</dd>
        <dt>全年龄</dt>
        <dd>内容不太可能令人不适，适合所有年龄段的读者。</dd>
        <dt>青少年及以上</dt>
        <dd>内容可能不适合 13 岁以下的读者。</dd>
        <dt>成人向 (Adult!)</dt>
        <dd>含有成人主题（性、暴力等），但不如限制级作品直白。</dd>
        <dt>限制级 (Adult!)</dt>
        <dd>含有直白的成人主题，例如色情内容或血腥暴力。</dd>
      </dl>`,
  },
  {
    name: 'translateCategoriesHelp',
    keys: ['Categories help'],
    title: '分类 帮助',
    body: `
      <h4>分类标签</h4>
      ${seeTagsFAQ}
      <p>Archive 将作品分为六个分类。各个同人圈和用户对这些缩写的理解不尽相同。请选择最适合您作品的分类，也可以留空。</p>
      <dl>
        <dt>女/女</dt>
        <dd>女性与女性的配对</dd>
        <dt>女/男</dt>
        <dd>女性与男性的配对</dd>
        <dt>无CP</dt>
        <dd>${genExplained}</dd>
        <dt>男/男</dt>
        <dd>男性与男性的配对</dd>
        <dt>多配对</dt>
        <dd>${multiExplained}</dd>
        <dt>其她</dt>
        <dd>其她关系</dd>
      </dl>`,
  },
  {
    name: 'translateRelationshipsHelp',
    keys: ['Relationships help'],
    title: '关系 帮助',
    body: `
      <h4>关系标签</h4>
      ${seeTagsFAQ}
      <p>请使用角色的全名，例如恋爱关系用斜杠连接：<samp>Elizabeth Bennet/Fitzwilliam Darcy</samp>，非恋爱关系用 &amp; 连接：<samp>Elizabeth Bennet &amp; Jane Bennet</samp>。多个关系请用逗号分隔。用户创建的任何标签都不得超过 150 个字符，人数较多的关系可以使用简短的名称。</p>`,
  },
  {
    name: 'translateCharactersHelp',
    keys: ['Characters help'],
    title: '角色 帮助',
    body: `
      <h4>角色标签</h4>
      ${seeTagsFAQ}
      <p>请填写作品主要角色的全名，并用逗号分隔。</p>`,
  },
  {
    name: 'translateAdditionalTagsHelp',
    keys: ['Additional tags help'],
    title: '附加标签 帮助',
    body: `
      <h4>附加标签</h4>
      ${seeTagsFAQ}
      <p>您可以在此添加任何其她标签，例如“轻松甜蜜”、“架空”或“初吻”，也可以添加 Archive 预警之外的预警。请不要在此填写同人圈、关系或角色。多个标签请用逗号分隔。</p>`,
  },
  {
    name: 'translateCollectionsHelp',
    keys: ['Add collectible to collection', 'Adding To Collections'],
    title: '将作品添加到合集',
    body: `
      <h4>添加到合集</h4>
      <p>请输入合集名称，并用逗号分隔。作品将添加到您填写的每一个合集。</p>
      <p>合集名称是构成合集地址的短名称，类似于用户的登录名，而不是合集的显示标题：不同的合集可以使用相同的显示标题。如果您的浏览器启用了脚本，名称会自动补全。</p>
      <p>如果合集为审核制而您不是其成员，您的作品需经管理员批准才会出现在合集中。如果合集为匿名或未揭晓，在等待批准期间，您的作品也会保持匿名或隐藏；如果作品被拒绝，它将恢复正常显示。</p>
      <p>要将作品从合集中移除，请编辑作品并修改合集列表，或前往您帐户的合集页面。</p>`,
  },
  {
    name: 'translateRecipientsHelp',
    keys: ['Recipients'],
    title: '赠文对象',
    body: `
      <h4>赠文对象</h4>
      <p>请输入赠文对象的名称，并用逗号分隔。</p>
      <p>赠文会在署名下方显示赠文对象。赠文对象<strong>无需</strong>是注册用户。输入时会显示匹配的笔名；如果赠文对象是注册用户，她们将收到通知。</p>`,
  },
  {
    name: 'translateParentWorksHelp',
    keys: ['Parent works help'],
    title: '母作品 帮助',
    body: `
      <h4>母作品帮助</h4>
      <p>发布新作品时只能填写一个灵感来源。要添加更多灵感来源，请先保存作品，然后再编辑。</p>
      <p>您添加的所有作品都会列在表单下方的“当前的母作品”中。</p>`,
  },
  {
    name: 'translateChoosingSeriesHelp',
    keys: ['Choosing series'],
    title: '选择系列',
    body: `
      <h4>选择系列</h4>
      <p>系列是一组彼此相关、又可以各自独立阅读的故事。您可以随时在仪表盘中创建系列，或向系列中添加作品。</p>
      <p>如果您的故事尚未完结或分为多个章节，请改用多章节功能。</p>`,
  },
  {
    name: 'translateBackdatingHelp',
    keys: ['Backdating help', 'Publication Date Options'],
    title: '回溯日期 帮助',
    body: `
      <h4>发布日期选项</h4>
      <p>您可以为作品或单个章节设置其她发布日期。它决定作品在您的仪表盘和作品页面上的顺序。作品显示的更新日期，是作品日期与各章节日期中最晚的一个。</p>
      <p>发布后续章节时，系统会自动填入此日期，您可以修改它。</p>`,
  },
  {
    name: 'translateLanguagesHelp',
    keys: ['Languages help'],
    title: '语言 帮助',
    body: `
      <h4>语言</h4>
      <p>如果列表中没有您需要的语言，请通过<a href="/support">支持表单</a>告诉我们。您可以先发布作品，之后再修改语言。外部作品无需选择语言。</p>`,
  },
  {
    name: 'translateWorkSkins',
    keys: ['Work skins'],
    title: '作品界面',
    body: `
      <h4>作品界面</h4>
      <p>作品界面是一份样式表，用于改变您的作品向<strong>其她用户</strong>展示的样式。</p>
      <p>它<strong>仅</strong>影响作品正文，不会改变 Archive 的导航或背景，但您可以在其中定义自己的类。</p>
      <p>例如，要将一个词显示为蓝色：</p>
      <ul>
        <li><a href="/skins/new?skin_type=WorkSkin">创建一个作品界面</a>，内容为：<code>.bluetext { color: blue; }</code></li>
        <li>发布作品时选择该作品界面。</li>
        <li>在作品的 HTML 中，将这个词放入使用该类的 span 标签：<code>This word is &lt;span class="bluetext"&gt;blue&lt;/span&gt;.</code></li>
      </ul>
      <p>要了解更多信息，请参阅<a href="/faq/tutorial-creating-a-work-skin">作品界面创建教程</a>和<a href="/faq/skins-and-archive-interface">界面常见问题</a>。</p>`,
  },
  {
    name: 'translateRegisteredUsers',
    keys: ['Registered users'],
    title: '注册用户',
    body: `
      <h4>注册用户</h4>
      <p>注册用户是指拥有 Archive 帐户的用户。勾选此项后，只有已登录的用户才能看到您的作品。</p>`,
  },
  {
    name: 'translateCommentsModerated',
    keys: ['Comments moderated'],
    title: '评论需审核',
    body: `
      <h4>评论需审核</h4>
      <p>启用此项后，每条评论都需经您批准，才会显示在作品上。</p>`,
  },
  {
    name: 'translateWhoCanComment',
    keys: ['Who can comment on this work', 'Who can comment on these works'],
    title: '谁可以评论此作品',
    body: `
      <h4>谁可以评论此作品？</h4>
      <dl>
        <dt>注册用户及访客可评论</dt>
        <dd>任何能够看到作品的人都可以评论，无论是否登录。</dd>
        <dt>仅注册用户可评论</dt>
        <dd><strong>默认选项</strong>。只有已登录的用户才能评论。</dd>
        <dt>禁止评论</dt>
        <dd>任何人都无法发表新评论。</dd>
      </dl>
      <p>更改此设置不会影响已有的评论。如果您想删除评论，请参阅<a href="/faq/comments-and-kudos#commentother">如何删除其她人在我作品上的评论？</a></p>`,
  },
  {
    name: 'translateWorkImportTroubleshooting',
    keys: ['Work import'],
    title: '作品导入',
    body: `
      <h4>导入疑难解答</h4>
      <p>如果文本在破折号或带重音的字母处被截断，请在下方菜单中选择自定义编码。要了解更多信息，请参阅<a href="/help/encoding-help.html">编码帮助</a>。</p>
      <p>要从使用 eFiction 的站点导入分章作品，请填写每一章的地址，每行一个，一次最多 200 章。要了解更多信息，请参阅<a href="/faq/posting-and-editing#importwork">导入常见问题</a>。</p>
      <p>导入工具无法导入 Archive 自身的作品。要将作品转移到另一个帐户，请将新帐户添加为共同创作者，然后移除旧帐户。</p>
      <p>仅当导入工具在作品中找不到标签时，才会使用您在表单中填写的标签，除非您勾选了覆盖选项。</p>
      <p>导入后，您可以编辑作品。要了解更多信息，请参阅<a href="/faq/posting-and-editing">发布与编辑常见问题</a>。</p>
      <p>如果仍有问题，请查看<a href="/known_issues#importing">已知问题</a>页面。</p>`,
  },
  {
    name: 'translateEncodingHelp',
    keys: ['Encoding help'],
    title: '编码 帮助',
    body: `
      <h4>编码帮助</h4>
      <p>如果特殊字符丢失，或者只导入了部分文本，可能是因为未能正确识别作品的编码。最常见的编码是 UTF-8，其她编码则需要您手动选择。</p>
      <p>如果您不确定，请尝试 ISO-8859-1 (Latin-1) 或 Windows-1252（有时被误称为 ANSI），Windows 程序生成的文件常使用这两种编码。</p>`,
  },
  {
    name: 'translateChapterTitleHelpModal',
    keys: ['Chapter title'],
    title: '章节标题',
    body: `
      <h4>章节标题</h4>
      <p>您可以为章节添加标题，但这不是必填项。</p>`,
  },
];
