import type { SiteFixRecord } from '../../shared/site-fixes/records.ts';
import { isSameList } from '../services/same-list.ts';

/** The fixes of a data file, one of which may be open. */
export interface FixList<Fix extends SiteFixRecord> {
  /** What the fixes were read from. */
  text: string | null;
  fixes: Fix[];
  currentFix: Fix | null;
  /** What is typed for the open fix is not stored yet. */
  isEdited: boolean;
}

/** Reads a changed text. A fix for the same sites stays open, and one that is being edited anyway. */
export function updateFixList<Fix extends SiteFixRecord>(
  list: FixList<Fix>,
  text: string,
  parse: (text: string) => Fix[],
): void {
  if (text === list.text) return;
  list.text = text;
  list.fixes = parse(text);
  const { currentFix, isEdited } = list;
  if (!currentFix) return;
  const sameFix = list.fixes.find(({ url }) => isSameList(url, currentFix.url));
  list.currentFix = sameFix ?? (isEdited ? currentFix : null);
}

export function searchFixes<Fix extends SiteFixRecord>(fixes: Fix[], search: string): Fix[] {
  return search ? fixes.filter(({ url }) => url.some((site) => site.includes(search))) : fixes;
}
