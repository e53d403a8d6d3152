// Keeps what is known of a site's own images in the tab's session storage, so that its next page need
// not look at them again. The page can read and write there too.
import { SessionKey } from '../marks.ts';
import type { ImageDetails } from '../types.ts';

const STORAGE_KEY_IMAGE_DETAILS_PREFIX = SessionKey.imageDetailsPrefix;
const STORAGE_KEY_IMAGE_DETAILS_LIST = SessionKey.imageDetailsList;

/** In characters. The page's own data needs the room more. */
const MAX_STORED_LENGTH = 500_000;
const MAX_ENTRY_LENGTH = 50_000;

const WRITE_DELAY = 1000;

const writeQueue = new Map<string, ImageDetails>();
let timerId: ReturnType<typeof setTimeout> | undefined;

export function writeImageDetailsCache(url: string, details: ImageDetails): void {
  if (!url.startsWith('https://')) return;
  writeQueue.set(url, details);
  clearTimeout(timerId);
  timerId = setTimeout(writeImageDetailsQueue, WRITE_DELAY);
}

export function writeImageDetailsQueue(): void {
  const entries = new Map(
    [...writeQueue]
      .map(([url, details]) => [url, JSON.stringify(details)] as const)
      .filter(([, text]) => text.length <= MAX_ENTRY_LENGTH),
  );
  writeQueue.clear();
  try {
    const olderURLs = readList().filter((url) => !entries.has(url));
    const urls = removeOldest([...olderURLs, ...entries.keys()], entries);
    // First, so that no entry can stay behind unlisted.
    sessionStorage.setItem(STORAGE_KEY_IMAGE_DETAILS_LIST, JSON.stringify(urls));
    for (const url of urls) {
      const text = entries.get(url);
      if (text) sessionStorage.setItem(getKey(url), text);
    }
  } catch {
    // Storage is full or forbidden; the next page looks at its images again.
  }
}

/** Makes room for new entries and gives the addresses that stay. */
function removeOldest(urls: string[], entries: ReadonlyMap<string, string>): string[] {
  let length = 0;
  const start = urls.findLastIndex((url) => {
    const text = entries.get(url) ?? sessionStorage.getItem(getKey(url)) ?? '';
    length += 2 * url.length + text.length;
    return length > MAX_STORED_LENGTH;
  });
  for (const url of urls.slice(0, start + 1)) sessionStorage.removeItem(getKey(url));
  return urls.slice(start + 1);
}

export function readImageDetailsCache(targetMap: Map<string, ImageDetails>): void {
  try {
    for (const url of readList()) {
      const details: unknown = JSON.parse(sessionStorage.getItem(getKey(url)) ?? 'null');
      if (isImageDetails(details) && details.src === url) targetMap.set(url, details);
    }
  } catch {
    // Without storage, or with another's data in it, every image is looked at anew.
  }
}

function getKey(url: string): string {
  return STORAGE_KEY_IMAGE_DETAILS_PREFIX + url;
}

function readList(): string[] {
  const list: unknown = JSON.parse(sessionStorage.getItem(STORAGE_KEY_IMAGE_DETAILS_LIST) ?? '[]');
  return Array.isArray(list) ? list.filter((url) => typeof url === 'string') : [];
}

const flags = ['useViewBox', 'isStretched', 'isDark', 'isLight', 'isTransparent', 'isLarge'];

function isImageDetails(value: unknown): value is ImageDetails {
  if (!isRecord(value)) return false;
  const { src, dataURL, width, height, solidColor } = value;
  return (
    typeof src === 'string' &&
    typeof dataURL === 'string' &&
    (dataURL === '' || dataURL.startsWith('data:image/')) &&
    Number.isFinite(width) &&
    Number.isFinite(height) &&
    flags.every((flag) => typeof value[flag] === 'boolean') &&
    (solidColor === null || isColor(solidColor))
  );
}

function isColor(value: unknown): boolean {
  return (
    isRecord(value) && ['r', 'g', 'b', 'a'].every((channel) => Number.isFinite(value[channel]))
  );
}

function isRecord(value: unknown): value is Record<string, unknown> {
  return typeof value === 'object' && value !== null;
}
