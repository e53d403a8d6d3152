import type { SiteFixRecord } from '../../shared/site-fixes/records.ts';
import { isSameList } from '../../shared/same-list.ts';

/** The fixes of a data file, one of which may be open. */
export interface FixList<Fix extends SiteFixRecord> {
  /** What the fixes were read from. */
  text: string | null;
  fixes: Fix[];
  currentFix: Fix | null;
}

/**
 * Reads a changed text. Below its fixes stand sites that have only a draft. A fix for the same sites
 * stays open.
 */
export function updateFixList<Fix extends SiteFixRecord>(
  list: FixList<Fix>,
  text: string,
  parse: (text: string) => Fix[],
  draftedSites: string[][],
): void {
  if (text === list.text) return;
  list.text = text;
  const fixes = parse(text);
  const otherSites = draftedSites.filter((sites) => !findFix(fixes, sites));
  list.fixes = [...fixes, ...otherSites.map((url) => ({ url }) as Fix)];
  list.currentFix &&= findFix(list.fixes, list.currentFix.url) ?? null;
}

function findFix<Fix extends SiteFixRecord>(fixes: Fix[], sites: string[]): Fix | undefined {
  return fixes.find(({ url }) => isSameList(url, sites));
}

export function searchFixes<Fix extends SiteFixRecord>(fixes: Fix[], search: string): Fix[] {
  return search ? fixes.filter(({ url }) => url.some((site) => site.includes(search))) : fixes;
}
