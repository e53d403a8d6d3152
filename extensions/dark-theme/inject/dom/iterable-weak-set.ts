const FIRST_LIMIT = 100;

/** A set that can be walked but keeps nothing alive; for nodes that the page adds and drops. */
export class IterableWeakSet<Item extends object> {
  #members = new WeakSet<Item>();
  readonly #references = new Set<WeakRef<Item>>();
  /** How many references there may be before the dead ones are looked for. */
  #limit = FIRST_LIMIT;

  add(item: Item): void {
    if (this.#members.has(item)) return;
    this.#members.add(item);
    this.#references.add(new WeakRef(item));
    if (this.#references.size <= this.#limit) return;
    for (const reference of this.#references) {
      if (!reference.deref()) this.#references.delete(reference);
    }
    this.#limit = Math.max(FIRST_LIMIT, this.#references.size * 2);
  }

  has(item: Item): boolean {
    return this.#members.has(item);
  }

  get isEmpty(): boolean {
    return this[Symbol.iterator]().next().done === true;
  }

  clear(): void {
    this.#members = new WeakSet();
    this.#references.clear();
  }

  *[Symbol.iterator](): Iterator<Item> {
    for (const reference of this.#references) {
      const item = reference.deref();
      if (item) yield item;
      else this.#references.delete(reference);
    }
  }
}
