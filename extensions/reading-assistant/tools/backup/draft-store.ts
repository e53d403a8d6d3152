import { acceptValue, readUsable } from './accept-value.ts';

/** The stored values as an import will leave them. Nothing is stored before all of it is ready. */
export class DraftStore {
  readonly #changes = new Map<string, unknown>();

  get changedKeys(): string[] {
    return [...this.#changes.keys()];
  }

  read<Value>(key: string): Value | undefined {
    return this.#changes.has(key) ? (this.#changes.get(key) as Value) : readUsable<Value>(key);
  }

  readList<Entry>(key: string): Entry[] {
    return this.read<Entry[]>(key) ?? [];
  }

  write(key: string, value: unknown): void {
    this.#changes.set(key, value);
  }

  delete(key: string): void {
    this.#changes.set(key, undefined);
  }

  /** Takes over a value from the file; false when nothing of it is usable. */
  restore(key: string, value: unknown): boolean {
    const usable = acceptValue(key, value);
    if (usable === undefined) return false;
    this.write(key, usable);
    return true;
  }

  commit(): void {
    for (const [key, value] of this.#changes) {
      if (value === undefined) GM_deleteValue(key);
      else GM_setValue(key, value);
    }
  }
}
