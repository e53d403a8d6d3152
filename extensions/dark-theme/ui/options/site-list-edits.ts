import { isSameList } from '../services/same-list.ts';

/** A list after an edit, and the row that takes the focus then. Below the sites lies an empty row. */
export interface SiteListEdit {
  sites: string[];
  focusedRow: number;
}

/** What a row says now, empty for its removal; null when the list has that site already. */
export function commitRow(
  sites: readonly string[],
  row: number,
  text: string,
): SiteListEdit | null {
  const site = text.trim();
  if (site === '') return removeRow(sites, row);
  if (sites.includes(site)) return null;
  // The list may have become shorter since the row was drawn.
  const position = Math.min(row, sites.length);
  return { sites: sites.toSpliced(position, 1, site), focusedRow: position + 1 };
}

export function removeRow(sites: readonly string[], row: number): SiteListEdit {
  const remainingSites = sites.toSpliced(row, 1);
  return { sites: remainingSites, focusedRow: Math.min(row, remainingSites.length) };
}

/** The list that is drawn and edited. */
export interface ShownSites {
  sites: readonly string[];
  /** In milliseconds, while the list waits for its return from the background. */
  sentAt: number | null;
}

export const MAX_WAIT = 1000;

/**
 * Edits follow each other faster than the stored list does, so the one that was sent last stays until
 * the stored one equals it. The background may refuse an entry, so it doesn't stay for ever.
 */
export function updateShownSites(
  shown: ShownSites,
  storedSites: readonly string[],
  now: number,
): ShownSites {
  const isWaiting = shown.sentAt !== null && now - shown.sentAt < MAX_WAIT;
  return isWaiting && !isSameList(shown.sites, storedSites)
    ? shown
    : { sites: storedSites, sentAt: null };
}
