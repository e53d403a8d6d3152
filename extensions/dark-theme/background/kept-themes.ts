// Keeps what the dynamic theme has made of a site for the site's next page, which shows it at once.
import type { KeptTheme } from '../shared/messages.ts';
import { getDuration } from '../shared/time-windows.ts';
import type { MessageSender } from './messenger.ts';

const MAX_SITES = 10;
/** In characters. */
const MAX_SIZE = 1_000_000;

/** A site could know readers by it who have deleted its cookies, so it doesn't last. */
const LIFETIME = getDuration({ minutes: 10 });

interface KeptEntry {
  theme: KeptTheme;
  /** Forgets the theme in the end. A timer that went on would keep it in memory until then. */
  timer: ReturnType<typeof setTimeout>;
}

/** The last used ones come last. */
const entries = new Map<string, KeptEntry>();

/** Sites know nobody better for it: each container has its own, and private windows have none. */
function getSite({ tab, origin }: MessageSender): string | null {
  return tab && !tab.incognito && origin?.startsWith('http')
    ? `${tab.cookieStoreId} ${origin}`
    : null;
}

export function keepTheme(theme: KeptTheme, sender: MessageSender): void {
  const site = getSite(sender);
  if (!site) return;
  const known = entries.get(site)?.theme;
  drop(site);
  const all = known?.key === theme.key ? join(known, theme) : theme;
  const kept = [all, theme].find((candidate) => getSize(candidate) <= MAX_SIZE);
  if (!kept) return;
  entries.set(site, { theme: kept, timer: setTimeout(() => drop(site), LIFETIME) });
  const [oldest] = entries.keys();
  if (entries.size > MAX_SITES) drop(oldest!);
}

function drop(site: string): void {
  clearTimeout(entries.get(site)?.timer);
  entries.delete(site);
}

function join(known: KeptTheme, theme: KeptTheme): KeptTheme {
  return {
    ...theme,
    sheets: new Map([...known.sheets, ...theme.sheets]),
    variableUses: new Map([...known.variableUses, ...theme.variableUses]),
  };
}

function getSize({ sheets, surroundings, variableUses }: KeptTheme): number {
  const names = [...sheets.keys(), ...variableUses.keys()];
  const texts = [surroundings, ...names, ...Array.from(sheets.values(), ({ css }) => css)];
  return texts.reduce((sum, text) => sum + text.length, 0);
}

export function getKeptTheme(sender: MessageSender): KeptTheme | undefined {
  const site = getSite(sender);
  return site === null ? undefined : entries.get(site)?.theme;
}

export function forgetTheme(sender: MessageSender): void {
  const site = getSite(sender);
  if (site !== null) drop(site);
}
