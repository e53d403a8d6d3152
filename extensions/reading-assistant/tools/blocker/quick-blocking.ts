import { SettingsSyncManager } from '../../panel/settings-sync.ts';
import { addToRuleList, quoteEntry } from './rule-list-text.ts';
import { getTagText } from './work-data.ts';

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
  SettingsSyncManager.syncBlocker('incremental');
}

function describeRule(link: HTMLAnchorElement): { key: string; entry: string } | undefined {
  const [, workId] = /\/works\/(\d+)$/.exec(link.getAttribute('href') ?? '') ?? [];
  if (workId) return { key: 'ao3_blocker_content_id', entry: workId };
  if (link.rel.includes('author')) {
    const name = link.textContent.trim();
    const isPlain = /^[\w ]*$/.test(name);
    return { key: 'ao3_blocker_content_author', entry: isPlain ? name : quoteEntry(name) };
  }
  if (!link.classList.contains('tag')) return undefined;
  return { key: 'ao3_blocker_tags_black', entry: quoteEntry(getTagText(link)) };
}

export function addBlockRule(key: string, entry: string): void {
  if (entry === '') return;
  const list = GM_getValue(key, '');
  const newList = addToRuleList(list, entry);
  if (newList !== list) GM_setValue(key, newList);
}
