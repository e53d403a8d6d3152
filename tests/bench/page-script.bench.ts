/*
 * Measures what the assistant adds to the opening of a long work, and what a large stored glossary
 * adds to the start of its page script. Stored values are made in the test process by the
 * extension's own code, then written to its storage through the background page. A setter put into
 * each new document marks the moment the page script starts, and load waits for that mark. The
 * marks therefore have to be set up, and the values stored, before the first timed load.
 */
import { join } from 'node:path';
import type { Page } from 'puppeteer-core';
import { inject, test } from 'vitest';
import { Logger } from '../../extensions/reading-assistant/core/logger.ts';
import { stubValueStore } from '../../extensions/reading-assistant/core/stub-value-store.ts';
import { toStoredForm } from '../../extensions/reading-assistant/stored-form.ts';
import { parseCustomGlossaryFormat } from '../../extensions/reading-assistant/translation/glossary/glossary-file.ts';
import { getGlossaryRules } from '../../extensions/reading-assistant/translation/glossary/rule-cache.ts';
import { extensions } from '../../tools/firefox.ts';
import { answer, evaluateInBackground, openPage, withoutExtensions } from '../harness/index.ts';
import { getBrowser } from '../harness/session.ts';
import { measure, printRatio } from './measure.ts';

const glossaryAddress = 'https://raw.githubusercontent.com/owner/repo/main/Names.txt';

/** What a reader of some months has stored. */
function createStoredValues() {
  const responseHeaders = { 'content-type': 'application/json', 'x-limit': '7' };
  const entry = { level: 'INFO', module: 'Network', message: 'x'.repeat(100) };
  return {
    ...createGlossary(2000),
    ao3_log_history: Array.from({ length: 500 }, () => ({
      ...entry,
      timestampMs: Date.now(),
      data: { responseHeaders },
    })),
  };
}

/** All that an online glossary leaves in the store once it has been used. */
function createGlossary(termCount: number): Record<string, unknown> {
  // The first line is "Name0 Surname0: 名0·姓0". The numbers keep all terms different.
  const terms = Array.from({ length: termCount }, (_, i) => `Name${i} Surname${i}: 名${i}·姓${i}`);
  const text = `Version: 1\nTerms\n${terms.join('\n')}`;
  // The metadata is split off because the store keeps it under a key of its own, by the same
  // address as the entries and the raw text.
  const { metadata, ...entries } = parseCustomGlossaryFormat(text);
  Logger.config.level = 'OFF';
  const store = stubValueStore({
    ao3_glossary_metadata: { [glossaryAddress]: metadata },
    ao3_imported_glossary: { [glossaryAddress]: entries },
    ao3_glossary_raw_text_cache: { [glossaryAddress]: text },
  });
  // The result is dropped: the call is made for what it does to the store, so it has to come after
  // the store is filled and before it is returned.
  getGlossaryRules();
  return store;
}

/** Milliseconds until the page has loaded and, if it is there, the assistant has started. */
async function load(page: Page, hasAssistant: boolean): Promise<number> {
  await page.reload();
  // Marks belong to one document, so one from an earlier load cannot end the wait. A length of 0
  // keeps it waiting.
  if (hasAssistant) await page.waitForFunction(() => performance.getEntriesByName('start').length);
  return page.evaluate(() => {
    const [timing] = performance.getEntriesByType('navigation') as PerformanceNavigationTiming[];
    const [start] = performance.getEntriesByName('start');
    // The later of the two moments counts, from the first byte of the answer. With the answer at
    // 200, the load at 900 and the start at 1100, the result is 900. Without the assistant there
    // is no mark, and the load event decides.
    return Math.max(timing!.loadEventStart, start?.startTime ?? 0) - timing!.responseStart;
  });
}

/** The page script sets a name on the window before it does anything else. */
async function markStarts(page: Page): Promise<void> {
  // Runs in each new document before the page's own scripts, so one call covers all the later
  // reloads. The setter only leaves a mark and does not keep the value.
  await page.evaluateOnNewDocument(() => {
    const markStart = () => performance.mark('start');
    Object.defineProperty(window, 'monthMap', { set: markStart });
  });
}

/** As the extension itself does. */
function store(values: Record<string, unknown>): Promise<void> {
  // Values go through JSON text and toStoredForm, the same path as in writeValue. This happens
  // here in the test process, and the background page only receives the finished entries.
  const entries = Object.entries(values);
  return evaluateInBackground(
    'yarrowen',
    (stored) => browser.storage.local.set(stored),
    Object.fromEntries(entries.map(([key, value]) => [key, toStoredForm(JSON.stringify(value))])),
  );
}

test('opening a long work with the assistant', async () => {
  await withoutExtensions(async () => {
    const page = await openPage('https://archiveofourown.org/works/1002?view_full_work=true');
    await markStarts(page);
    const firefox = await getBrowser();
    // Installed inside withoutExtensions, so that the assistant is the only difference between the
    // two measurements. Its storage can be filled only after this, and it is removed again before
    // the baseline.
    await firefox.installExtension(join(inject('buildFolder'), 'reading-assistant'));
    await store(createStoredValues());
    const withAssistant = await measure(() => load(page, true), 31);
    await firefox.uninstallExtension(extensions.yarrowen.id);
    const baseline = await measure(() => load(page, false), 31);
    printRatio('the load of a long work without the assistant', withAssistant, baseline);
  });
});

test('starting with a large glossary', async () => {
  answer('archiveofourown.org/short', { body: '<!doctype html><title>Page</title><p>Text</p>' });
  const page = await openPage('archiveofourown.org/short');
  await markStarts(page);
  const glossary = createGlossary(5000);
  const loadWith = async (values: Record<string, unknown>) => {
    // Clears what the round before has stored, or the loads meant to have no terms would still
    // find the glossary.
    await evaluateInBackground('yarrowen', () => browser.storage.local.clear());
    await store(values);
    return load(page, true);
  };
  // In turns, since what else the machine does changes in the meantime.
  const baselines: number[] = [];
  const time = await measure(async () => {
    baselines.push(await loadWith({}));
    return loadWith(glossary);
  }, 31);
  // Takes out the times put aside above, to get their median. The 31 rounds must match, since
  // measure would time the call itself once pop gives undefined.
  const baseline = await measure(async () => baselines.pop(), 31);
  printRatio('the start of the page script without terms, with 5,000 stored', time, baseline);
});
