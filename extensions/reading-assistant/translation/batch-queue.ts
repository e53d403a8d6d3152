interface Waiting<Item, Result> {
  item: Item;
  resolve: (result: Result | null) => void;
  reject: (error: unknown) => void;
}

/** Gathers single items that come close together, so that one request can carry them. */
export class BatchQueue<Item, Result> {
  readonly #process: (items: Item[]) => Promise<(Result | null)[]>;
  readonly #interval: number;
  readonly #limit: number;
  #queue: Waiting<Item, Result>[] = [];
  #timer: ReturnType<typeof setTimeout> | undefined;

  /**
   * @param process gives the results in the order of the items
   * @param interval milliseconds that the first item waits for others
   */
  constructor(process: (items: Item[]) => Promise<(Result | null)[]>, interval = 200, limit = 20) {
    this.#process = process;
    this.#interval = interval;
    this.#limit = limit;
  }

  /** Gives the item's own result, or null when there is none. */
  add(item: Item): Promise<Result | null> {
    return new Promise((resolve, reject) => {
      this.#queue.push({ item, resolve, reject });
      if (this.#queue.length >= this.#limit) void this.flush();
      else this.#timer ??= setTimeout(() => void this.flush(), this.#interval);
    });
  }

  async flush(): Promise<void> {
    clearTimeout(this.#timer);
    this.#timer = undefined;
    const batch = this.#queue.splice(0, this.#limit);
    if (batch.length === 0) return;
    try {
      const results = await this.#process(batch.map(({ item }) => item));
      for (const [index, { resolve }] of batch.entries()) resolve(results[index] ?? null);
    } catch (error) {
      for (const { reject } of batch) reject(error);
    }
  }
}
