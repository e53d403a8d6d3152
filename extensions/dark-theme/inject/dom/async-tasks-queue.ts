import { callSafely } from './call-safely.ts';

export interface AsyncTasksQueue {
  add(task: () => void): void;
  /** Drops the tasks that have not run. */
  cancel(): void;
}

/** Runs all waiting tasks in the next animation frame, those that they add included. */
export function createAsyncTasksQueue(): AsyncTasksQueue {
  let tasks: Array<() => void> = [];
  let frameId: number | null = null;

  function runTasks(): void {
    // The list grows while it is walked.
    for (const task of tasks) callSafely(task);
    tasks = [];
    frameId = null;
  }

  return {
    add(task) {
      tasks.push(task);
      frameId ??= requestAnimationFrame(runTasks);
    },
    cancel() {
      tasks.length = 0;
      if (frameId !== null) cancelAnimationFrame(frameId);
      frameId = null;
    },
  };
}
