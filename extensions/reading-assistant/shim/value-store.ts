import { isSharedKey, type FreshValues, type Handover } from '../bridge-messages.ts';
import type { ValueChangeCallback } from '../core/userscript-interface.ts';
import { showNotice } from './page-notice.ts';

const LOSS = {
  title: '保存失败',
  text: '更改未能保存，离开此页面后会丢失。请清理设备的存储空间，再刷新页面重新设置。',
};

export type ValueStore = ReturnType<typeof createValueStore>;

/**
 * This page's copy of the stored values. Values are kept as JSON text: a read then yields a copy
 * that the caller may change, and what nobody reads is never parsed.
 */
export function createValueStore({
  storedValues,
  storeValue,
  requestValues,
}: Pick<Handover, 'storedValues' | 'storeValue' | 'requestValues'>) {
  const texts = new Map(Object.entries(storedValues));
  /** The number of this page's last write of each key. */
  const lastWrites = new Map<string, number>();
  const listeners: { key: string; callback: ValueChangeCallback }[] = [];
  /** How many writes have come to nothing. */
  let lostWrites = 0;
  let settling: (() => void)[] = [];

  function read(key: string, fallback?: unknown): unknown {
    const text = texts.get(key);
    return text === undefined ? fallback : JSON.parse(text);
  }

  function write(key: string, value: unknown): void {
    const text = JSON.stringify(value);
    setText(key, text);
    try {
      lastWrites.set(key, storeValue(key, text));
    } catch {
      // The extension was updated or removed: what this page changes now ends with it.
      noteLoss(key);
    }
  }

  /** Tells readers of their own changes: what the assistant stores by itself, nobody misses. */
  function noteLoss(key: string): void {
    if (!isSharedKey(key)) return;
    lostWrites++;
    if (navigator.userActivation.isActive) showNotice(LOSS);
  }

  /** False, and an active reader knows, when something that the page has just written was lost. */
  async function settle(): Promise<boolean> {
    const lostBefore = lostWrites;
    try {
      requestValues();
      await new Promise<void>((resolve) => settling.push(resolve));
      if (lostWrites === lostBefore) return true;
    } catch {
      // The extension is gone.
    }
    // An update that the assistant makes by itself is tried again on every page.
    if (navigator.userActivation.hasBeenActive) showNotice(LOSS);
    return false;
  }

  function setText(key: string, text: string | undefined): void {
    if (text === undefined) texts.delete(key);
    else texts.set(key, text);
  }

  /** Calls back for changes from elsewhere only. */
  function listen(key: string, callback: ValueChangeCallback): void {
    listeners.push({ key, callback });
  }

  /** Takes over what other pages have changed. What this page has written since then stays. */
  function refresh({ keys, values, lastWrite }: FreshValues): void {
    const fresh = new Map(Object.entries(values));
    const candidates = keys ?? new Set([...texts.keys(), ...fresh.keys()].filter(isSharedKey));
    const changes = [...candidates]
      .filter((key) => (lastWrites.get(key) ?? 0) <= lastWrite)
      .map((key) => ({ key, oldText: texts.get(key), newText: fresh.get(key) }))
      .filter(({ oldText, newText }) => oldText !== newText);
    // First all of them: a listener may read other values than its own.
    for (const { key, newText } of changes) setText(key, newText);
    for (const change of changes) report(change);
    if (keys) return;
    for (const resolve of settling) resolve();
    settling = [];
  }

  function report(change: { key: string; oldText?: string; newText?: string }): void {
    for (const { key, callback } of listeners) {
      if (key !== change.key) continue;
      // Each on its own, so that a listener that throws stops no other.
      queueMicrotask(() => callback(key, parse(change.oldText), parse(change.newText), true));
    }
  }

  const remove = (key: string) => write(key, undefined);
  return { read, write, remove, listen, refresh, noteLoss, settle };
}

function parse(text: string | undefined): unknown {
  return text === undefined ? undefined : JSON.parse(text);
}
