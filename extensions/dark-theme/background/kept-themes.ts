// Keeps what the dynamic theme has made of a site for the site's next page, which shows it at once.
import type { KeptTheme } from '../shared/messages.ts';
import type { MessageSender } from './messenger.ts';

const MAX_SITES = 10;
/** In characters. */
const MAX_SIZE = 1_000_000;

/** The last used ones come last. They are gone with the browser. */
const themes = new Map<string, KeptTheme>();

/** Sites know nobody better for it: each container has its own, and private windows have none. */
function getSite({ tab, origin }: MessageSender): string | null {
  return tab && !tab.incognito && origin?.startsWith('http')
    ? `${tab.cookieStoreId} ${origin}`
    : null;
}

export function keepTheme(theme: KeptTheme, sender: MessageSender): void {
  const site = getSite(sender);
  if (!site) return;
  const known = themes.get(site);
  themes.delete(site);
  const isSame = known?.key === theme.key;
  const all = { ...theme, sheets: new Map([...(isSame ? known.sheets : []), ...theme.sheets]) };
  const kept = [all, theme].find((candidate) => getSize(candidate) <= MAX_SIZE);
  if (kept) themes.set(site, kept);
  const [oldest] = themes.keys();
  if (themes.size > MAX_SITES) themes.delete(oldest!);
}

function getSize({ sheets, surroundings }: KeptTheme): number {
  return [...sheets.values()].reduce((sum, { css }) => sum + css.length, surroundings.length);
}

export function getKeptTheme(sender: MessageSender): KeptTheme | undefined {
  const site = getSite(sender);
  return site === null ? undefined : themes.get(site);
}

export function forgetTheme(sender: MessageSender): void {
  const site = getSite(sender);
  if (site !== null) themes.delete(site);
}
