import { isPlaceholderAddress, NEWS_URL } from '../shared/build-constants.ts';
import { getBlogPostURL } from '../shared/site-addresses.ts';
import { getDuration, getDurationInMinutes } from '../shared/time-windows.ts';
import type { NewsItemRecord } from '../shared/ui-data.ts';
import {
  readLocalStorage,
  readSyncStorage,
  writeLocalStorage,
  writeSyncStorage,
} from './extension-storage.ts';
import { IconManager } from './icon-manager.ts';
import { createTurns } from './turns.ts';

const updateInterval = { hours: 4 };
const ALARM_NAME = 'newsmaker';

/** Where the ids of the items are stored that the user has opened, or seen in the popup. */
const storageKeys = { read: 'readNews', displayed: 'displayedNews' } as const;
type NewsFlag = keyof typeof storageKeys;

/** Reads the maker's news, and shows the newest on the toolbar button until the user has seen it. */
export class Newsmaker {
  /** Newest first. */
  static #latest: NewsItemRecord[] = [];
  /** When the list was fetched, in milliseconds since the epoch. */
  static #latestTimestamp: number | null = null;
  /** The stored ids are read and written back, so two such changes at once would lose some. */
  static readonly #takeTurn = createTurns();

  static subscribe(): void {
    const age = Date.now() - (Newsmaker.#latestTimestamp ?? -Infinity);
    if (age > getDuration(updateInterval)) void Newsmaker.updateNews();
    browser.alarms.onAlarm.addListener(Newsmaker.#alarmListener);
    void browser.alarms.create(ALARM_NAME, {
      periodInMinutes: getDurationInMinutes(updateInterval),
    });
  }

  static unSubscribe(): void {
    browser.alarms.onAlarm.removeListener(Newsmaker.#alarmListener);
    void browser.alarms.clear(ALARM_NAME);
  }

  static getLatest(): NewsItemRecord[] {
    return Newsmaker.#latest;
  }

  /** Leaves the list as it is when the feed can't be read. */
  static async updateNews(): Promise<void> {
    const news = await fetchNews();
    if (!news) return;
    await Newsmaker.#takeTurn(async () => {
      const read = await readIds('read');
      const displayed = await readIds('displayed');
      Newsmaker.#latest = news.map((item) => ({
        ...item,
        read: read.includes(item.id),
        displayed: displayed.includes(item.id),
      }));
      Newsmaker.#latestTimestamp = Date.now();
      Newsmaker.#updateBadge();
    });
  }

  static markAsRead(ids: string[]): Promise<void> {
    return Newsmaker.#takeTurn(() => Newsmaker.#mark('read', ids));
  }

  static markAsDisplayed(ids: string[]): Promise<void> {
    return Newsmaker.#takeTurn(() => Newsmaker.#mark('displayed', ids));
  }

  static readonly #alarmListener = ({ name }: browser.alarms.Alarm): void => {
    if (name === ALARM_NAME) void Newsmaker.updateNews();
  };

  static async #mark(flag: NewsFlag, ids: string[]): Promise<void> {
    const stored = await readIds(flag);
    const marked = [...new Set([...stored, ...ids])];
    if (marked.length === stored.length) return;
    Newsmaker.#latest = Newsmaker.#latest.map((item) => ({
      ...item,
      [flag]: marked.includes(item.id),
    }));
    Newsmaker.#updateBadge();
    const values = { [storageKeys[flag]]: marked };
    await Promise.all([writeLocalStorage(values), writeSyncStorage(values)]);
  }

  static #updateBadge(): void {
    const [newest] = Newsmaker.#latest;
    if (newest?.badge && !newest.read && !newest.displayed) IconManager.showBadge(newest.badge);
    else IconManager.hideBadge();
  }
}

/** Ids from both areas: the synchronised one brings what was read on other devices. */
async function readIds(flag: NewsFlag): Promise<string[]> {
  const key = storageKeys[flag];
  const areas = await Promise.all([
    readSyncStorage({ [key]: [] }),
    readLocalStorage({ [key]: [] }),
  ]);
  return [...new Set(areas.flatMap((items) => (Array.isArray(items?.[key]) ? items[key] : [])))];
}

async function fetchNews(): Promise<NewsItemRecord[] | null> {
  if (isPlaceholderAddress(NEWS_URL)) return null;
  try {
    const response = await fetch(NEWS_URL, { cache: 'no-cache' });
    const items: unknown = await response.json();
    if (!Array.isArray(items)) throw new TypeError('The news are not a list');
    return items.map(toNewsItem);
  } catch (error) {
    console.error('Could not read the news', error);
    return null;
  }
}

function toNewsItem(item: Record<string, unknown>): NewsItemRecord {
  const { id, date, headline, icon, badge } = item;
  if (typeof id !== 'string' || typeof headline !== 'string') {
    throw new TypeError('A news item lacks its id or its headline');
  }
  if (typeof date !== 'string' || Number.isNaN(Date.parse(date))) {
    throw new TypeError(`The date of news item ${id} is none`);
  }
  return {
    ...item,
    id,
    date,
    headline,
    url: getBlogPostURL(id),
    icon: typeof icon === 'string' && icon.startsWith('https://') ? icon : undefined,
    badge: typeof badge === 'string' ? badge : undefined,
  };
}
