/*
 * Supplies the Chinese help texts on skins as a list of fixed entries. An entry joins the English
 * titles by which the dialog is recognised to a Chinese title and a body of markup. The list is
 * spread into the table of help entries in translate-help-dialog.ts, which looks up the title of
 * the open dialog, replaces the whole content with the body and then writes the new title. Nothing
 * is computed here apart from the two lists of CSS properties, which are put into the text on
 * creating skins once, when the module loads.
 */
import { propertyFamilies, singleProperties } from './css-properties.ts';
import type { HelpModalEntry } from './help-modal-entry.ts';

/**
 * Lookup goes by `keys`, compared exactly with the dialog's English title, so a change of case or
 * spacing there leaves the dialog in English. The body replaces all the site's content, so it has
 * to bring its own headings, links and examples. White space inside `<pre>` is shown as written:
 * the `.lamp` lines start at the margin for that reason, and indenting them with the code would
 * indent them on the page. The figures for the vertical gap are multiples of the font size: 15
 * pixels times 2 gives 30, and times 0.5 gives 7.5, rounded to 8 in the text.
 */
export const skinHelp: HelpModalEntry[] = [
  {
    name: 'translateSkinsApprovalModal',
    keys: ['Skins approval'],
    title: '界面审核',
    body: `
      <h4>公共界面</h4>
      <p>Archive 不再将用户创建的界面添加到公共列表，因此您无法申请审核，此复选框仅供站点管理员使用。您仍可以使用<a href="/skins?skin_type=Site">公共站点界面</a>和<a href="/skins?skin_type=WorkSkin">公共作品界面</a>，也可以创建供自己使用的界面。</p>`,
  },
  {
    name: 'translateSkinsCreatingModal',
    keys: ['Skins creating'],
    title: '界面创建',
    body: `
      <dl id="help">
        <dt>使用向导或自己的 CSS 创建界面</dt>
        <dd>您可以使用界面向导，也可以编写自己的 CSS。出于安全考虑，Archive 仅接受部分 CSS，其她所有声明和全部注释都会被移除。</dd>
        <dt>允许以下属性的所有变体和简写</dt>
        <dd><code>${propertyFamilies}</code></dd>
        <dt>还允许以下单个属性</dt>
        <dd><code>${singleProperties}</code></dd>
        <dt>参考其她公共界面</dt>
        <dd>您可以查看并复制<a href="/skins">所有已批准的公共界面</a>的代码。</dd>
        <dt>每个规则集中，每个属性只能声明一次</dt>
        <dd>
          <p>对于每个属性，Archive 的 CSS 解析器只保留一条声明。例如，在以下规则集中，只有最后一条声明会保留：</p>
          <pre>.lamp {
  background: -moz-linear-gradient(top, #fff, #ddd);
  background: -webkit-linear-gradient(top, #fff, #ddd);
  background: -o-linear-gradient(top, #fff, #ddd);
}</pre>
          <p>请改为每条声明使用一个规则集：</p>
          <pre>.lamp { background: -moz-linear-gradient(top, #fff, #ddd); }
.lamp { background: -webkit-linear-gradient(top, #fff, #ddd); }
.lamp { background: -o-linear-gradient(top, #fff, #ddd); }</pre>
        </dd>
        <dt>字体与字体系列</dt>
        <dd>
          <p>不接受 <code>font</code> 简写，请分别声明，例如 <code>font-size: 1.1em; font-weight: bold;</code>。</p>
          <p>接受任何由字母和数字组成的字体名称。引号可以省略，但必须成对：可以使用 <code>'Gill Sans'</code>，不能使用 <code>'Gill Sans"</code>。字体必须安装在读者的系统上，因此建议同时提供备用字体，请参阅<a href="https://www.w3schools.com/cssref/css_fonts_fallbacks.asp">网页安全字体</a>。</p>
          <p><strong>不接受</strong> <code>@font-face</code>。如果您的界面使用了不常见的字体，请在界面的简介中提供下载链接。</p>
        </dd>
        <dt>URL</dt>
        <dd>可以通过 url() 使用 JPG、GIF 和 PNG 格式的外部图片，例如 <code>url('https://example.com/my_awesome_image.jpg')</code>。使用外部图片的界面不会被批准为公共界面。</dd>
        <dt>关键字</dt>
        <dd>接受所有标准的 CSS 关键字，例如 <code>absolute</code>、<code>bottom</code>、<code>center</code> 和 <code>underline</code>。</dd>
        <dt>数值</dt>
        <dd>最多两位小数，可以是百分比，也可以使用<a href="https://www.w3schools.com/css/css_units.asp">各种单位</a>：<code>cm, em, ex, in, mm, pc, pt, px</code>。建议使用 em，让界面随读者的字体大小调整。</dd>
        <dt>颜色</dt>
        <dd>可以使用十六进制、rgb 和 rgba 值，例如 <code>#000</code>、<code>rgb(0,0,0)</code> 和 <code>rgba(0,0,0,0)</code>。也接受颜色名称，请参阅<a href="https://www.w3schools.com/colors/colors_names.asp">常用颜色名称列表</a>。</dd>
        <dt>缩放</dt>
        <dd>transform 接受 scale，数值最多两位小数。</dd>
        <dt>注释</dt>
        <dd>CSS 中的注释会被移除。</dd>
        <dt>CSS 基础</dt>
        <dd>
          <p>如果您刚开始接触 CSS，一条规则的形式为：<code>selector { property: value; }</code></p>
          <p><strong>选择器</strong>（selector）指定规则作用于页面的哪一部分，<strong>属性</strong>（property）指定要改变什么，<strong>值</strong>（value）指定改变成什么。例如：</p>
          <ul>
            <li><code>body { color: purple; }</code> 将页面文字变为紫色</li>
            <li><code>.blurb { border: 1px solid; }</code> 为列表中的每个作品添加边框</li>
            <li><code>#footer { display: none; }</code> 隐藏页脚</li>
          </ul>
          <p>教程：</p>
          <ul>
            <li><a href="https://www.w3schools.com/css/css_intro.asp">CSS 简介</a></li>
            <li><a href="https://developer.mozilla.org/docs/CSS/Getting_Started">MDN 的 CSS 入门教程</a></li>
          </ul>
        </dd>
      </dl>`,
  },
  {
    name: 'translateSkinsConditionsModal',
    keys: ['Skins conditions'],
    title: '界面条件',
    body: `
      <h3>界面条件</h3>
      <p>条件决定何时加载界面的 CSS。</p>
      <ul>
        <li>
          <h4>界面的应用方式</h4>
          <dl>
            <dt>附加到 Archive 界面</dt>
            <dd>在站点的样式之后加载您的界面。95% 的情况下都应选择此项。</dd>
            <dt>完全替换 Archive 界面</dt>
            <dd>不加载站点的样式，适用于复杂的界面。您可以将需要保留的部分添加为母级界面。</dd>
          </dl>
        </li>
        <li>
          <h4>仅作母级</h4>
          <p class="note">此类界面只能作为其她界面的母级使用，不会出现在主界面列表中。</p>
        </li>
        <li>
          <h4>媒体类型</h4>
          <p class="note">您可以选择多个类型。设备只会加载其支持的类型。</p>
          <dl>
            <dt>all</dt>
            <dd>所有设备</dd>
            <dt>screen</dt>
            <dd>电脑屏幕</dd>
            <dt>handheld</dt>
            <dd>部分手持设备</dd>
            <dt>speech</dt>
            <dd>朗读页面的设备</dd>
            <dt>print</dt>
            <dd>打印页面时</dd>
            <dt>braille, embossed, projection, tty, tv</dt>
            <dd>请参阅 <a href="https://www.w3.org/TR/CSS2/media.html">W3C 的媒体类型规范</a></dd>
            <dt>only screen and (max-width: 450px)</dt>
            <dd>小型手机屏幕，这类设备不会加载 handheld 类型</dd>
          </dl>
        </li>
        <li>
          <h4>仅限 Internet Explorer</h4>
          <p class="note">您可以将界面限定为仅在 Internet Explorer 中加载。</p>
          <dl>
            <dt>IE</dt>
            <dd>所有版本</dd>
            <dt>IE5, IE6, IE7, IE8, IE9</dt>
            <dd>仅限该版本</dd>
            <dt>IE8_or_lower</dt>
            <dd>版本 8 及更早的版本</dd>
          </dl>
        </li>
      </ul>
      <h4>使用母级界面</h4>
      <p>例如，一个界面可以拆分为四个母级界面：主要 CSS、特定浏览器的样式、手持设备的样式和打印样式。</p>`,
  },
  {
    name: 'translateSkinsParentsModal',
    keys: ['Skins parents'],
    title: '界面母级',
    body: `
      <h3>界面母级</h3>
      <p>您可以将一个站点界面设为另一个的母级，从而叠加使用。母级界面按顺序加载。要了解更多信息，请参阅<a href="/faq/skins-and-archive-interface">界面常见问题</a>。</p>
      <p>默认情况下，您的界面在站点的样式之后加载。您也可以选择完全替换站点的样式。</p>
      <h4>加载 Archive 界面组件</h4>
      <p>替换站点样式的界面，可以将构成站点默认外观的所有界面加载为母级。仅当您选择“完全替换 Archive 界面”时，才会提供此选项。</p>`,
  },
  {
    name: 'translateSkinsWizardFontModal',
    keys: ['Skins wizard font'],
    title: '界面向导 字体',
    body: `
      <p>默认值为 <code>'Lucida Grande'、'Lucida Sans Unicode'、Verdana、Helvetica、sans-serif、'GNU Unifont'</code>。</p>
      <p>您可以填写任何已安装的字体。请用逗号分隔多个备用字体，以便在其她设备上使用。</p>
      <p>含有空格的字体名称可以使用单引号或双引号：<kbd>'Gill Sans'</kbd> 或 <kbd>"Gill Sans"</kbd>。</p>`,
  },
  {
    name: 'translateSkinsWizardFontSizeModal',
    keys: ['Skins wizard font size'],
    title: '界面向导 字体大小',
    body: `
      <p>默认值为 <code>100%</code>。</p>
      <p>字体大小是相对于浏览器默认大小的百分比：小于 100 时缩小，大于 100 时放大，100 则保持不变。</p>`,
  },
  {
    name: 'translateSkinsWizardVerticalGapModal',
    keys: ['Skins wizard vertical gap'],
    title: '界面向导 垂直间距',
    body: `
      <p>默认值为 <code>1.1286em</code>。</p>
      <p>此数值是作品字体大小的倍数。数值越大，段落之间的间距越宽。</p>
      <p>以常见的 15 像素字体为例，<kbd>2</kbd> 对应 30 像素的间距，<kbd>0.5</kbd> 约为 8 像素。</p>`,
  },
  {
    name: 'translateSkinsWizardAccentColorModal',
    keys: ['Skins wizard accent color'],
    title: '界面向导 强调色',
    body: `
      <p>默认值为 <code>#ddd</code>。</p>
      <p>它会替换整个站点中的灰色：表单的背景、主导航的下拉菜单，以及仪表盘中的同人圈和最新作品部分。</p>`,
  },
];
