import { getURLHostOrProtocol } from '../shared/page-eligibility.ts';
import type { SettingsChange, SettingsRecord } from '../shared/settings.ts';
import type { ActiveTabInfoRecord } from '../shared/ui-data.ts';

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
  if (!enabledByDefault || isDarkAlready) return { enabledFor: toggleEntry(enabledFor, host) };
  return {
    ...(enabledFor.includes(host) && { enabledFor: toggleEntry(enabledFor, host) }),
    disabledFor: toggleEntry(disabledFor, host),
  };
}

/** The list may hold a host that begins with "www." without it. */
function toggleEntry(list: string[], host: string): string[] {
  const entry = [host, host.replace(/^www\./, '')].find((text) => list.includes(text));
  return entry === undefined ? [...list, host] : list.filter((text) => text !== entry);
}
