import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { inject, test } from 'vitest';
import { openPage, withoutExtensions } from '../harness/index.ts';
import { measure, printRatio } from './measure.ts';

const runs = 20;

/** What a reader of some months has stored. */
function createStoredValues() {
  const entry = { timestampMs: 0, level: 'INFO', module: 'Network', message: 'x'.repeat(300) };
  const terms = Array.from({ length: 2000 }, (_, i) => `Term ${i}: 术语 ${i}`).join(', ');
  return {
    ao3_log_history: JSON.stringify(Array(500).fill(entry)),
    ao3_custom_glossaries: JSON.stringify([{ id: 'local_1', sensitive: terms }]),
  };
}

test('running the page script before a long work is parsed', async () => {
  const files = ['interface-shim.js', 'page-script.js'].map((file) =>
    readFile(join(inject('buildFolder'), 'reading-assistant', file), 'utf8'),
  );
  const closure = `(() => {'use strict';\n${(await Promise.all(files)).join('\n')}\n})();`;

  await withoutExtensions(async () => {
    const page = await openPage('https://archiveofourown.org/works/1002?view_full_work=true');
    const loadTime = await measure(async () => {
      await page.reload();
      return page.evaluate(() => {
        const [timing] = performance.getEntriesByType(
          'navigation',
        ) as PerformanceNavigationTiming[];
        return timing!.loadEventStart - timing!.responseStart;
      });
    });
    const scriptTime = await measure(() =>
      page.evaluate(
        (text, storedValues, count) => {
          // The script then waits for the end of parsing, which never comes.
          Object.defineProperty(document, 'readyState', { value: 'loading', configurable: true });
          const start = performance.now();
          for (let i = 0; i < count; i++) {
            const script = document.createElement('script');
            script.textContent = text;
            Object.assign(script, {
              yarrowen: {
                port: new MessageChannel().port1,
                bridgeToken: '',
                resources: {},
                storedValues: { ...storedValues },
              },
            });
            document.documentElement.append(script);
            script.remove();
          }
          return (performance.now() - start) / count;
        },
        closure,
        createStoredValues(),
        runs,
      ),
    );
    printRatio('the load of a long work, the page script', scriptTime, loadTime);
  });
});
