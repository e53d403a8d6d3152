import { isMobile } from '../shared/platform.ts';

type Tab = browser.tabs.Tab;
type TabFilter = Parameters<typeof browser.tabs.query>[0];

const activeTabFilters: TabFilter[] = [
  { active: true, lastFocusedWindow: true, windowType: 'normal' },
  { active: true, lastFocusedWindow: true, windowType: 'app' },
  { active: true, windowType: 'normal' },
  { active: true, windowType: 'app' },
  // On a phone a tab may lie in a window of no known type.
  ...(isMobile ? [{ active: true }] : []),
];

export async function getActiveTab(): Promise<Tab | null> {
  for (const filter of activeTabFilters) {
    const [tab] = await queryTabs(filter);
    if (tab) return tab;
  }
  return null;
}

/** Without a filter: every tab. */
export function queryTabs(filter: TabFilter = {}): Promise<Tab[]> {
  return browser.tabs.query(filter);
}
