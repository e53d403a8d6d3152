import { ADD_ON_STORE_URL, FILE_SHARING_DOMAIN, wikiDomains } from './build-constants.ts';
import type { SettingsRecord } from './settings.ts';
import { isInListOptimized } from './site-index.ts';
import type { ActiveTabInfoRecord } from './ui-data.ts';

type SiteSettings = Pick<
  SettingsRecord,
  | 'enableForProtectedPages'
  | 'enableForPDF'
  | 'enabledByDefault'
  | 'enabledFor'
  | 'disabledFor'
  | 'detectDarkTheme'
>;

type TabFacts = Partial<
  Pick<ActiveTabInfoRecord, 'isProtected' | 'isInDarkList' | 'isDarkThemeDetected'>
>;

/** Whether the page gets a theme; a site that the user listed by hand wins over what it looks like. */
export function isURLEnabled(
  url: string,
  settings: SiteSettings,
  { isProtected, isInDarkList, isDarkThemeDetected }: TabFacts,
  isAllowedFileSchemeAccess = true,
): boolean {
  if (isLocalFile(url) && !isAllowedFileSchemeAccess) return false;
  if (isProtected && !settings.enableForProtectedPages) return false;
  if (isPDF(url)) return settings.enableForPDF;

  const isEnabledByUser = isInListOptimized(url, settings.enabledFor);
  if (!settings.enabledByDefault || isEnabledByUser) return isEnabledByUser;
  if (isInDarkList || (settings.detectDarkTheme && isDarkThemeDetected)) return false;
  return !isInListOptimized(url, settings.disabledFor);
}

export function isPDF(url: string): boolean {
  if (!url.includes('.pdf') || !URL.canParse(url)) return false;
  const { hostname, pathname } = new URL(url);
  if (!pathname.endsWith('.pdf')) return false;
  if (isWikiFilePage(hostname, pathname) || isFilePreview(hostname, pathname)) return false;
  // A last segment such as "file=report.pdf" names a document that a viewer page shows.
  return !pathname.slice(pathname.lastIndexOf('/') + 1).includes('=');
}

function isWikiFilePage(hostName: string, path: string): boolean {
  return (
    wikiDomains.some((domain) => hostName.endsWith(`.${domain}`)) &&
    /^\/.*\/[a-z]+:[^:/]+\.pdf/i.test(path)
  );
}

function isFilePreview(hostName: string, path: string): boolean {
  return hostName.endsWith(`.${FILE_SHARING_DOMAIN}`) && path.startsWith('/s/');
}

function isLocalFile(url: string): boolean {
  return url.startsWith('file:///');
}

const protectedPrefixes = [
  'about:',
  'moz',
  'view-source:',
  'resource:',
  'chrome:',
  'jar:',
  ADD_ON_STORE_URL,
];

/** Whether the browser lets the content script run on the page. */
export function canInjectScript(url: string): boolean {
  return url !== '' && !protectedPrefixes.some((prefix) => url.startsWith(prefix)) && !isPDF(url);
}

/** The entry that the site toggle adds to a site list. Throws for a text that is no address. */
export function getURLHostOrProtocol(url: string): string {
  const { host, pathname, protocol } = new URL(url);
  if (host) return host;
  // With its last slash a folder would read as a regular expression.
  if (protocol === 'file:') return pathname.replace(/\/+$/, '') || '/';
  return protocol;
}
