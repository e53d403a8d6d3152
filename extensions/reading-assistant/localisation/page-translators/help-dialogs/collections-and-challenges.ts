/*
 * Supplies the Chinese help texts about collections, challenges and tag sets as plain data.
 * Nothing is computed here: each entry pairs the English titles that identify a dialog with a
 * Chinese title and a body of ready markup. No entry names a page type, so none of them is tied to
 * one.
 */
import type { HelpModalEntry } from './help-modal-entry.ts';

/**
 * A key may belong to one dialog only, and help-texts.test.ts checks that over all the entries
 * gathered in helpEntries. It also checks the wording: the pronouns 其她 and 她们 are kept on purpose,
 * marks after a Chinese character are full-width, and a blank parts Chinese from Latin letters or
 * digits. So 包含 ASCII 字母 passes, while the same words without the blanks would fail.
 */
export const collectionHelp: HelpModalEntry[] = [
  {
    name: 'translateCollectionNameHelpModal',
    keys: ['Collection name'],
    title: '合集名称',
    body: `
      <h4>合集名称</h4>
      <p>您以后可以更改合集名称，但这会使指向该合集的链接失效。</p>
      <p>名称只能包含 ASCII 字母、数字和下划线，不能包含空格。</p>`,
  },
  {
    name: 'translatePseudIconCommentHelpModal',
    keys: ['Pseud icon comment'],
    title: '笔名图标注释文本',
    body: `<p>您可以在此填写头像的其她信息，例如头像制作者的署名。</p>`,
  },
  {
    name: 'translateCollectionModeratedHelpModal',
    keys: ['Collection moderated'],
    title: '合集审核制',
    body: `
      <h4>审核制合集</h4>
      <p>合集默认为非审核制。即便如此，合集的所有者和管理员仍可以拒绝作品。</p>
      <p>在审核制合集中，作品获得批准后才会显示。合集成员的作品会自动获得批准。</p>
      <p>所有者可以更改合集的设置、管理成员并删除合集；管理员可以批准或拒绝作品，并管理成员。</p>`,
  },
  {
    name: 'translateCollectionClosedHelpModal',
    keys: ['Collection closed'],
    title: '合集已关闭',
    body: `
      <h4>已关闭的合集</h4>
      <p>合集关闭后，只有维护者（所有者和管理员）可以添加作品或书签。对于挑战活动，您需要手动关闭合集：活动的截止日期不会自动关闭合集。</p>`,
  },
  {
    name: 'translateChallengeAnyTips',
    keys: ['Challenge any'],
    title: '挑战活动 任意',
    body: `
      <h4>选择“任意”</h4>
      <p>在报名表的某个字段中选择“任意”，表示您接受该字段的任何匹配，并会覆盖您在该字段中填写的内容。</p>
      <h5>示例</h5>
      <p>在提供中选择“任意”：</p>
      <ul>
        <li>您提供为某个同人圈创作，并选择任意角色。</li>
        <li>另一位参与者请求该同人圈中的某位角色。</li>
        <li>您可能会与她匹配，并需要为该角色创作。</li>
      </ul>
      <p>在请求中选择“任意”（这种情况较容易混淆）：</p>
      <ul>
        <li>您请求某个同人圈，填写了两位角色，同时选择了任意角色。</li>
        <li>另一位参与者提供为该同人圈的其她角色创作。</li>
        <li>您可能会与她匹配，并<strong>收到关于您没有填写的角色的作品</strong>。</li>
      </ul>
      <p>挑战活动的管理员可以仅在提供中或仅在部分字段中允许选择“任意”。</p>`,
  },
  {
    name: 'translateOptionalTagsHelp',
    keys: ['Challenge optional tags user'],
    title: '挑战活动可选标签 用户',
    body: `
      <h4>可选标签</h4>
      <p>管理员会使用可选标签改善匹配结果，但为了完成匹配，也可能忽略它们。因此可选标签适合填写少见或具体的标签。您填写的标签越多，它们就越可能被忽略，匹配也会越慢。</p>`,
  },
  {
    name: 'translateTagsetAboutModal',
    keys: ['Tagset about'],
    title: '关于标签集',
    body: `
      <h4>关于标签集</h4>
      <p>标签集用于列出挑战活动报名表中可用的标签。其中也可以包含 Archive 中尚不存在的标签，报名表会显示这些标签。</p>
      <p>您可以添加共同管理员，让参与者提名标签，并审核她们的提名。您可以自行设置标签与同人圈的关联，也可以交由标签整理员处理。</p>
      <p>您可以在标签集主页浏览所有标签集。</p>
      <p>您可以与其她人共享标签集。<strong>请注意：标签集的所有者可以随时删除或更改标签集，而不另行通知。</strong></p>`,
  },
];
