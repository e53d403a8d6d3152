import type { SiteFixRecord } from '../../shared/site-fixes/records.ts';
import { isSameList } from '../services/same-list.ts';

/** The fixes of a data file, one of which may be open. */
export interface FixList<Fix extends SiteFixRecord> {
  /** What the fixes were read from. */
  text: string | null;
  fixes: Fix[];
  currentFix: Fix | null;
}

/** Reads a changed text. A fix for the same sites stays open. */
export function updateFixList<Fix extends SiteFixRecord>(
  list: FixList<Fix>,
  text: string,
  parse: (text: string) => Fix[],
): void {
  if (text === list.text) return;
  list.text = text;
  list.fixes = parse(text);
  const sites = list.currentFix?.url;
  list.currentFix = (sites && list.fixes.find(({ url }) => isSameList(url, sites))) ?? null;
}

export function searchFixes<Fix extends SiteFixRecord>(fixes: Fix[], search: string): Fix[] {
  return search ? fixes.filter(({ url }) => url.some((site) => site.includes(search))) : fixes;
}
