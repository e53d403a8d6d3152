/**
 * Replacements that take more than a text: each gets what a row's pattern has matched, then what its
 * groups have captured, and gives the Chinese.
 */
import { monthMap } from '../../core/month-map.ts';

export { translateNominationRule as writeNominationLimits } from '../page-translators/page-translators.ts';

/** "05 Jan 2024" */
export function writeDate(_match: string, day: string, month: string, year: string): string {
  return `${year}年${monthMap[month]}月${day}日`;
}

/** "Fri, 05 Jan 2024 17:00:00 +0000" */
export function writeTimestamp(
  match: string,
  day: string,
  month: string,
  year: string,
  time: string,
): string {
  const weekday = '日一二三四五六'[new Date(match).getUTCDay()];
  return `${writeDate(match, day, month, year)} 星期${weekday} ${time} UTC`;
}

/** "(Open)" and "(Closed, …)" */
export function writeOpenOrClosed(_match: string, state: string, rest: string): string {
  return `(${state === 'Open' ? '开放中' : '已截止'}${rest})`;
}

const versionNotes = new Map([
  ['Latest version.', '已是最新版'],
  ['Minor edits made since then.', '有微小修订'],
  ['Update available.', '作品有更新'],
]);

/** "Last visited: 05 Jan 2024 (Latest version.) Visited 3 times (Marked for Later.)" */
export function writeLastVisited(
  match: string,
  day: string,
  month: string,
  year: string,
  version: string,
  visits: string,
  count: string,
  markedForLater?: string,
): string {
  const date = writeDate(match, day, month, year);
  const note = versionNotes.get(version.trim()) ?? version.trim();
  const times = visits === 'once' ? '阅读 1 次' : `共阅读 ${count} 次`;
  return `上次阅读：${date}（${note}）。${times}${markedForLater ? '（已标记为稍后阅读）' : ''}。`;
}

/** "(Deleted work, last visited 05 Jan 2024)" */
export function writeDeletedWork(match: string, day: string, month: string, year: string): string {
  return `作品已删除，上次阅读：${writeDate(match, day, month, year)}`;
}

/** "(See the end of the work for more notes.)" */
export function writeWorkNotesLink(
  _match: string,
  start: string,
  more: string | undefined,
  end: string,
): string {
  return `（在作品结尾查看${writeNotesLink(start, more, end)}。）`;
}

/** "(See the end of the chapter for more notes.)" */
export function writeChapterNotesLink(
  _match: string,
  start: string,
  more: string | undefined,
  end: string,
): string {
  return `（在本章结尾查看${writeNotesLink(start, more, end)}。）`;
}

/** "(See the end of the work for more notes and other works inspired by this one.)" */
export function writeNotesAndInspiredWorksLinks(
  _match: string,
  notesStart: string,
  more: string | undefined,
  notesEnd: string,
  worksStart: string,
  worksEnd: string,
): string {
  const notes = writeNotesLink(notesStart, more, notesEnd);
  return `（在作品结尾查看${notes}和${worksStart}相关衍生作品${worksEnd}。）`;
}

function writeNotesLink(start: string, more: string | undefined, end: string): string {
  return `${start}${more ? '更多' : ''}注释${end}`;
}

/** "In response to a prompt by Anonymous in the … collection." */
export function writePromptResponse(
  _match: string,
  promptStart: string,
  promptEnd: string,
  prompter: string,
  collection: string,
): string {
  const by = isAnonymous(prompter) ? '由匿名用户提出的' : `由 ${prompter.trim()} 提出的`;
  return `响应了 ${collection} 合集中${by}${promptStart}同人梗${promptEnd}。`;
}

/** "Request by Anonymous" */
export function writeRequestBy(_match: string, requester: string): string {
  return isAnonymous(requester) ? '匿名用户的请求' : `${requester.trim()} 的请求`;
}

/** The word may have been put into Chinese before. */
function isAnonymous(name: string): boolean {
  return ['Anonymous', '匿名'].includes(name.trim());
}

const tagCategories: Record<string, string> = {
  'Fandom': '同人圈',
  'Relationship': '关系',
  'Character': '角色',
  'Category': '分类',
  'Archive Warning': 'Archive 预警',
  'Rating': '分级',
  'Additional Tags': '附加标签',
};

/** "This tag belongs to the Character Category. It's a canonical tag. …" */
export function writeTagCategory(
  _match: string,
  category: string,
  canonical?: string,
  works?: string,
  bookmarks?: string,
  _relationships?: string,
  relationshipTags?: string,
): string {
  let text = `此标签属于“${tagCategories[category]}”类别。`;
  if (canonical) {
    text += '这是一个<a href="/faq/glossary#canonicaldef">规范标签</a>。';
    text += `您可以用它来<a href="${works}">筛选作品</a>和<a href="${bookmarks}">筛选书签</a>。`;
  }
  if (relationshipTags) {
    text += `您也可以访问<a href="${relationshipTags}">此同人圈中的关系标签</a>列表。`;
  }
  return text;
}

/** "'One' has been made a synonym of Two. Works and bookmarks tagged with 'One' will show up in …" */
export function writeSynonym(
  _match: string,
  quote: string | undefined,
  name: string,
  _endQuote: string | undefined,
  mainTag: string,
  secondQuote: string | undefined,
  secondName: string,
  _secondEndQuote: string | undefined,
  filter: string,
): string {
  const synonym = quote ? `'${name}'` : name;
  const tag = secondQuote ? `'${secondName}'` : secondName;
  return `${synonym} 已被设为 ${mainTag} 的同义标签。使用 ${tag} 标签的作品和书签将会在 ${filter} 的筛选结果中显示。`;
}

const statisticsLabels: Record<string, string> = {
  'Fandoms:': '同人圈：',
  'Characters:': '角色：',
  'Relationships:': '关系：',
  'Additional Tags:': '附加标签：',
  'Freeforms:': '自由形式：',
};

/** For the counts of a tag set. */
export function writeStatisticsLabel(label: string): string {
  return statisticsLabels[label] ?? label;
}
