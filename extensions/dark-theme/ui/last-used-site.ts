import type { UIDataRecord } from '../shared/ui-data.ts';

/** The address in the tab that was used last, pages of the extension aside. */
export async function findLastUsedSite(): Promise<string> {
  const tabs = await browser.tabs.query({});
  const [tab] = tabs
    .filter(({ url }) => url && !isOwnPage(url))
    .toSorted((a, b) => (b.lastAccessed ?? 0) - (a.lastAccessed ?? 0));
  return tab?.url ?? 'about:blank';
}

/** On phones an editor is the active tab itself. What it edits is the theme of the site before it. */
export function withActiveSite(data: UIDataRecord, lastUsedSite: string): UIDataRecord {
  const { activeTab } = data;
  if (!isOwnPage(activeTab.url)) return data;
  return { ...data, activeTab: { ...activeTab, url: lastUsedSite } };
}

function isOwnPage(address: string): boolean {
  return address.startsWith(browser.runtime.getURL('/'));
}
