/**
 * What pages note for themselves, such as when they last sent a request. It tells when somebody was
 * reading, so that pages in private windows keep it in memory, and leave nothing on the disk.
 */
const privateNotes = new Map<string, unknown>();

export const PageNotes = {
  read<Value>(key: string, fallback: Value): Value {
    return privateNotes.has(key) ? (privateNotes.get(key) as Value) : GM_getValue(key, fallback);
  },

  write(key: string, value: unknown): void {
    if (isPageInPrivateWindow()) privateNotes.set(key, value);
    else GM_setValue(key, value);
  },

  remove(key: string): void {
    privateNotes.delete(key);
    GM_deleteValue(key);
  },
};

export function isPageInPrivateWindow(): boolean {
  return typeof GM_info === 'object' && GM_info.isIncognito === true;
}
