import { throttle } from '../../../shared/throttle.ts';
import { paceCalls } from '../../dom/paced-calls.ts';

const MAX_BATCHES = 50;

export interface ChangeCollector {
  add(elements: Iterable<Element>): void;
  /** Drops what has not been reported. */
  stop(): void;
}

/** Reports changed elements at once, but all of a frame, or of a pause, together. */
export function createChangeCollector(report: (elements: Element[]) => void): ChangeCollector {
  const changed = new Set<Element>();
  const reportChanged = throttle(() => {
    const elements = [...changed];
    changed.clear();
    if (elements.length > 0) report(elements);
  });
  const reportInTime = paceCalls(reportChanged, MAX_BATCHES);

  return {
    add(elements) {
      for (const element of elements) changed.add(element);
      reportInTime();
    },
    stop() {
      reportInTime.stop();
      reportChanged.cancel();
      changed.clear();
    },
  };
}
