/*
 * Supplies the Chinese wording for the pages about tags and tag sets: browsing them, nominating
 * tags and setting up a set. Fixed labels are whole-text entries, and longer explanations are
 * matched in the markup, several of them through passage by their opening and closing words. Lines
 * that mix labels with counts or limits are handed to functions from the rewriters. Names of tags,
 * sets and people share these pages with the site's own words, so the flexible entries, which
 * replace words inside longer texts, need the most care.
 */
import { fandomMedia } from './fandom-media.ts';
import { passage } from './passage.ts';
import { writeNominationLimits, writeStatisticsLabel } from './rewriters.ts';
import type { PageDictionary } from './types.ts';

/**
 * Whole-text entries only, so a tag whose name merely contains one of these phrases is not
 * altered.
 */
export const tags_index: PageDictionary = {
  static: {
    'Canonical Tags': '规范标签',
    'Uncategorized Tags': '未分类的标签',
    'Browse Tags': '浏览标签',
  },
};

/**
 * The singular headings are separate entries because a static key has to equal the whole text;
 * "Sub Tag" would not cover a plural form.
 */
export const tags_show: PageDictionary = {
  static: {
    'Works in Tag': '标签中的作品',
    'Filter': '筛选',
    'Related Tags': '相关标签',
    'Meta Tag': '元标签',
    'Sub Tag': '子标签',
    'Synonymous Tag': '同义标签',
  },
};

/**
 * The pattern is unanchored and has the g flag because all the labels sit in the markup of one
 * dl.stats; writeStatisticsLabel runs once for each label found, and the counts between them stay
 * as they are.
 */
export const tag_sets_index: PageDictionary = {
  static: {
    'New Tag Set': '新建标签集',
    'Nominate': '提名',
  },
  innerHTML_regexp: [
    ['dl.stats', /(Fandoms:|Characters:|Relationships:|Additional Tags:)/g, writeStatisticsLabel],
  ],
};

/**
 * "Relationship" is flexible, so it is also replaced inside a longer text: "Relationship 2"
 * becomes "关系 2". Fandoms and additional tags get numbered patterns instead, as in "Fandom 1" to
 * "同人圈 1". In the heading and back link, the lazy group still captures the full set name because $
 * forces it to run to the end. The limits pattern has no groups, so writeNominationLimits must
 * take the numbers out of the whole sentence itself.
 */
export const tag_sets_nominations_new: PageDictionary = {
  flexible: {
    Relationship: '关系',
  },
  static: {
    'Basic Information': '基本信息',
    'Submit': '提交',
    'Tag Nominations': '标签提名',
    'Nominate Tags Form': '标签提名表单',
    'Fandom?': '同人圈？',
    'Nominating For:': '提名对象：',
    'Pseud:': '笔名：',
    'The autocomplete lists canonical tags for you. Please choose the canonical version of your tag if there is one.':
      '自动补全会为您列出规范标签。如果您的标签有规范版本，请选择该版本。',
    'If crossover relationships are allowed, you can enter them under either fandom.':
      '如果允许跨圈关系，您可以将其填写在任意一个同人圈下。',
    'Specifying Fandom': '指定同人圈',
    'Tagset fandom for child': '标签集：子标签的同人圈',
    'Close': '关闭',
  },
  innerHTML_regexp: [
    ['h2.heading', /^Tag Nominations for (.*?)$/, '为 “$1” 提名标签'],
    ['ul.navigation.actions a[href*="/tag_sets/"]', /^Back To (.*?)$/, '返回 “$1”'],
    [
      '#modal .content.userstuff p',
      passage('You only need to specify the fandom if', 'sort out new tags.'),
      '仅当您提名的标签是新标签，或尚未归入该同人圈时，才需要指定同人圈。例如，一个刚刚登场的角色。此信息仅用于帮助管理员整理新标签。',
    ],
  ],
  regexp: [
    [/^You can nominate up to .*$/, writeNominationLimits],
    [/^Fandom (\d+)$/, '同人圈 $1'],
    [/^Additional Tag (\d+)$/, '附加标签 $1'],
  ],
};

/**
 * fandomMedia is spread first, so an entry written below it wins if both have the same key. The
 * "Medium:" entries are spelled out in full because a shorter key such as "Character" would also
 * change names that contain the word. The rule for "Open" is unanchored and replaces just that
 * phrase, keeping whatever else the dd holds.
 */
export const owned_tag_sets_show: PageDictionary = {
  flexible: {
    ...fandomMedia,
    'Ratings': '分级',
    'Additional Tags': '附加标签',
    'Categories': '分类',
    'Warnings': '预警',
    'No Media': '无媒体',
    'Unassociated Characters & Relationships': '未关联的角色与关系',
    // Among the tags, of which others are names
    'Medium: Fanfiction': '媒介：同人文',
    'Medium: Art - Character': '媒介：画作-角色',
    'Medium: Fanvid - Character': '媒介：同人视频-角色',
    'Medium: Other - Character': '媒介：其她-角色',
  },
  static: {
    'Nominate': '提名',
    'All Tag Sets': '所有标签集',
    'Created on:': '创建于：',
    'Maintainers:': '维护者：',
    'Description:': '简介：',
    'Status:': '状态：',
    'Stats:': '统计：',
    'Nominations allowed per person:': '每人可提名数量：',
    'Fandoms:': '同人圈：',
    'Characters:': '角色：',
    'Relationships:': '关系：',
    'Expand All': '全部展开',
    'Contract All': '收起全部',
    'Metadata': '元数据',
    'Listing Tags': '标签列表',
  },
  innerHTML_regexp: [
    ['h2.heading', /^About (.*)$/, '关于 $1'],
    ['dd', /<strong>Open<\/strong> to the public\./, '对公众开放。'],
    ['dl.stats', /(Fandoms:|Characters:|Relationships:|Freeforms:)/g, writeStatisticsLabel],
  ],
};

/**
 * Keys are case-sensitive, so "Tags In Set" and "Tags in Set" both need an entry. The rules for
 * notes and the help dialog tie a paragraph's position to its wording: nth-of-type picks the
 * paragraph, and the pattern must match as well, so other help shown in the same #modal stays
 * untouched. If the site reorders those paragraphs, the numbers here have to follow. The label
 * rule replaces only "Add Additional Tags:" and keeps the rest of the label's markup.
 */
export const tag_sets_new: PageDictionary = {
  static: {
    'Create A Tag Set': '创建标签集',
    'Back to Tag Sets': '返回标签集',
    'Management': '管理',
    'Description': '简介',
    'Nomination Limits': '提名限制',
    'Tags In Set': '标签集内标签',
    'Tags in Set': '标签集内标签',
    'Tag Associations': '标签关联',
    'Actions': '操作',
    'Ratings': '评级',
    'Tag sets are used for running a challenge.': '标签集用于举办挑战活动。',
    'Tag sets that are open to nominations can take nominations from the public.':
      '开放提名的标签集可以接受公众提名。',
    'Current Owners': '当前所有者',
    'Add/Remove Owners:': '添加/移除所有者：',
    'Current Moderators': '当前管理员',
    'Add/Remove Moderators:': '添加/移除管理员：',
    'Title* (text only)': '标题*（仅限文本）',
    'Brief Description': '简短描述',
    'Visible tag list?': '标签列表是否可见？',
    'Usable by others?': '是否可供其她人使用？',
    'Currently taking nominations?': '当前是否接受提名？',
    'Fandom nomination limit': '同人圈提名上限',
    'Character nomination limit': '角色提名上限',
    'Relationship nomination limit': '关系提名上限',
    'Freeform nomination limit': '自由标签提名上限',
    'Add Fandoms:': '添加同人圈：',
    'Add Characters:': '添加角色：',
    'Add Relationships:': '添加关系：',
    'All': '全选',
    'None': '取消勾选',
    'Tag Set Associations': '标签集关联',
    'Tagset tag associations': '标签集的标签关联',
    'Close': '关闭',
    '"Visible" tag sets are shown to all users.': '“可见”标签集会向所有用户展示。',
    '"Usable" tag sets can be used by others in their challenges.':
      '“可用”标签集可供她人在其挑战中使用。',
  },
  innerHTML_regexp: [
    ['h4.heading > label[for*="freeform"]', /Add Additional Tags:/, '添加附加标签：'],
    // Among the names of the moderators. Elsewhere on the page the same word takes back a choice.
    ['ul.mods > li', /^\s*None\s*$/, '无'],
    [
      'form > fieldset:nth-of-type(1) > p.notes',
      passage('To add or remove an owner or moderator,', 'owner of a tag set.'),
      '要添加或移除所有者或管理员，请输入其名称。您无法移除标签集的唯一所有者。',
    ],
    [
      '#nomination_limits .notes li:nth-of-type(1)',
      /^\s*If you allow <em>both<\/em> fandoms and characters\/relationships in the.*?<strong>per fandom<\/strong>\s*[.。]\s*$/s,
      '如果您在同一标签集中同时允许同人圈和角色/关系，则角色/关系的数量<strong>按每个同人圈计算</strong>。',
    ],
    [
      '#nomination_limits .notes li:nth-of-type(2)',
      passage("If that's not what you want, you can", 'in your challenge settings.'),
      '如果这不是您想要的，您可以使用两个标签集：一个用于同人圈，另一个用于角色和关系，并在您的挑战活动设置中同时使用它们。',
    ],
    [
      '#modal .content.userstuff p:nth-of-type(1)',
      passage('Tag associations let you set up associations between', 'in a given fandom.'),
      '标签关联用于在您的标签集中为角色、关系和同人圈建立关联，让参与者只从指定的同人圈中选择角色和关系。',
    ],
    [
      '#modal .content.userstuff p:nth-of-type(2)',
      passage('Note: if the wranglers have already set up', 'actually in your set.'),
      '注意：如果标签整理员已为规范标签建立关联，您无需也可能无法将其复制到您的标签集中。',
    ],
    [
      '#modal .content.userstuff p:nth-of-type(3)',
      passage("If you're not sure how this might work,", 'out the sign-up form!'),
      '如果您不确定其效果，请先建立几个关联，然后试用报名表！',
    ],
  ],
};
