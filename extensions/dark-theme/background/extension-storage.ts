/**
 * The two areas of the extension's storage. The synchronised one limits the size of an item, so a
 * long value is kept there in pieces: under its own key the number of pieces, under the key, "_" and
 * the piece's number in base 36 the pieces of its JSON text.
 */

/** What was stored may have been written by another version, or be damaged. */
type StoredItems = Record<string, unknown>;
type StoredValues<T> = { [Key in keyof T]: unknown };

/** In bytes of UTF-8, for the key and the JSON text together. Gecko doesn't tell it to extensions. */
const SYNC_QUOTA_BYTES_PER_ITEM = 8192;

const encoder = new TextEncoder();

/** Everything in the area, laid over the defaults; null when the area can't be read. */
export async function readSyncStorage<T extends object>(
  defaults: T,
): Promise<(StoredValues<T> & StoredItems) | null> {
  try {
    const items: StoredItems = await browser.storage.sync.get(null);
    return { ...defaults, ...joinSplitItems(items) };
  } catch (error) {
    console.error(getErrorMessage(error));
    return null;
  }
}

/** The items that the defaults name; the defaults themselves when the area can't be read. */
export async function readLocalStorage<T extends object>(defaults: T): Promise<StoredValues<T>> {
  try {
    return { ...defaults, ...(await browser.storage.local.get(Object.keys(defaults))) };
  } catch (error) {
    console.error(getErrorMessage(error));
    return { ...defaults };
  }
}

/** Rejects when the area refuses the values, for instance because it is full. */
export async function writeSyncStorage(values: object): Promise<void> {
  const items = prepareSyncStorage(values);
  const leftovers = findLeftoverPieces(await browser.storage.sync.get(null), values, items);
  // They count against the area's limit, so they are emptied in the same step. Removed before it,
  // they could leave the present values without their ends.
  const emptied = Object.fromEntries(leftovers.map((key) => [key, null]));
  await browser.storage.sync.set({ ...emptied, ...items });
  if (leftovers.length > 0) await removeSyncStorage(leftovers);
}

/** The keys of pieces that the values had when they were longer. */
function findLeftoverPieces(stored: StoredItems, values: object, items: StoredItems): string[] {
  return Object.keys(stored).filter((storedKey) => {
    const [, key = ''] = /^(.+)_[0-9a-z]+$/.exec(storedKey) ?? [];
    return Object.hasOwn(values, key) && !Object.hasOwn(items, storedKey);
  });
}

/** Completes in any case, and tells whether the values were stored. */
export async function writeLocalStorage(values: object): Promise<boolean> {
  try {
    await browser.storage.local.set({ ...values });
    return true;
  } catch (error) {
    console.error('Could not write to local storage:', getErrorMessage(error));
    return false;
  }
}

export async function removeSyncStorage(keys: string[]): Promise<void> {
  await browser.storage.sync.remove(keys).catch(warnOfRemains);
}

export async function removeLocalStorage(keys: string[]): Promise<void> {
  await browser.storage.local.remove(keys).catch(warnOfRemains);
}

function warnOfRemains(error: unknown): void {
  console.warn('Could not remove stored items:', getErrorMessage(error));
}

/** The items to write for the values, long ones split. */
export function prepareSyncStorage(
  values: object,
  quota: number = SYNC_QUOTA_BYTES_PER_ITEM,
): StoredItems {
  const items: StoredItems = {};
  for (const [key, value] of Object.entries(values)) {
    const text = JSON.stringify(value);
    if (text === undefined || getByteLength(key) + getByteLength(text) <= quota) {
      items[key] = value;
      continue;
    }
    const pieces = splitText(text, (index) => quota - getByteLength(getPieceKey(key, index)));
    items[key] = { __meta_split_count: pieces.length };
    pieces.forEach((piece, index) => {
      items[getPieceKey(key, index)] = piece;
    });
  }
  return items;
}

/** Cuts a JSON text so that each piece, written as JSON, has at most the given number of bytes. */
function splitText(text: string, getMaxBytes: (index: number) => number): string[] {
  const quotes = 2;
  const pieces: string[] = [];
  let piece = '';
  let bytes = quotes;
  let maxBytes = getMaxBytes(0);
  // By whole characters: half a surrogate pair is no text that the storage could encode.
  for (const character of text) {
    const size = getSizeInJSON(character);
    if (bytes + size > maxBytes) {
      pieces.push(piece);
      maxBytes = getMaxBytes(pieces.length);
      piece = '';
      bytes = quotes;
    }
    piece += character;
    bytes += size;
  }
  return [...pieces, piece];
}

/** Of a character that stands in a JSON text already, which has no line breaks and the like. */
function getSizeInJSON(character: string): number {
  if (character === '"' || character === '\\') return 2;
  // The encoder is slow, and long lists are nearly all ASCII.
  return character < '\u0080' ? 1 : getByteLength(character);
}

function joinSplitItems(items: StoredItems): StoredItems {
  const joined = { ...items };
  for (const [key, value] of Object.entries(items)) {
    const count = getSplitCount(value);
    if (!count) continue;
    const pieces: unknown[] = [];
    for (let index = 0; index < count; index++) {
      const pieceKey = getPieceKey(key, index);
      if (!(pieceKey in items)) break;
      pieces.push(items[pieceKey]);
      delete joined[pieceKey];
    }
    joined[key] = parseJoinedText(key, pieces.join(''));
  }
  return joined;
}

/** A missing piece leaves the text without its end, which doesn't parse either. */
function parseJoinedText(key: string, text: string): unknown {
  try {
    return JSON.parse(text);
  } catch (cause) {
    throw new Error(`sync[${key}]: Could not parse record from sync storage: ${text}`, { cause });
  }
}

function getSplitCount(value: unknown): number {
  const isSplit = typeof value === 'object' && value !== null && '__meta_split_count' in value;
  return isSplit ? Number(value.__meta_split_count) : 0;
}

function getPieceKey(key: string, index: number): string {
  return `${key}_${index.toString(36)}`;
}

function getByteLength(text: string): number {
  return encoder.encode(text).length;
}

function getErrorMessage(error: unknown): string {
  return error instanceof Error ? error.message : String(error);
}
