import { escapePattern } from '../../core/escape-pattern.ts';
import { isLocalised, markUntilRefilled } from '../localised-mark.ts';
import { findHeading } from './find-heading.ts';
import { searchWords } from './search-words.ts';
import { setText } from './set-text.ts';

const longestFirst = Object.keys(searchWords).toSorted((a, b) => b.length - a.length);
const SEARCHED = /You searched for|您搜索了/;
/** The fields of the search forms that take any text. */
const FREE_FIELD = /(?:query|names?|title|creators|bookmarker|notes|fandoms?)\]$/;
/** No text uses this area of Unicode. */
const PRIVATE_AREA = 0xe000;
const anyWord = new RegExp(String.raw`\b(?:${longestFirst.join('|')})\b`, 'gi');

/** The line that repeats what was searched for. */
export function translateSearchResultsHeader(): void {
  const summary = findHeading('h2.heading + h4');
  if (!summary || !SEARCHED.test(summary.textContent)) return;
  if (!isLocalised(summary)) {
    summary.textContent = translateSearchSummary(summary.textContent, findTypedTexts());
    markUntilRefilled(summary);
  }
  // They may arrive later than the summary.
  setText(document, 'ul.navigation.actions a[href*="edit_search=true"]', '修改搜索设置');
  for (const paragraph of document.querySelectorAll('#main > p')) {
    if (!paragraph.textContent.includes('No results found.')) continue;
    paragraph.textContent = '未找到结果。您可以尝试修改搜索设置，使其不那么精确。';
    break;
  }
}

/** The address holds them; several tags have commas between them. */
function findTypedTexts(): string[] {
  const fields = [...new URLSearchParams(location.search)];
  return fields
    .filter(([name]) => FREE_FIELD.test(name))
    .flatMap(([name, text]) => (name.endsWith('names]') ? text.split(',') : [text]))
    .map((text) => text.trim())
    .filter(Boolean);
}

/** What readers have typed stays as it is, whatever words of the site it holds. */
export function translateSearchSummary(text: string, typedTexts: string[] = []): string {
  const kept = typedTexts.toSorted((a, b) => b.length - a.length);
  const keptMarks = kept.map((_text, i) => String.fromCharCode(PRIVATE_AREA + i));
  // A word before a colon is the site's.
  const marked = kept.reduce(
    (rest, typed, i) =>
      rest.replace(new RegExp(`(?<!\\w)${escapePattern(typed)}(?![\\w:])`), () => keptMarks[i]!),
    text.replace(/You searched for:/i, '您搜索了：'),
  );
  return marked
    .trim()
    .replace(anyWord, (word) => searchWords[word.toLowerCase()]!)
    .replace(/\s*[:：]\s*/g, '：')
    .replace(/\s*(?:, |，)\s*/g, '，')
    .replaceAll(' / ', '/')
    .replaceAll('：，', '：')
    .replace(/(排序方式：.*?)\s*([升降]序)\s*$/, '$1（$2）')
    .replace(/[\uE000-\uF8FF]/g, (mark) => kept[keptMarks.indexOf(mark)] ?? mark)
    .trim();
}
