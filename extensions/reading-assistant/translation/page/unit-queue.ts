import { TranslationAttribute, TranslationState } from '../../core/translation-marks.ts';
import { isFree, setState } from './translation-state.ts';

/** 0 in view, 1 further away. */
export type Priority = 0 | 1;

export interface QueueNode {
  unit: Element;
  /** How often the unit's batch has failed and been split. */
  retryCount: number;
  /** The queue's order: the place in the document, or far below 0 at the front. */
  domIndex: number;
  priority: Priority;
  /** The half of a split batch that the unit belongs to. */
  forcedGroup: string | null;
  /** The cache has no translation of it. */
  needsService: boolean;
}

/** The units that wait for translation: first those in view, each kind in document order. */
export class DomOrderedQueueManager {
  readonly viewportQueue: QueueNode[] = [];
  readonly backgroundQueue: QueueNode[] = [];
  readonly unitMap = new Map<Element, QueueNode>();

  /** Takes only a unit that nobody has translated or is translating. */
  add(
    unit: Element,
    retryCount = 0,
    unshift = false,
    priority: Priority = 1,
    forcedGroup: string | null = null,
  ): void {
    if (!isFree(unit) || this.unitMap.has(unit)) return;
    setState(unit, TranslationState.queued);
    const place = Number.parseInt(unit.getAttribute(TranslationAttribute.domIndex) ?? '', 10) || 0;
    const domIndex = unshift ? -Date.now() : place;
    const needsService = retryCount > 0;
    const node = { unit, retryCount, domIndex, priority, forcedGroup, needsService };
    if (unshift) this.#getQueue(priority).unshift(node);
    else this.#insert(node);
    this.unitMap.set(unit, node);
  }

  updatePriority(unit: Element, priority: Priority): void {
    const node = this.unitMap.get(unit);
    if (!node || node.priority === priority) return;
    this.#take(node);
    node.priority = priority;
    this.#insert(node);
  }

  /** Leaves the unit's state as it is. */
  remove(unit: Element): void {
    const node = this.unitMap.get(unit);
    if (!node) return;
    this.#take(node);
    this.unitMap.delete(unit);
  }

  get size(): number {
    return this.unitMap.size;
  }

  /** In the order in which they are sent. */
  get nodes(): QueueNode[] {
    return [...this.viewportQueue, ...this.backgroundQueue];
  }

  peek(): QueueNode | undefined {
    return this.viewportQueue[0] ?? this.backgroundQueue[0];
  }

  pop(): QueueNode | undefined {
    const node = this.viewportQueue.shift() ?? this.backgroundQueue.shift();
    if (node) this.unitMap.delete(node.unit);
    return node;
  }

  #getQueue(priority: Priority): QueueNode[] {
    return priority === 0 ? this.viewportQueue : this.backgroundQueue;
  }

  #take(node: QueueNode): void {
    const queue = this.#getQueue(node.priority);
    queue.splice(queue.indexOf(node), 1);
  }

  /** Most units come in document order, so their place is near the end. */
  #insert(node: QueueNode): void {
    const queue = this.#getQueue(node.priority);
    const before = queue.findLastIndex(({ domIndex }) => domIndex <= node.domIndex);
    queue.splice(before + 1, 0, node);
  }
}
