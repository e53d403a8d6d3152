/** Gathers a burst of events into one pass. */
export const PASS_DELAY_MS = 50;

/** Runs passes one after the other, each as soon as anybody wants it. */
export class PassTimer {
  readonly #runPass: () => Promise<void>;
  #timer: ReturnType<typeof setTimeout> | undefined;
  #due = Infinity;
  #isPassing = false;

  constructor(runPass: () => Promise<void>) {
    this.#runPass = runPass;
  }

  /** Never postpones a pass that is due sooner. */
  schedule(delay = PASS_DELAY_MS): void {
    const due = performance.now() + delay;
    if (due >= this.#due) return;
    clearTimeout(this.#timer);
    this.#due = due;
    this.#timer = setTimeout(() => void this.#run(), delay);
  }

  stop(): void {
    clearTimeout(this.#timer);
    this.#due = Infinity;
  }

  async #run(): Promise<void> {
    this.#due = Infinity;
    if (this.#isPassing) {
      this.schedule();
      return;
    }
    this.#isPassing = true;
    try {
      await this.#runPass();
    } finally {
      this.#isPassing = false;
    }
  }
}
