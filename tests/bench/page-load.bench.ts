import { test } from 'vitest';
import { openPage, withoutExtensions } from '../harness/index.ts';
import { measure, printRatio } from './measure.ts';

const pages = {
  'a long work': 'https://archiveofourown.org/works/1002?view_full_work=true',
  'an article': 'https://lighthouse.example/',
};

test.each(Object.entries(pages))('loading %s', async (name, address) => {
  const page = await openPage(address);
  const load = async () => {
    await page.reload();
    return page.evaluate(() => {
      const [timing] = performance.getEntriesByType('navigation') as PerformanceNavigationTiming[];
      return timing!.loadEventStart - timing!.responseStart;
    });
  };
  const withExtensions = await measure(load);
  const baseline = await withoutExtensions(() => measure(load));
  printRatio(`the load of ${name} without extensions`, withExtensions, baseline);
});
