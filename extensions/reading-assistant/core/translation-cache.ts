import { cacheSettings } from './cache-settings.ts';
import { CUSTOM_EVENTS, raiseEvent } from './custom-events.ts';
import { Logger } from './logger.ts';
import { PageNotes } from './page-notes.ts';
import type { Setting } from './setting.ts';

/** One cached translation. */
export interface TranslationCacheRecord {
  /** See `buildStableCacheKey`. */
  hashKey: string;
  /** Digest of the unit's source markup; many records may share it. */
  textHash: string;
  translatedText: string;
  /** Milliseconds when the record was written or last refreshed. */
  timestamp: number;
}

/** Raised with the key recipe: records of an older recipe are never found again. */
const DATA_VERSION = 1;
const DATA_VERSION_KEY = 'ao3_cache_schema_version';

const DAY_MS = 24 * 60 * 60 * 1000;
const CLEANUP_LOCK = 'ao3_cache_cleanup_lock';
/** Records deleted in one transaction. */
const CLEANUP_STEP = 300;
const FALLBACK_LOCK_KEY = 'ao3_cache_cleanup_fallback_lock';
const FALLBACK_LOCK_MS = 60_000;

/**
 * Keeps translations across visits, in a database that all pages of a host share. No operation
 * rejects: a page whose database cannot be opened translates without a cache.
 */
export const TranslationCacheDB = {
  dbName: 'YarrowenCacheDB',
  storeName: 'translations',
  version: 1,
  db: undefined as IDBDatabase | undefined,
  opening: undefined as Promise<void> | undefined,

  init(): Promise<void> {
    this.opening = this._openOrRebuild();
    return this.opening;
  },

  async _openOrRebuild(): Promise<void> {
    try {
      await this._open();
    } catch (error) {
      if (error instanceof DOMException && error.name === 'VersionError') await this._rebuild();
    }
  },

  /** Gives each key's record, or null. */
  async get(keys: string[]): Promise<(TranslationCacheRecord | null)[]> {
    // Phones take their time for it, and what is not found is paid for again.
    await this.opening;
    let records: Promise<TranslationCacheRecord | null>[] = [];
    await this._transact('get', 'readonly', keys, (store) => {
      records = keys.map((key) => settle<TranslationCacheRecord | null>(store.get(key)));
    });
    return records.length > 0 ? Promise.all(records) : keys.map(() => null);
  },

  async put(records: TranslationCacheRecord[]): Promise<void> {
    const committed = await this._transact('put', 'readwrite', records, (store) => {
      for (const record of records) store.put(record);
    });
    if (committed) raiseEvent(CUSTOM_EVENTS.CACHE_UPDATED);
  },

  /** Keeps records that are still in use from expiring. Returns before they are written. */
  async updateTimestamps(keys: string[]): Promise<void> {
    const timestamp = Date.now();
    void this._transact('updateTimestamps', 'readwrite', keys, async (store) => {
      for (const key of keys) {
        const record = await settle<TranslationCacheRecord | null>(store.get(key));
        if (record) store.put({ ...record, timestamp });
      }
    });
  },

  async delete(keys: string[]): Promise<void> {
    await this._transact('delete', 'readwrite', keys, (store) => {
      for (const key of keys) store.delete(key);
    });
  },

  /** Gives the number of records deleted. */
  async deleteByTextHashes(textHashes: string[]): Promise<number> {
    let deleted = 0;
    const work = async (store: IDBObjectStore) => {
      const index = store.index('textHash');
      // Asked one after the other, the texts of a long work would take more than twice as long.
      const counts = await Promise.all(
        [...new Set(textHashes)].map((hash) => deleteAll(store, index.getAllKeys(hash))),
      );
      deleted = counts.reduce((sum, count) => sum + count, 0);
    };
    const committed = await this._transact('deleteByTextHashes', 'readwrite', textHashes, work);
    if (!committed) return 0;
    raiseEvent(CUSTOM_EVENTS.CACHE_UPDATED);
    return deleted;
  },

  async clear(): Promise<void> {
    const committed = await this._transact('clear', 'readwrite', null, (store) => {
      store.clear();
    });
    if (committed) raiseEvent(CUSTOM_EVENTS.CACHE_UPDATED);
  },

  async count(): Promise<number> {
    try {
      const store = this.db?.transaction(this.storeName).objectStore(this.storeName);
      return (store && (await settle(store.count()))) ?? 0;
    } catch {
      // The panel shows the count again and again: one line a failure would flood the log.
      return 0;
    }
  },

  /** Deletes what expired, then the least recently used above `maxItems`; gives the number deleted. */
  async cleanup(maxItems: number, expiryTime: number): Promise<number> {
    const expired = await this._deleteOldest(Infinity, IDBKeyRange.upperBound(expiryTime));
    const surplus = (await this.count()) - maxItems;
    return expired + (surplus > 0 ? await this._deleteOldest(surplus) : 0);
  },

  /**
   * Deletes in small steps: look-ups wait for a transaction, and one that the reader's leaving cuts
   * off is undone.
   */
  async _deleteOldest(most: number, range: IDBKeyRange | null = null): Promise<number> {
    let deleted = 0;
    while (deleted < most) {
      const size = Math.min(CLEANUP_STEP, most - deleted);
      let found = 0;
      const committed = await this._transact('cleanup', 'readwrite', null, async (store) => {
        found = await deleteAll(store, store.index('timestamp').getAllKeys(range, size));
      });
      if (committed) deleted += found;
      if (!committed || found < size) break;
    }
    return deleted;
  },

  /** Cleans up once a day, in one page at a time, at an idle moment. */
  autoCleanup(): void {
    if (!cacheSettings.autoCleanupEnabled.read()) return;
    const run = () => void withCleanupLock(() => this._cleanUpDaily());
    if (typeof requestIdleCallback === 'function') requestIdleCallback(run);
    else setTimeout(run, 5000);
  },

  async _cleanUpDaily(): Promise<void> {
    if (Date.now() - PageNotes.read('ao3_cache_last_check_time', 0) < DAY_MS) return;
    const maxItems = readLimit(cacheSettings.maxItems);
    const maxDays = readLimit(cacheSettings.maxDays);
    const deleted = await this.cleanup(maxItems, Date.now() - maxDays * DAY_MS);
    if (deleted > 0) {
      Logger.info('System', `自动清理了 ${deleted} 条过期/超量的翻译缓存`);
      raiseEvent(CUSTOM_EVENTS.CACHE_UPDATED);
      PageNotes.write('ao3_cache_last_cleanup_time', Date.now());
    }
    PageNotes.write('ao3_cache_last_check_time', Date.now());
  },

  /** Settles when the database is in use, or at once when another page blocks it for now. */
  _open(): Promise<void> {
    return new Promise((resolve, reject) => {
      const request = indexedDB.open(this.dbName, this.version);
      request.addEventListener('upgradeneeded', () => this._createStore(request.result));
      request.addEventListener('success', () => resolve(this._use(request.result)));
      request.addEventListener('blocked', () => resolve());
      request.addEventListener('error', (event) => {
        event.preventDefault();
        reject(request.error as DOMException);
      });
    });
  },

  _createStore(db: IDBDatabase): void {
    if (db.objectStoreNames.contains(this.storeName)) return;
    const store = db.createObjectStore(this.storeName, { keyPath: 'hashKey' });
    store.createIndex('timestamp', 'timestamp');
    store.createIndex('textHash', 'textHash');
  },

  async _use(db: IDBDatabase): Promise<void> {
    this.db = db;
    if (GM_getValue(DATA_VERSION_KEY, 0) >= DATA_VERSION) return;
    await this.clear();
    GM_setValue(DATA_VERSION_KEY, DATA_VERSION);
    Logger.info('System', '缓存数据结构已升级，旧缓存已清空');
  },

  /** A later version of the extension left a database that this one cannot open. */
  _rebuild(): Promise<void> {
    Logger.warn('System', '检测到 IndexedDB 版本冲突，正在执行降级重建...');
    return new Promise((resolve) => {
      const request = indexedDB.deleteDatabase(this.dbName);
      // Another page still holds it: go on without, and open it if it comes free after all.
      request.addEventListener('blocked', () => resolve());
      request.addEventListener('error', () => resolve());
      request.addEventListener('success', () => resolve(this._open().catch(() => {})));
    });
  },

  /**
   * Runs `work` in one transaction and tells whether it was committed. Nothing happens without a
   * database or with an empty list of `subjects`.
   */
  async _transact(
    operation: string,
    mode: IDBTransactionMode,
    subjects: unknown[] | null,
    work: (store: IDBObjectStore) => void | Promise<void>,
  ): Promise<boolean> {
    if (!this.db || subjects?.length === 0) return false;
    try {
      const transaction = this.db.transaction(this.storeName, mode);
      const committed = new Promise<boolean>((resolve) => {
        transaction.addEventListener('complete', () => resolve(true));
        transaction.addEventListener('abort', () => resolve(false));
      });
      await work(transaction.objectStore(this.storeName));
      return await committed;
    } catch (error) {
      Logger.error('System', `IndexedDB ${operation} 事务创建失败`, error);
      return false;
    }
  },
};

/** A request's result, or null when it failed or found nothing. */
function settle<T>(request: IDBRequest<T>): Promise<T | null> {
  return new Promise((resolve) => {
    request.addEventListener('success', () => resolve(request.result ?? null));
    request.addEventListener('error', (event) => {
      // Else the failure of one record would abort the whole transaction.
      event.preventDefault();
      resolve(null);
    });
  });
}

async function deleteAll(store: IDBObjectStore, found: IDBRequest<IDBValidKey[]>): Promise<number> {
  const keys = (await settle(found)) ?? [];
  for (const key of keys) store.delete(key);
  return keys.length;
}

async function withCleanupLock(run: () => Promise<void>): Promise<void> {
  if (navigator.locks) {
    await navigator.locks.request(CLEANUP_LOCK, { ifAvailable: true }, (lock) => lock && run());
    return;
  }
  if (Date.now() - PageNotes.read(FALLBACK_LOCK_KEY, 0) < FALLBACK_LOCK_MS) return;
  PageNotes.write(FALLBACK_LOCK_KEY, Date.now());
  await run();
}

/** Earlier versions stored texts. */
function readLimit(setting: Setting<number>): number {
  const number = Number.parseInt(String(setting.read()), 10);
  return number > 0 ? number : setting.fallback;
}
