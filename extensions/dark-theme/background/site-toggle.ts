import { getURLHostOrProtocol } from '../shared/page-eligibility.ts';
import type { SettingsChange, SettingsRecord } from '../shared/settings.ts';
import type { ActiveTabInfoRecord } from '../shared/ui-data.ts';
import { isURLInList } from '../shared/url-patterns.ts';

type SiteSettings = Pick<SettingsRecord, 'enabledByDefault' | 'enabledFor' | 'disabledFor'>;
type SiteFacts = Pick<ActiveTabInfoRecord, 'url' | 'isInDarkList' | 'isDarkThemeDetected'>;

/**
 * Sites that would stay without a theme unless the user asks for it are noted in the one list, all
 * others in the other.
 */
export function getSiteToggle(settings: SiteSettings, site: SiteFacts): SettingsChange {
  const { enabledByDefault, enabledFor, disabledFor } = settings;
  const host = getURLHostOrProtocol(site.url);
  const isDarkAlready = site.isInDarkList || site.isDarkThemeDetected;
  if (!enabledByDefault || isDarkAlready || isInOtherEntry(site.url, disabledFor, host)) {
    return { enabledFor: toggleEntry(enabledFor, host) };
  }
  if (findEntry(enabledFor, host) === undefined) {
    return { disabledFor: toggleEntry(disabledFor, host) };
  }
  return {
    enabledFor: toggleEntry(enabledFor, host),
    disabledFor: disabledFor.includes(host) ? disabledFor : [...disabledFor, host],
  };
}

/** Whether the site would still be listed without its own entry, by one such as "*.example". */
function isInOtherEntry(url: string, list: string[], host: string): boolean {
  const ownEntry = findEntry(list, host);
  return isURLInList(
    url,
    list.filter((text) => text !== ownEntry),
  );
}

function toggleEntry(list: string[], host: string): string[] {
  const entry = findEntry(list, host);
  return entry === undefined ? [...list, host] : list.filter((text) => text !== entry);
}

/** The list may hold a host that begins with "www." without it. */
function findEntry(list: string[], host: string): string | undefined {
  return [host, host.replace(/^www\./, '')].find((text) => list.includes(text));
}
