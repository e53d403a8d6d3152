// What it costs to open a page.
import { setTimeout as sleep } from 'node:timers/promises';
import { openPage } from '../harness/index.ts';
import { printRatio } from './measure.ts';
import { getMemory, timeWork } from './page-process.ts';

/** In milliseconds, and the last in megabytes. */
export interface Costs {
  'load': number;
  'first paint': number;
  'work': number;
  'memory': number;
}

const ROUNDS = 7;

type PageOptions = Parameters<typeof openPage>[1];

/** Medians, but for the memory. */
export async function measureCosts(address: string, options?: PageOptions): Promise<Costs> {
  const page = await openPage(address, options);
  const { host } = new URL(page.url());
  // The first load after a change fills the caches, the extension's only once the page has rested.
  await page.reload();
  await sleep(2000);
  const loads: Omit<Costs, 'memory'>[] = [];
  for (let round = 0; round < ROUNDS; round++) {
    const work = await timeWork(host, () => page.reload());
    loads.push({ ...(await page.evaluate(readTimes)), work });
  }
  const getMedian = (cost: keyof (typeof loads)[number]): number =>
    loads.map((costs) => costs[cost]).toSorted((a, b) => a - b)[ROUNDS >> 1]!;
  await page.close();
  return {
    'load': getMedian('load'),
    'first paint': getMedian('first paint'),
    'work': getMedian('work'),
    'memory': await measureMemory(host, address, options),
  };
}

/** In a new process: after many loads, it would be as much what they have left as what the page needs. */
async function measureMemory(
  host: string,
  address: string,
  options?: PageOptions,
): Promise<number> {
  const page = await openPage(address, options);
  const memory = await getMemory(host);
  await page.close();
  return memory;
}

/** Each next to what the same page costs without the extension. */
export function printCosts(what: string, costs: Costs, baseline: Costs): void {
  for (const cost of Object.keys(baseline) as Array<keyof Costs>) {
    const unit = cost === 'memory' ? 'MB' : 'ms';
    printRatio(`the ${cost} of ${what}`, costs[cost], baseline[cost], unit);
  }
}

function readTimes() {
  const [timing] = performance.getEntriesByType('navigation') as PerformanceNavigationTiming[];
  const start = timing!.responseStart;
  const [paint] = performance.getEntriesByName('first-contentful-paint');
  return {
    'load': timing!.loadEventStart - start,
    'first paint': (paint?.startTime ?? NaN) - start,
  };
}
