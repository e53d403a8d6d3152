import type { PostToExtension } from './extension-port.ts';

/**
 * This page's copy of the stored values. Values are kept as JSON text: a read then yields a copy
 * that the caller may change, and what nobody reads is never parsed.
 */
export function createValueStore(storedValues: Record<string, string>, post: PostToExtension) {
  const texts = new Map(Object.entries(storedValues));

  function read(key: string, fallback?: unknown): unknown {
    const text = texts.get(key);
    return text === undefined ? fallback : JSON.parse(text);
  }

  function write(key: string, value: unknown): void {
    const text = JSON.stringify(value);
    if (text === undefined) return remove(key);
    texts.set(key, text);
    post({ type: 'GM_setValue', key, value: JSON.parse(text) });
  }

  function remove(key: string): void {
    texts.delete(key);
    post({ type: 'GM_deleteValue', key });
  }

  return { read, write, remove };
}
