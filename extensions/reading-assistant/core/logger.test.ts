/*
 * Checks the log against a faked clock and a stubbed value store, so that the delayed save and the
 * retention can be tested without waiting. Logger is one object that these tests share: before
 * each of them its threshold, retention and history are read again from a fresh store, or a level
 * set by one test would last into the next.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { LogEntry } from './log-entry.ts';
import { Logger } from './logger.ts';
import { stubValueStore } from './stub-value-store.ts';

let store: Record<string, unknown>;

beforeEach(() => {
  // 16:30 UTC on 25 May is 00:30 on 26 May in Shanghai, so the timestamp expected below also
  // covers the change of day.
  vi.useFakeTimers({ now: Date.UTC(2026, 4, 25, 16, 30, 0, 7) });
  vi.stubGlobal('document', new EventTarget());
  vi.spyOn(console, 'log').mockImplementation(() => {});
  store = stubValueStore();
  Logger.readConfig();
  Logger.init();
});

afterEach(() => {
  vi.restoreAllMocks();
  vi.useRealTimers();
});

const messages = (entries: unknown) => (entries as LogEntry[]).map(({ message }) => message);

test('records, announces and saves an entry, the reasoning in memory only', () => {
  const announced: unknown[] = [];
  document.addEventListener('ao3-log-added', ({ detail }) => announced.push(detail));
  Logger.info('Translation', '100% done', { model: 'm' }, 'TRACE', 'thinking');

  const entry = {
    timestampMs: Date.now(),
    timestamp: '2026-05-26 00:30:00.007',
    level: 'INFO',
    module: 'Translation',
    traceId: 'TRACE',
    message: '100% done',
    data: { model: 'm' },
  };
  expect(announced).toEqual([{ ...entry, reasoning: 'thinking' }]);
  expect(store.ao3_log_history).toBeUndefined();
  vi.advanceTimersByTime(2000);
  expect(store.ao3_log_history).toEqual([entry]);
});

// In the last case a name that is no level acts as WARN, although the default threshold is INFO.
test.each([
  { level: 'ALL', recorded: ['info', 'warn', 'error'] },
  { level: 'WARN', recorded: ['warn', 'error'] },
  { level: 'OFF', recorded: [] },
  { level: 'unknown', recorded: ['warn', 'error'] },
])('at the threshold $level records $recorded', ({ level, recorded }) => {
  Logger.setLevel(level);
  Logger.info('System', 'info');
  Logger.warn('System', 'warn');
  Logger.error('System', 'error');
  expect(messages(Logger.history)).toEqual(recorded);
});

test('saves errors in preference to other entries', () => {
  for (let i = 0; i < 150; i++) Logger.error('System', `ERROR ${i}`);
  // Together 600 entries, 100 more than are saved. The 100 earliest INFO entries give way, so INFO
  // 100 comes right after the 150 errors.
  for (let i = 0; i < 450; i++) Logger.info('System', `INFO ${i}`);
  vi.advanceTimersByTime(2000);
  const saved = messages(store.ao3_log_history);
  expect(saved).toHaveLength(500);
  expect([saved[0], saved[149], saved[150], saved[499]]).toEqual([
    'ERROR 0',
    'ERROR 149',
    'INFO 100',
    'INFO 449',
  ]);
});

test('forgets at start what is older than the retention', () => {
  const day = 24 * 60 * 60 * 1000;
  store.ao3_log_history = [
    { message: 'without a time' },
    { message: 'old', timestampMs: Date.now() - 4 * day },
    { message: 'recent', timestampMs: Date.now() - 2 * day },
  ];
  // The default retention is three days: the entry of four days ago goes, and so does the one
  // without a time.
  Logger.init();
  expect(messages(Logger.history)).toEqual(['recent']);
  expect(messages(store.ao3_log_history)).toEqual(['recent']);
  Logger.setAutoClear(1);
  expect(store.ao3_log_history).toEqual([]);
});
