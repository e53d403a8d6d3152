/** Where the developer's texts are kept. A missing text reads as null or undefined. */
export interface DevToolsStore {
  get: (key: string) => Promise<string | null | undefined>;
  set: (key: string, value: string) => Promise<void>;
  remove: (key: string) => Promise<void>;
}

/** Keeps texts in the local storage area, and answers with what was set even if that failed. */
export class PersistentStorageWrapper implements DevToolsStore {
  readonly #cache = new Map<string, string | undefined>();

  async get(key: string): Promise<string | null | undefined> {
    if (this.#cache.has(key)) return this.#cache.get(key);
    try {
      const { [key]: stored } = await browser.storage.local.get(key);
      // A text that was set or removed in the meantime is the newer one.
      if (!this.#cache.has(key)) {
        this.#cache.set(key, typeof stored === 'string' ? stored : undefined);
      }
      return this.#cache.get(key);
    } catch (error) {
      console.error('Failed to query DevTools data', error);
      return null;
    }
  }

  async set(key: string, value: string): Promise<void> {
    this.#cache.set(key, value);
    try {
      await browser.storage.local.set({ [key]: value });
    } catch (error) {
      console.error('Failed to write DevTools data', error);
    }
  }

  async remove(key: string): Promise<void> {
    this.#cache.set(key, undefined);
    try {
      await browser.storage.local.remove(key);
    } catch (error) {
      console.error('Failed to delete DevTools data', error);
    }
  }
}

/** Keeps texts until the browser closes. */
export class TempStorage implements DevToolsStore {
  readonly #texts = new Map<string, string>();

  async get(key: string): Promise<string | null> {
    return this.#texts.get(key) ?? null;
  }

  async set(key: string, value: string): Promise<void> {
    this.#texts.set(key, value);
  }

  async remove(key: string): Promise<void> {
    this.#texts.delete(key);
  }
}
