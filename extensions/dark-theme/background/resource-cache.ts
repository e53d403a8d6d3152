import { getStringSize } from '../shared/text-search.ts';
import { getDuration } from '../shared/time-windows.ts';

interface CacheRecord {
  value: string;
  /** In bytes. */
  size: number;
  /** Milliseconds since the epoch. */
  expires: number;
}

const MEBIBYTE = 1024 * 1024;

/** Gecko doesn't tell the device's memory. */
const { deviceMemory: memoryInGigabytes = 4 } = navigator as { deviceMemory?: number };

/** Recently used resources by their address, bounded in size and forgotten some time after use. */
export class LimitedCacheStorage {
  static readonly QUOTA_BYTES = memoryInGigabytes * 16 * MEBIBYTE;
  static readonly TTL = getDuration({ minutes: 10 });
  static readonly ALARM_NAME = 'network';

  /** One alarm serves all caches. */
  static #alarmIsActive = false;

  /** Least recently used first, which is also the order in which they expire. */
  readonly #records = new Map<string, CacheRecord>();
  #bytesInUse = 0;

  constructor() {
    browser.alarms.onAlarm.addListener(({ name }) => {
      if (name !== LimitedCacheStorage.ALARM_NAME) return;
      LimitedCacheStorage.#alarmIsActive = false;
      this.removeExpiredRecords();
    });
  }

  static ensureAlarmIsScheduled(): void {
    if (LimitedCacheStorage.#alarmIsActive) return;
    void browser.alarms.create(LimitedCacheStorage.ALARM_NAME, { delayInMinutes: 1 });
    LimitedCacheStorage.#alarmIsActive = true;
  }

  has(url: string): boolean {
    return this.#records.has(url);
  }

  get(url: string): string | undefined {
    const record = this.#records.get(url);
    if (!record) return undefined;
    this.#records.delete(url);
    this.#records.set(url, { ...record, expires: Date.now() + LimitedCacheStorage.TTL });
    return record.value;
  }

  /** A value larger than the whole cache is not kept. */
  set(url: string, value: string): void {
    LimitedCacheStorage.ensureAlarmIsScheduled();
    const size = getStringSize(value);
    if (size > LimitedCacheStorage.QUOTA_BYTES) return;
    this.#remove(url);
    this.#removeWhile(() => this.#bytesInUse + size > LimitedCacheStorage.QUOTA_BYTES);
    this.#records.set(url, { value, size, expires: Date.now() + LimitedCacheStorage.TTL });
    this.#bytesInUse += size;
  }

  removeExpiredRecords(): void {
    const now = Date.now();
    this.#removeWhile(({ expires }) => expires < now);
    if (this.#records.size > 0) LimitedCacheStorage.ensureAlarmIsScheduled();
  }

  #removeWhile(mustGo: (record: CacheRecord) => boolean): void {
    for (const [url, record] of this.#records) {
      if (!mustGo(record)) return;
      this.#remove(url);
    }
  }

  #remove(url: string): void {
    this.#bytesInUse -= this.#records.get(url)?.size ?? 0;
    this.#records.delete(url);
  }
}
