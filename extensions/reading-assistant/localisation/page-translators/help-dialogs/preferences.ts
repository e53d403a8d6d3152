import type { HelpModalEntry } from './help-modal-entry.ts';

/** The terms are the labels of the form's check boxes, as the dictionary has them. */
export const preferencesHelp: HelpModalEntry[] = [
  {
    name: 'translatePrivacyPreferences',
    keys: ['Privacy preferences'],
    title: '隐私偏好',
    body: `
      <h4>隐私偏好</h4>
      <dl id="help">
        <dt>向其她人显示我的邮箱地址</dt>
        <dd>在您的个人资料中显示您的邮箱地址。</dd>
        <dt>向其她人显示我的出生日期</dt>
        <dd>在您的个人资料中显示您的出生日期。</dd>
        <dt>尽可能对搜索引擎隐藏我的作品</dt>
        <dd>请求搜索引擎不要收录您的作品。并非所有搜索引擎都会遵守，而且列有您作品的列表页面仍可能被收录。最可靠的方法是将作品限定为仅注册用户可见。</dd>
        <dt>隐藏我作品上的分享按钮</dt>
        <dd>
          <p>分享按钮让读者可以在其她站点上分享您的作品。启用此项后，您的作品上不再显示这些按钮。</p>
          <p>读者仍然可以自行复制作品的链接。</p>
        </dd>
        <dt>允许其她人邀请我成为共同创作者</dt>
        <dd>
          <p>启用此项后，其她用户可以邀请您成为作品的共同创作者。您会收到通知，并可在仪表盘的共同创作请求页面中接受或拒绝邀请。</p>
          <p>关闭此项后，任何人都无法邀请您。</p>
          <p>更改此设置不会影响您已经参与共同创作的作品。</p>
        </dd>
      </dl>
      <p>要了解更多信息，请参阅<a href="/faq/preferences">偏好设置常见问题</a>。</p>`,
  },
  {
    name: 'translateDisplayPreferences',
    keys: ['Display preferences'],
    title: '显示偏好',
    body: `
      <h4>显示偏好</h4>
      <dl id="help">
        <dt>显示成人内容时无需向我确认</dt>
        <dd>直接打开成人向、限制级和未分级的作品，不再显示确认提示。</dd>
        <dt>默认显示整部作品</dt>
        <dd>将多章节作品显示在同一页面上，而不是逐章显示。</dd>
        <dt>隐藏内容预警（仍可手动显示）</dt>
        <dd>隐藏作品上的 Archive 预警，您可以逐个作品显示它们。此功能需要在浏览器中启用脚本。</dd>
        <dt>隐藏附加标签（仍可手动显示）</dt>
        <dd>隐藏作品上的附加标签，您可以逐个作品显示它们。此功能需要在浏览器中启用脚本。</dd>
        <dt>隐藏作品界面（仍可手动显示）</dt>
        <dd>不使用其她用户的作品界面，而以您自己的站点界面显示作品。</dd>
      </dl>`,
  },
  {
    name: 'translateSkinsBasics',
    keys: ['Skins basics'],
    title: '界面基础',
    body: `
      <p>站点界面可以改变 Archive 的外观。只有使用该界面的用户自己能看到变化。</p>
      <p>作品界面可以改变您的作品向其她人展示的样式。它仅影响作品的文本，您可以在其中定义自己的类。</p>`,
  },
  {
    name: 'translateWorkTitleFormat',
    keys: ['Work_title_format', 'Work title format'],
    title: '作品标题格式',
    body: `
      <h4>作品标题格式</h4>
      <p>此设置决定您阅读作品时浏览器标签页上显示的标题。示例：</p>
      <dl>
        <dt><code>TITLE&nbsp;- AUTHOR&nbsp;- FANDOM</code></dt>
        <dd>标题、创作者和同人圈，以连字符分隔（默认）</dd>
        <dt><code>TITLE&nbsp;- AUTHOR</code></dt>
        <dd>标题和创作者</dd>
        <dt><code>FANDOM_AUTHOR_TITLE</code></dt>
        <dd>同人圈、创作者和标题，以下划线代替连字符</dd>
      </dl>`,
  },
  {
    name: 'translateCommentPreferences',
    keys: ['Comment preferences'],
    title: '评论偏好',
    body: `
      <h4>评论偏好</h4>
      <dl id="help">
        <dt>关闭评论的邮件通知</dt>
        <dd>有人评论您的作品或回复您的评论时，不向您发送邮件。</dd>
        <dt>关闭评论的收件箱消息</dt>
        <dd>有人评论您的作品或回复您的评论时，不在收件箱中显示消息。</dd>
        <dt>关闭您自己评论的副本</dt>
        <dd>不向您发送您自己评论的副本。</dd>
        <dt>关闭点赞的邮件通知</dt>
        <dd>有人为您的作品点赞时，不向您发送邮件。</dd>
        <dt>不允许访客回复我在动态和其她用户作品上的评论</dt>
        <dd>访客无法回复您在动态和其她用户作品上的评论。要了解如何控制您自己作品的评论，请参阅<a href="/faq/posting-and-editing#controlaccess">发布与编辑常见问题</a>。</dd>
      </dl>`,
  },
  {
    name: 'translateCollectionPreferences',
    keys: ['Collection preferences'],
    title: '合集偏好',
    body: `
      <h4>合集、挑战活动与赠文偏好</h4>
      <dl id="help">
        <dt>允许其她人邀请我的作品加入合集</dt>
        <dd>
          <p>启用此项后，合集管理员可以邀请您的作品加入她们的合集。您可以在<a href="/faq/collections#collectionitems">合集内容页面</a>接受或拒绝邀请。</p>
          <p>未经您批准，您的作品不会出现在合集中。</p>
          <p>关闭此项后，任何人都无法邀请您的作品加入合集。</p>
        </dd>
        <dt>允许任何人向我赠送作品</dt>
        <dd>启用此项后，任何用户都可以向您赠送作品。关闭后，您仍可能收到挑战活动任务和已认领同人梗的赠文。您可以随时<a href="/faq/your-account#refusegift">拒绝赠文</a>。</dd>
        <dt>关闭来自合集的邮件通知</dt>
        <dd>不向您发送来自合集的邮件。</dd>
        <dt>关闭来自合集的收件箱消息</dt>
        <dd>不在收件箱中显示来自合集的消息。</dd>
        <dt>关闭赠文的邮件通知</dt>
        <dd>有人向您赠送作品时，不向您发送邮件。</dd>
      </dl>`,
  },
  {
    name: 'translateMiscPreferences',
    keys: ['Misc preferences'],
    title: '其她偏好',
    body: `
      <h4>其她偏好</h4>
      <dl id="help">
        <dt>开启历史记录</dt>
        <dd>保存您阅读过的作品列表。只有您自己能看到它。</dd>
        <dt>重新显示新用户帮助横幅</dt>
        <dd>再次显示首次登录时出现的帮助横幅。</dd>
        <dt>关闭每个页面上显示的横幅</dt>
        <dd>隐藏当前的全站横幅。有新横幅时，它会再次显示。</dd>
      </dl>`,
  },
];
