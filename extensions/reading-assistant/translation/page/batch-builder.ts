/*
 * Cuts one batch off the front of the queue, in queue order and without skipping. The first unit
 * fixes the language and the forced group; more follow until one differs, a separator comes or a
 * limit is reached. Units taken leave the queue, so the caller has to see them through.
 */
import { TranslationAttribute } from '../../core/translation-marks.ts';
import { isSeparator } from '../separators.ts';
import type { DomOrderedQueueManager, QueueNode } from './unit-queue.ts';

export interface BatchLimits {
  /** Characters of a batch; its last unit may go beyond them. */
  chunkSize: number;
  /** Units of a batch. */
  paragraphLimit: number;
}

export interface UnitBatch {
  batchNodes: QueueNode[];
  /** Why it holds no more. */
  reason:
    | 'empty'
    | 'underfilled'
    | 'full'
    | 'language_boundary'
    | 'separator_cut'
    | 'separator_single'
    | 'forced_group_complete';
  batchLang: string;
}

/** Takes from the queue what one request can carry. */
export class BatchStrategy {
  readonly #config: { getLimits(): BatchLimits };

  constructor(config: { getLimits(): BatchLimits }) {
    this.#config = config;
  }

  createBatch(queue: DomOrderedQueueManager): UnitBatch {
    const first = queue.peek();
    if (!first) return { batchNodes: [], reason: 'empty', batchLang: 'auto' };
    const { chunkSize, paragraphLimit } = this.#config.getLimits();
    const group = first.forcedGroup;
    const batchLang = getLanguage(first.unit);
    const batchNodes: QueueNode[] = [];
    const close = (reason: UnitBatch['reason']): UnitBatch => ({ batchNodes, reason, batchLang });
    let characters = 0;
    for (let head = queue.peek(); head; head = queue.peek()) {
      const { unit, forcedGroup } = head;
      if (group && forcedGroup !== group) return close('forced_group_complete');
      if (getLanguage(unit) !== batchLang) return close('language_boundary');
      if (isSeparator(unit) && batchNodes.length > 0) return close('separator_cut');
      // Comes after the checks above: a unit that closes the batch stays at the head and opens the
      // next one.
      queue.pop();
      batchNodes.push(head);
      if (isSeparator(unit)) return close('separator_single');
      characters += unit.textContent.length;
      // Checked after adding, so even an overlong unit gets sent. With a chunkSize of 1000, units
      // of 600 and 700 characters go together: 600 stays below it, 1300 closes the batch.
      if (batchNodes.length >= paragraphLimit || characters >= chunkSize) return close('full');
    }
    return close('underfilled');
  }
}

export function getLanguage(unit: Element): string {
  return unit.getAttribute(TranslationAttribute.detectedLanguage) || 'auto';
}
