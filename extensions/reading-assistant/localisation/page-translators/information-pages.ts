/*
 * Replaces the content of whole information pages, such as those on the organisation, donations
 * and diversity, with fixed Chinese text. `translateInformationPage` goes through the table for
 * entries of the current page type, reads the heading on the page to find out which version of the
 * text the site is showing, and swaps everything in the container for a new heading and the parsed
 * body. The container is then marked, and that mark stops a later run before it compares headings
 * again.
 */
import { parseMarkup } from '../../core/markup.ts';
import { isLocalised, markLocalised } from '../localised-mark.ts';
import type { PageType } from '../page-type.ts';

/**
 * One version of one page. Several entries may share a page type; the heading on the page then
 * decides between them.
 */
interface InformationPage {
  pageType: PageType;
  /**
   * Selector of the element whose children are replaced. Entries of the same page type must name
   * the same container, since the search ends as soon as one isn't found.
   */
  container: string;
  /** In the English heading, which tells the page's version. */
  key: string;
  /**
   * Plain text with two uses: it becomes the new `h2`, and it is compared with the heading on the
   * page in case that is already Chinese. The comparison is exact, so even the spacing has to
   * agree with the dictionary's translation.
   */
  heading: string;
  /** Fixed markup. */
  body: string;
}

/**
 * These three are put into the links of the bodies when the module loads, so they must stand above
 * `pages`. They end without a slash, because the templates continue them with a path, a fragment
 * or nothing.
 */
const otw = 'https://www.transformativeworks.org';
const code = 'https://github.com/otwcode/otwarchive';
const tasks = 'https://otwarchive.atlassian.net/browse/AO3';

/**
 * The first entry that fits wins, so within a page type no key may be part of another version's
 * heading. 'About the OTW' and 'About AO3 and the OTW' meet this, as neither contains the other.
 * The bodies leave out the main `h2`, which is created separately, and start with the content
 * below it. The `id` attributes on their headings are targets for links that lead to a part of the
 * page.
 */
const pages: InformationPage[] = [
  {
    pageType: 'about_page',
    container: 'div#main.about',
    key: 'About the OTW',
    heading: '关于 OTW',
    body: `<div class="userstuff">
      <p>再创作组织（OTW）由同人爱好者于 2007 年创立，是一个致力于保存同人作品和同人文化的非营利组织。</p>
      <p>我们相信同人作品具有再创作性，且再创作是合法的。我们保护同人作品免受商业利用和法律挑战。</p>
      <p>Archive of Our Own 为同人作品提供非商业、非营利的托管服务，并使用开源软件。您可以查看<a href="${code}">源代码</a>和<a href="${tasks}">问题跟踪</a>。</p>
      <p>我们的其她项目包括：</p>
      <ul>
        <li><a href="https://fanlore.org">Fanlore</a>：记录同人历史与文化的维基</li>
        <li><a href="${otw}/projects/legal">法律倡导</a>：为同人作品提供法律支持</li>
        <li><a href="https://opendoors.transformativeworks.org">Open Doors</a>：为面临风险的同人项目提供庇护</li>
        <li><a href="https://journal.transformativeworks.org/index.php/twc">Transformative Works and Cultures</a>：经同行评审的学术期刊</li>
      </ul>
      <p>要了解更多信息，请访问 <a href="${otw}">OTW 网站</a>和<a href="${otw}/faq/">常见问题</a>，或<a href="${otw}/contact_us/?who=Communications">联系宣传委员会</a>。</p>
    </div>`,
  },
  {
    pageType: 'about_page',
    container: 'div#main.about',
    key: 'About AO3 and the OTW',
    heading: '关于 AO3 与 OTW',
    body: `<div class="userstuff">
      <h3 class="heading" id="ao3">关于 AO3</h3>
      <p><a href="${otw}/our-projects/archive-of-our-own/">Archive of Our Own</a>（AO3）保存同人爱好者为自己喜爱的书籍、剧集和游戏创作的故事、画作、歌曲和录音。它不出售任何东西，也不展示广告。</p>
      <p><strong>在这里，每个人都可以发布别人可能觉得奇怪的内容。我们称之为<a href="/tos_faq#max_inclusiveness">对同人作品内容的最大包容</a>。</strong>只要符合<a href="/content">内容政策</a>和<a href="/tos">服务条款</a>的其余部分，即使有读者不喜欢，作品也会保留。</p>
      <p>站点使用<a href="${code}#otw-archive">开源的作品库软件</a>，任何人都可以阅读和改进它。想要<a href="${code}/blob/master/CONTRIBUTING.md">参与贡献</a>的人，可以在 <a href="${tasks}">Jira 项目</a>中找到待完成的任务。</p>
      <p>第一个公开版本于 2009 年上线。其余的故事请参阅 <a href="https://fanlore.org/wiki/Archive_of_Our_Own">Fanlore 上的 AO3 历史</a>。</p>
      <h4 class="heading" id="our_team">我们的团队</h4>
      <p>所有工作都由志愿者完成，她们分属多个<a href="${otw}/committees/">委员会</a>：</p>
      <ul>
        <li><a href="${otw}/committees/accessibility-design-technology-committee/">无障碍、设计与技术委员会</a>编写和修复代码。</li>
        <li><a href="${otw}/committees/ao3-documentation-committee/">AO3 文档委员会</a>撰写帮助文本。</li>
        <li><a href="${otw}/committees/communications-committee/">宣传委员会</a>撰写动态。</li>
        <li><a href="${otw}/committees/open-doors-committee/">Open Doors 委员会</a>迁入即将消失的旧作品库。</li>
        <li><a href="${otw}/committees/policy-abuse-committee/">政策与滥用委员会</a>解答与规则有关的问题。</li>
        <li><a href="${otw}/committees/support-committee/">支持委员会</a>解答其余的所有问题。</li>
        <li><a href="${otw}/committees/systems-committee/">系统委员会</a>维护服务器。</li>
        <li><a href="${otw}/committees/tag-wrangling-committee/">标签整理委员会</a>将含义相同的标签关联起来。</li>
        <li><a href="${otw}/committees/translation/">翻译委员会</a>将动态译为其她语言。</li>
        <li><a href="${otw}/committees/user-response-translation-committee/">用户回复翻译委员会</a>帮助阅读以其她语言写成的来信。</li>
      </ul>
      <h3 class="heading" id="otw">关于 OTW</h3>
      <p>站点背后是一个依靠<a href="https://donate.transformativeworks.org/otwgive">捐赠</a>运作的非营利组织。<a href="${otw}/what_we_believe/">OTW 的使命</a>是保护<a href="${otw}/faq/what-do-you-mean-by-a-transformative-work/">再创作的同人作品</a>，并留住创作者们的记忆。</p>
      <p>我们的其她主要项目包括：</p>
      <ul>
        <li><a href="${otw}/our-projects/fanlore/">Fanlore</a>，同人爱好者在此书写自己的历史。<a href="https://fanlore.org">访问 Fanlore。</a></li>
        <li><a href="https://transformativeworks.org/projects/legal">法律倡导</a>，在法庭和政府机构面前为同人作品发声。</li>
        <li><a href="${otw}/our-projects/open-doors/">Open Doors</a>，为无处可去的作品库提供庇护。<a href="https://opendoors.transformativeworks.org">访问 Open Doors。</a></li>
        <li><cite><a href="${otw}/our-projects/twc/">Transformative Works and Cultures</a></cite>，研究同人爱好者及其作品的期刊。<a href="https://journal.transformativeworks.org/index.php/twc">访问 TWC。</a></li>
      </ul>
      <h3 class="heading" id="learn_more">了解更多</h3>
      <p>要了解站点的使用方法，请参阅 <a href="/faq">Archive 常见问题</a>；<a href="${otw}/faq/">OTW 常见问题</a>介绍了更多关于该组织的信息。如果您愿意提供帮助，请查看<a href="/donate">捐赠或志愿参与</a>。</p>
      <p>如果出现故障，请<a href="/support">联系支持团队</a>。如果有人违反规则，请<a href="/abuse_reports/new">联系政策与滥用团队</a>。其余事宜请<a href="${otw}/contact_us/?who=Communications">联系宣传委员会</a>。</p>
    </div>`,
  },
  {
    pageType: 'donate_page',
    container: 'div#main.donate',
    key: 'Donations',
    heading: '捐赠',
    body: `<h3 class="heading">支持 AO3 有两种主要方式：捐赠时间或资金。</h3>
    <div class="userstuff">
      <h3>捐赠时间</h3>
      <p><a href="${otw}">再创作组织</a>会定期为 AO3 和<a href="${otw}/our-projects">我们的其她项目</a>招募志愿者。AO3 的志愿者委员会包括无障碍、设计与技术、AO3 文档、政策与滥用、支持、系统和标签整理。</p>
      <p>您也可以贡献代码：请查看我们的<a href="${code}">代码仓库</a>和<a href="${tasks}">问题跟踪</a>。其她志愿职位请参阅<a href="${otw}/volunteer">志愿职位列表</a>；您还可以<a href="${otw}/you-can-now-subscribe-to-otw-news-by-email">通过邮件订阅动态</a>，以便在开放招募时收到通知。</p>
      <h3>捐赠资金</h3>
      <p>服务器和带宽都需要费用。您可以<a href="https://donate.transformativeworks.org/otwgive">向 OTW 捐款</a>以支持站点的运营。我们绝不会将您的 AO3 用户名与财务信息关联。</p>
    </div>`,
  },
  {
    pageType: 'diversity_statement',
    container: 'div#main.diversity',
    key: 'You are welcome at the Archive of Our Own.',
    heading: '欢迎来到 Archive of Our Own 。',
    body: `<div class="userstuff">
      <p>无论您是谁，只要您喜爱同人作品，这里就欢迎您。</p>
      <p>我们希望为所有同人圈建立一个长久的作品库。它由同人爱好者为同人爱好者创建，并随着您的使用和<a href="/support">反馈</a>不断成长。</p>
      <p><a href="/admin_posts">我们的团队</a>无法一次就把所有事情做好，但我们力求平衡，并认真对待每一条反馈。</p>
      <p>在少数<a href="/content">必要的限制</a>之内，您可以自由创作。您的权利载于<a href="/tos">服务条款</a>。</p>
      <p>一些<a href="/admin_posts/295">重要功能</a>仍有待实现：支持文字以外的作品、提供其她语言的界面，以及更多互相结识的方式。</p>
      <p>我们希望持有各种观点的人都能在这里相聚和分享。</p>
      <p>Archive 是为您而建的。欢迎加入！</p>
    </div>
    <br>
    <p>本声明改编自 <a href="https://www.dreamwidth.org">Dreamwidth</a> 的<a href="https://www.dreamwidth.org/legal/diversity">多元化声明</a>。</p>
    <p><a rel="license" href="https://creativecommons.org/licenses/by-sa/3.0/"><img alt="Creative Commons License" src="https://i.creativecommons.org/l/by-sa/3.0/88x31.png"></a><br>本作品采用<a rel="license" href="https://creativecommons.org/licenses/by-sa/3.0/">知识共享署名-相同方式共享 3.0 未本地化版本许可协议</a>进行许可。</p>`,
  },
  {
    pageType: 'diversity_statement',
    container: 'div#main.diversity',
    key: 'Diversity Statement',
    heading: '多元化声明',
    body: `<div class="userstuff">
      <p><big><strong>欢迎来到 Archive of Our Own（AO3）。</strong></big></p>
      <p>这里<a href="/about">由同人爱好者为同人爱好者创建</a>。它向所有同人圈开放，也向每一位阅读、写作、绘画、歌唱或只是观看的人开放。做同人爱好者没有唯一正确的方式。</p>
      <p>我们所说的<a href="/tos_faq#max_inclusiveness">对同人作品内容的最大包容</a>是认真的。<a href="/content">内容政策</a>尽可能留出空间，我们如何保护您的<a href="/privacy">隐私</a>则载于<a href="/tos">服务条款</a>。</p>
      <p>如果门很难打开，欢迎就没有多大意义。每次<a href="/admin_posts?tag=1">更新 AO3</a> 时，我们都会寻找仍将人们挡在门外的障碍。</p>
      <p>这一切都不是一个人能完成的。它需要<a href="${otw}/how-you-can-help/">捐赠者、用户和志愿者</a>，无论是在这里，还是在<a href="${otw}/our-projects/">再创作组织的其她项目</a>中。</p>
      <p>请告诉我们还缺少什么：我们会阅读<a href="/support">您的反馈</a>。</p>
    </div>`,
  },
];

/** Replaces the whole page. */
export function translateInformationPage(pageType: PageType): void {
  // For a page type without an entry the loop runs through and nothing is changed.
  for (const page of pages) {
    if (page.pageType !== pageType) continue;
    const container = document.querySelector(page.container);
    // Read before the content is replaced, as this heading is the only sign of the version.
    const heading = container?.querySelector('h2.heading')?.textContent;
    // Ends the search instead of going on to the next entry: with the container shared by all
    // versions of a page, another entry would meet the same obstacle.
    if (!container || !heading || isLocalised(container)) return;
    // The dictionary has some of the headings too.
    if (!heading.includes(page.key) && heading !== page.heading) continue;
    // Built as an element, so the heading is taken as text and not parsed. It keeps the class
    // `heading`, by which it was found.
    const chineseHeading = Object.assign(document.createElement('h2'), {
      className: 'heading',
      textContent: page.heading,
    });
    // Only the children go; the container keeps its own attributes, including the class that the
    // selector needs. An `h2` reading 'About AO3 and the OTW' passes over the first entry, whose
    // key it doesn't contain, and gets the body of the second.
    container.replaceChildren(chineseHeading, parseMarkup(page.body).content);
    // Comes after the replacement, so the mark is set only on a container that really holds the
    // Chinese text.
    markLocalised(container);
    return;
  }
}
