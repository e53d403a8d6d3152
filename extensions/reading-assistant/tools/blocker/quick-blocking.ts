import { refreshBlocker } from './page-blocking.ts';
import { addToRuleList, quoteEntry, splitList } from './rule-list-text.ts';
import { readTagNames } from './work-data.ts';

/** Alt and a click on a title, an author or a tag block what the link names. */
export function initQuickBlockFeature(): void {
  document.addEventListener('click', onClick, { capture: true });
}

function onClick(event: MouseEvent): void {
  if (!event.altKey || event.button !== 0 || !(event.target instanceof Element)) return;
  const link = event.target.closest('a');
  const rule = link && describeRule(link);
  if (!rule) return;
  event.preventDefault();
  event.stopImmediatePropagation();
  addBlockRule(rule.key, rule.entry);
  refreshBlocker('incremental');
}

function describeRule(link: HTMLAnchorElement): { key: string; entry: string } | undefined {
  const [, workId] = /\/works\/(\d+)$/.exec(link.getAttribute('href') ?? '') ?? [];
  if (workId) return { key: 'ao3_blocker_content_id', entry: workId };
  if (link.rel.includes('author')) {
    const name = link.textContent.trim();
    const [entry = '', ...others] = splitList(name);
    const isWhole = others.length === 0;
    return { key: 'ao3_blocker_content_author', entry: isWhole ? entry : quoteEntry(name) };
  }
  if (!link.classList.contains('tag')) return undefined;
  // The site's own name holds in both languages of the page.
  const [name = ''] = readTagNames(link);
  return { key: 'ao3_blocker_tags_black', entry: quoteEntry(name) };
}

export function addBlockRule(key: string, entry: string): void {
  if (entry === '') return;
  // A list of a single id can be stored as a number.
  const list = String(GM_getValue(key, ''));
  const newList = addToRuleList(key, list, entry);
  if (newList !== list) GM_setValue(key, newList);
}
