import { isLocalised, markUntilRefilled } from '../localised-mark.ts';
import { findHeading } from './find-heading.ts';
import { searchWords } from './search-words.ts';
import { setText } from './set-text.ts';

const longestFirst = Object.keys(searchWords).toSorted((a, b) => b.length - a.length);
const SEARCHED = /You searched for|您搜索了/;
const anyWord = new RegExp(String.raw`\b(?:${longestFirst.join('|')})\b`, 'gi');

/** The line that repeats what was searched for. */
export function translateSearchResultsHeader(): void {
  const summary = findHeading('h2.heading + h4');
  if (!summary || isLocalised(summary) || !SEARCHED.test(summary.textContent)) return;
  summary.textContent = translateSearchSummary(summary.textContent);
  markUntilRefilled(summary);
  setText(document, 'ul.navigation.actions a[href*="edit_search=true"]', '修改搜索设置');
  for (const paragraph of document.querySelectorAll('#main > p')) {
    if (!paragraph.textContent.includes('No results found.')) continue;
    paragraph.textContent = '未找到结果。您可以尝试修改搜索设置，使其不那么精确。';
    break;
  }
}

export function translateSearchSummary(text: string): string {
  return text
    .trim()
    .replace(anyWord, (word) => searchWords[word.toLowerCase()]!)
    .replace(/You searched for:/i, '您搜索了：')
    .replace(/\s*[:：]\s*/g, '：')
    .replace(/\s*(?:, |，)\s*/g, '，')
    .replaceAll(' / ', '/')
    .replaceAll('：，', '：')
    .replace(/(排序方式：.*?)\s*([升降]序)\s*$/, '$1（$2）')
    .trim();
}
