/*
 * Holds the Chinese help on writing in HTML and on the rich text editor. The two come in different
 * shapes: the editor help is a complete entry with keys and a title, while the HTML help is
 * exported as bare markup, so whoever imports it has to supply the rest. In both, tags that the
 * reader should see are written as entities, and real tags give the layout.
 */
import type { HelpModalEntry } from './help-modal-entry.ts';

/**
 * Elements stand bare and attributes in square brackets, as in a and [align]. The string goes into
 * the markup below as it is, so it must not contain angle brackets or ampersands.
 */
const allowedNames =
  'a, abbr, acronym, address, [align], [alt], [axis], b, big, blockquote, br, caption, center, cite, [class], code, col, colgroup, dd, del, details, dfn, div, dl, dt, em, figcaption, figure, h1, h2, h3, h4, h5, h6, [height], hr, [href], i, img, ins, kbd, [lang], li, [name], ol, p, pre, q, rp, rt, ruby, s, samp, small, span, [src], strike, strong, sub, summary, sup, table, tbody, td, tfoot, th, thead, [title], tr, tt, u, ul, var, [width]';

/**
 * The examples under the three headings at the end show each tag twice, once as text and once at
 * work: the entities spell out the em tags, and between them a real em element holds 着重. Edit both
 * halves together, or the example will show one tag and demonstrate another. The allowed names are
 * filled in when the module loads, so their constant has to stay above this one.
 */
export const htmlHelpBody = `
      <h2>Archive 上的 HTML</h2>
      <h3>允许的 HTML</h3>
      <p><code>${allowedNames}</code></p>
      <h3>我们如何格式化您的 HTML？</h3>
      <p>您输入的 HTML 会经过清理和格式化，以保证作品能在各种设备上安全、正确地显示。</p>
      <ul>
        <li>空行会转换为段落标签。</li>
        <li>单个换行会转换为换行标签。</li>
        <li>两个相邻的换行标签会转换为一个段落。</li>
        <li>两个空行会添加一个只含不间断空格的段落。</li>
        <li>嵌套错误的标签会重新嵌套：&lt;em&gt;&lt;strong&gt;text!&lt;/em&gt;&lt;/strong&gt; 会变为 <em><strong>text!</strong></em>。</li>
        <li>未关闭的格式标签会在其所在段落的结尾处关闭。</li>
        <li>跨越多个段落的格式标签会在每个段落中分别打开和关闭。</li>
        <li>写在同一行的自定义 HTML 不会自动添加标签。</li>
        <li>如果某个段落过大，请手动添加段落标签。</li>
      </ul>
      <p class="note">编辑作品时，您会看到格式化之后的 HTML。</p>
      <p class="note">好的 HTML 描述内容是什么，而不是它看起来如何。这样，使用屏幕阅读器或自己的界面的读者也能顺利阅读。</p>
      <p class="note">如果您想改变作品的外观，请使用作品界面，而不是为外观编写 HTML。</p>
      <p>以下是一些具体建议：</p>
      <dl id="help">
        <dt>标题：<code>h1, h2, h3, h4, h5, h6</code></dt>
        <dd id="headings">
          <ul>
            <li><h1>&lt;h1&gt;标题&lt;/h1&gt;</h1></li>
            <li><h2>&lt;h2&gt;副标题&lt;/h2&gt;</h2></li>
            <li><h3>&lt;h3&gt;章节标题&lt;/h3&gt;</h3></li>
            <li><h4>&lt;h4&gt;场景标题&lt;/h4&gt;</h4></li>
            <li><h5>&lt;h5&gt;小标题&lt;/h5&gt;</h5></li>
            <li><h6>&lt;h6&gt;脚注标题&lt;/h6&gt;</h6></li>
          </ul>
        </dd>
        <dt>强调：<code>em, strong</code></dt>
        <dd id="emphasis">
          <ul>
            <li>&lt;em&gt;<em>着重</em>&lt;/em&gt;</li>
            <li>&lt;strong&gt;<strong>强烈着重</strong>&lt;/strong&gt;</li>
          </ul>
        </dd>
        <dt>引用：<code>blockquote, q, cite</code></dt>
        <dd id="quotes">
          <ul>
            <li>&lt;blockquote&gt;<blockquote><p>一段引文</p></blockquote>&lt;/blockquote&gt;</li>
            <li>&lt;q&gt;<q>简短的引文</q>&lt;/q&gt;</li>
            <li>&lt;cite&gt;<cite>作品的标题</cite>&lt;/cite&gt;</li>
          </ul>
        </dd>
      </dl>`;

/**
 * Blanks beside code, kbd and abbr elements have to be kept by hand. The test of the help texts
 * replaces such elements or their tags with a blank or a line break before it looks for Chinese
 * and Latin letters that touch, so it does not notice one that is missing there.
 */
export const editorHelp: HelpModalEntry[] = [
  {
    name: 'translateRteHelpModal',
    keys: ['Rte help'],
    title: '富文本 帮助',
    body: `
      <h2>富文本</h2>
      <p>富文本编辑器（<abbr title="富文本编辑器">RTE</abbr>）的表现取决于您的设备、浏览器、操作系统以及所粘贴文本的来源。格式规范的文档效果更好。</p>
      <ul>
        <li><p><strong>段落之间只按一次 <kbd>Enter</kbd>。</strong>RTE 会为每个段落添加 <code>&lt;p&gt;</code> 标签，多余的空行会增大段落间距。</p></li>
        <li><p><strong>使用文本编辑器的预设样式。</strong>标题、引用和代码使用预设样式，才能转换为正确的 <abbr title="超文本标记语言">HTML</abbr>。</p></li>
      </ul>
      <h3>从特定文本编辑器粘贴</h3>
      <h4>Google Drive</h4>
      <p>Archive 不允许使用内联 <abbr title="层叠样式表">CSS</abbr> 样式，因此只有普通的 HTML 格式能够保留。</p>
      <p>有些格式在 RTE 中看似保留了下来，但在您预览或发布时，会被 Archive 的 HTML 清理工具移除。</p>
      <h4>Scrivener</h4>
      <p>要保留格式，请将文本复制为 HTML，然后粘贴到 HTML 编辑器中：</p>
      <ol>
        <li>打开 Edit 菜单</li>
        <li>选择 Copy Special</li>
        <li>选择 Copy as HTML</li>
      </ol>
      <h3>粘贴特定类型的格式</h3>
      <h4>下划线和删除线</h4>
      <p>许多文本编辑器使用 CSS 添加下划线和删除线，粘贴后这些格式会丢失。</p>
      <p>请在 HTML 编辑器中手动添加 <code>&lt;u&gt;</code>、<code>&lt;del&gt;</code>、<code>&lt;strike&gt;</code> 或 <code>&lt;s&gt;</code> 标签。</p>
      <h4>对齐</h4>
      <p>使用 CSS 设置的对齐方式在粘贴后会丢失。</p>
      <p>您可以使用 <code>align</code> 属性或 <code>&lt;center&gt;</code> 标签，也可以使用作品界面。</p>
      <h4>标题</h4>
      <p>放大并加粗的文字<em>不是</em>标题。请使用文本编辑器的标题样式，或在 HTML 编辑器中添加 <code>&lt;h4&gt;</code> 等标签。</p>
      <h4>缩进文本</h4>
      <p>HTML 会忽略段落开头的空格和制表符。要缩进段落，请使用作品界面。</p>`,
  },
];
