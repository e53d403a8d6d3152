/**
 * A lock among the stored values, for state that batches and pages share. Taking it means writing
 * one's name and finding it still there a moment later: of two that write at nearly the same time
 * the last one has it.
 */
import { PageNotes } from '../core/page-notes.ts';
import { sleep } from '../core/timing.ts';

interface StoredLockRecord {
  /** Names the holder. */
  id: string;
  /** Milliseconds when it was written. */
  timestamp: number;
}

interface StoredLockTimes {
  /** Milliseconds after which one gives up, and after which a lock that was left behind is free. */
  timeout: number;
  confirmationDelay: number;
  /** The next try follows after this and up to as much again. */
  retryDelay: number;
}

/** Tells whether `holder` has the lock now. */
export async function acquireStoredLock(
  key: string,
  holder: string,
  { timeout, confirmationDelay, retryDelay }: StoredLockTimes,
): Promise<boolean> {
  const start = performance.now();
  while (performance.now() - start < timeout) {
    if (isFree(readLock(key), timeout)) {
      const record: StoredLockRecord = { id: holder, timestamp: Date.now() };
      PageNotes.write(key, record);
      await sleep(confirmationDelay);
      if (readLock(key)?.id === holder) return true;
    }
    await sleep(retryDelay * (1 + Math.random()));
  }
  return false;
}

/** Leaves a lock alone that has passed to another holder. */
export function releaseStoredLock(key: string, holder: string): void {
  if (readLock(key)?.id === holder) PageNotes.remove(key);
}

function readLock(key: string): StoredLockRecord | null {
  return PageNotes.read<StoredLockRecord | null>(key, null);
}

function isFree(lock: StoredLockRecord | null, timeout: number): boolean {
  if (!lock) return true;
  const age = Date.now() - lock.timestamp;
  // A lock from the future was left behind before the clock was set back.
  return !(age >= 0 && age <= timeout);
}
