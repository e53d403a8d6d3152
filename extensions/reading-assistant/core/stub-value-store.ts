import { vi } from 'vitest';

/** Stands in for the stored values in a unit test; what the test stores can be looked up in it. */
export function stubValueStore(values: Record<string, unknown> = {}): Record<string, unknown> {
  const store = structuredClone(values);
  vi.stubGlobal('GM_getValue', (key: string, fallback?: unknown) =>
    structuredClone(Object.hasOwn(store, key) ? store[key] : fallback),
  );
  vi.stubGlobal('GM_setValue', (key: string, value: unknown) => {
    store[key] = structuredClone(value);
  });
  vi.stubGlobal('GM_deleteValue', (key: string) => {
    delete store[key];
  });
  return store;
}
