import { isSameList } from '../../shared/same-list.ts';

/** A list after an edit, and the row that takes the focus then. Below the sites lies an empty row. */
export interface SiteListEdit {
  sites: string[];
  focusedRow: number;
}

/**
 * Puts a new text in a site's place, empty for its removal; null when the list has that site already.
 * Rows may have moved since the typing began, so the site tells where: empty for the row below all.
 */
export function replaceSite(
  sites: readonly string[],
  oldSite: string,
  text: string,
): SiteListEdit | null {
  const site = text.trim();
  if (site === '') return removeSite(sites, oldSite);
  if (sites.includes(site)) return null;
  const row = findRow(sites, oldSite);
  return { sites: sites.toSpliced(row, 1, site), focusedRow: row + 1 };
}

export function removeSite(sites: readonly string[], site: string): SiteListEdit {
  const row = findRow(sites, site);
  return { sites: sites.toSpliced(row, 1), focusedRow: row };
}

/** What isn't in the list belongs into the empty row. */
function findRow(sites: readonly string[], site: string): number {
  const row = sites.indexOf(site);
  return row < 0 ? sites.length : row;
}

/** The list that edits start from. */
export interface KnownSites {
  sites: readonly string[];
  /** In milliseconds, while the list waits for its return from the background. */
  sentAt: number | null;
}

export const MAX_WAIT = 1000;

/**
 * Edits follow each other faster than the stored list does, so the one that was sent last stays until
 * the stored one equals it. The background may refuse an entry, so it doesn't stay for ever.
 */
export function updateKnownSites(
  known: KnownSites,
  storedSites: readonly string[],
  now: number,
): KnownSites {
  const isWaiting = known.sentAt !== null && now - known.sentAt < MAX_WAIT;
  return isWaiting && !isSameList(known.sites, storedSites)
    ? known
    : { sites: storedSites, sentAt: null };
}
