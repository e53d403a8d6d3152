import type { UIDataRecord } from '../../shared/ui-data.ts';

/** The address in the tab that was used last, pages of the extension aside. Phones don't tell it. */
export async function findLastUsedSite(): Promise<string> {
  const tabs = await browser.tabs.query({});
  const [tab] = tabs
    .filter(({ url, lastAccessed }) => url && lastAccessed && !isOwnPage(url))
    .toSorted((a, b) => b.lastAccessed! - a.lastAccessed!);
  return tab?.url ?? 'about:blank';
}

/** The page may be the active tab itself. It opens on the fixes for the site before it. */
export function withActiveSite(data: UIDataRecord, lastUsedSite: string): UIDataRecord {
  const { activeTab } = data;
  if (!isOwnPage(activeTab.url)) return data;
  return { ...data, activeTab: { ...activeTab, url: lastUsedSite } };
}

function isOwnPage(address: string): boolean {
  return address.startsWith(browser.runtime.getURL('/'));
}
