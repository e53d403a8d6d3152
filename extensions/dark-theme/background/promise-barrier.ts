/** A gate that opens once: everyone who enters waits until it has been settled. */
export class PromiseBarrier<T = void> {
  #state: 'pending' | 'fulfilled' | 'rejected' = 'pending';
  #settleWith!: { resolve: (value: T) => void; reject: (reason: unknown) => void };
  readonly #outcome = new Promise<T>((resolve, reject) => {
    this.#settleWith = { resolve, reject };
  });

  constructor() {
    // A rejection concerns those who enter; without any it must not count as unhandled.
    this.#outcome.catch(() => {});
  }

  entry(): Promise<T> {
    return this.#outcome;
  }

  /** Completes after those who waited have run on. Only the first settlement counts. */
  async resolve(value: T): Promise<void> {
    if (!this.isPending()) return;
    this.#state = 'fulfilled';
    this.#settleWith.resolve(value);
    await nextTask();
  }

  async reject(reason: unknown): Promise<void> {
    if (!this.isPending()) return;
    this.#state = 'rejected';
    this.#settleWith.reject(reason);
    await nextTask();
  }

  isPending(): boolean {
    return this.#state === 'pending';
  }

  isFulfilled(): boolean {
    return this.#state === 'fulfilled';
  }

  isRejected(): boolean {
    return this.#state === 'rejected';
  }
}

function nextTask(): Promise<void> {
  return new Promise((resolve) => {
    setTimeout(resolve);
  });
}
