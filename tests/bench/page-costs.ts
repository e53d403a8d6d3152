// What it costs to open a page.
import { setTimeout as sleep } from 'node:timers/promises';
import { openPage } from '../harness/index.ts';
import { getMedian, printRatio } from './measure.ts';
import { getMemory, timeWork } from './page-process.ts';

/** In milliseconds. */
interface PageTimes {
  'load': number;
  'first paint': number;
}

/** The last in megabytes. */
export interface Costs extends PageTimes {
  work: number;
  memory: number;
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
  await page.close();
  return { ...getMedians(loads), memory: await measureMemory(host, address, options) };
}

/**
 * Medians for the first page of a site: each time in a new process, and after `forget`, which has the
 * extension lose what it keeps of the site.
 */
export async function measureFirstPage(
  address: string,
  forget: (round: number) => Promise<void> = async () => {},
): Promise<PageTimes> {
  const loads: PageTimes[] = [];
  for (let round = 0; round < ROUNDS; round++) {
    await forget(round);
    const page = await openPage(address);
    loads.push(await page.evaluate(readTimes));
    await page.close();
  }
  return getMedians(loads);
}

function getMedians<Times extends object>(loads: Times[]): Times {
  const costs = Object.keys(loads[0]!) as (keyof Times)[];
  const getCosts = (cost: keyof Times) => loads.map((times) => Number(times[cost]));
  return Object.fromEntries(costs.map((cost) => [cost, getMedian(getCosts(cost))])) as Times;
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
export function printCosts<Kind extends PageTimes>(
  what: string,
  costs: Kind,
  baseline: Kind,
): void {
  for (const cost of Object.keys(baseline) as Array<keyof Kind & string>) {
    const unit = cost === 'memory' ? 'MB' : 'ms';
    printRatio(`the ${cost} of ${what}`, Number(costs[cost]), Number(baseline[cost]), unit);
  }
}

/** A page can load before it is drawn. */
async function readTimes(): Promise<PageTimes> {
  const paint = await new Promise<PerformanceEntry>((resolve) => {
    const observer = new PerformanceObserver((list) => {
      list.getEntriesByName('first-contentful-paint').forEach(resolve);
    });
    observer.observe({ type: 'paint', buffered: true });
  });
  const [timing] = performance.getEntriesByType('navigation') as PerformanceNavigationTiming[];
  const start = timing!.responseStart;
  return { 'load': timing!.loadEventStart - start, 'first paint': paint.startTime - start };
}
