import { join } from 'node:path';
import type { Page } from 'puppeteer-core';
import { inject, test } from 'vitest';
import { extensions } from '../../tools/firefox.ts';
import { evaluateInBackground, openPage, withoutExtensions } from '../harness/index.ts';
import { getBrowser } from '../harness/session.ts';
import { measure, printRatio } from './measure.ts';

/** What a reader of some months has stored. */
function createStoredValues() {
  const responseHeaders = { 'content-type': 'application/json', 'x-limit': '7' };
  const entry = { level: 'INFO', module: 'Network', message: 'x'.repeat(100) };
  const terms = Array.from({ length: 2000 }, (_, i) => `Term ${i}: 术语 ${i}`).join(', ');
  return {
    ao3_log_history: Array.from({ length: 500 }, () => ({
      ...entry,
      timestampMs: Date.now(),
      data: { responseHeaders },
    })),
    ao3_custom_glossaries: [{ id: 'local_1', sensitive: terms, enabled: true }],
    ao3_glossary_rules_cache: 'x'.repeat(1_000_000),
  };
}

/** Milliseconds until the page has loaded and, if it is there, the assistant has started. */
async function load(page: Page, hasAssistant: boolean): Promise<number> {
  await page.reload();
  if (hasAssistant) await page.waitForFunction(() => performance.getEntriesByName('start').length);
  return page.evaluate(() => {
    const [timing] = performance.getEntriesByType('navigation') as PerformanceNavigationTiming[];
    const [start] = performance.getEntriesByName('start');
    return Math.max(timing!.loadEventStart, start?.startTime ?? 0) - timing!.responseStart;
  });
}

test('opening a long work with the assistant', async () => {
  await withoutExtensions(async () => {
    const page = await openPage('https://archiveofourown.org/works/1002?view_full_work=true');
    // The page script sets it before anything else.
    await page.evaluateOnNewDocument(() => {
      const markStart = () => performance.mark('start');
      Object.defineProperty(window, 'monthMap', { set: markStart });
    });
    const firefox = await getBrowser();
    await firefox.installExtension(join(inject('buildFolder'), 'reading-assistant'));
    await evaluateInBackground(
      'yarrowen',
      (values) => browser.storage.local.set(values),
      createStoredValues(),
    );
    const withAssistant = await measure(() => load(page, true), 31);
    await firefox.uninstallExtension(extensions.yarrowen.id);
    const baseline = await measure(() => load(page, false), 31);
    printRatio('the load of a long work without the assistant', withAssistant, baseline);
  });
});
