/**
 * Keeps three sets of task ids and reduces them to one state for a callback. Each change is
 * followed by a new evaluation, so the callback also runs when the state stays the same.
 */
export type StatusLightState = 'idle' | 'translating' | 'retrying' | 'error';

/** Sums up how all translation of a page stands. A failure shows until anything starts anew. */
export class TranslationTaskManager {
  readonly activeTasks = new Set<symbol>();
  readonly retryTasks = new Set<symbol>();
  readonly errorTasks = new Set<symbol>();
  readonly onStateChange: (state: StatusLightState) => void;

  constructor(onStateChange: (state: StatusLightState) => void) {
    this.onStateChange = onStateChange;
  }

  startTask(taskId: symbol): void {
    this.activeTasks.add(taskId);
    // A start wipes the failures of all tasks, not just its own.
    this.errorTasks.clear();
    this.evaluateState();
  }

  /**
   * Keeps the error of the task, so one that fails and then ends still shows `error`.
   */
  endTask(taskId: symbol): void {
    this.activeTasks.delete(taskId);
    this.evaluateState();
  }

  startRetry(taskId: symbol): void {
    this.retryTasks.add(taskId);
    this.errorTasks.clear();
    this.evaluateState();
  }

  endRetry(taskId: symbol): void {
    this.retryTasks.delete(taskId);
    this.evaluateState();
  }

  addError(taskId: symbol): void {
    this.errorTasks.add(taskId);
    this.evaluateState();
  }

  clearAll(): void {
    this.activeTasks.clear();
    this.retryTasks.clear();
    this.errorTasks.clear();
    this.evaluateState();
  }

  evaluateState(): void {
    this.onStateChange(this.#getState());
  }

  /**
   * With one retry and two active tasks this gives `retrying`; once the retry ends, `translating`.
   */
  #getState(): StatusLightState {
    if (this.errorTasks.size > 0) return 'error';
    if (this.retryTasks.size > 0) return 'retrying';
    return this.activeTasks.size > 0 ? 'translating' : 'idle';
  }
}
