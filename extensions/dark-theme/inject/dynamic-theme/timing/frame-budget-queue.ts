import { callSafely } from '../../dom/call-safely.ts';

/** Spreads tasks over animation frames, so that none of them takes much longer than it should. */
export class AsyncQueue {
  #queue: Array<() => void> = [];
  #frameId: number | null = null;

  addTask(task: () => void): void {
    this.#queue.push(task);
    this.#scheduleFrame();
  }

  /** Drops the tasks that have not run. */
  stop(): void {
    if (this.#frameId !== null) cancelAnimationFrame(this.#frameId);
    this.#frameId = null;
    this.#queue = [];
  }

  #scheduleFrame(): void {
    this.#frameId ??= requestAnimationFrame(() => this.#runTasks());
  }

  #runTasks(): void {
    this.#frameId = null;
    const end = performance.now() + MAX_FRAME_DURATION;
    let task = this.#queue.shift();
    while (task) {
      callSafely(task);
      if (performance.now() >= end) break;
      task = this.#queue.shift();
    }
    if (this.#queue.length > 0) this.#scheduleFrame();
  }
}

const MAX_FRAME_DURATION = 1000 / 60;
