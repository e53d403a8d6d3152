/*
 * Checks that an expression which takes too long or throws is set aside for a day. Fake timers
 * stand in for the clock, and a stubbed value store keeps what must outlast a page.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { Logger } from '../../core/logger.ts';
import { stubValueStore } from '../../core/stub-value-store.ts';
import { runExpression } from './expression-runs.ts';
import type { PatternRule } from './glossary-rules.ts';

beforeEach(() => {
  Logger.config.level = 'OFF';
  stubValueStore();
  vi.useFakeTimers();
  // Vitest runs the returned function after each test.
  return () => vi.useRealTimers();
});

test.each([
  {
    kind: 'slow',
    exec: () => {
      // Moves the fake clock during the match, so the run seems to last 600 ms. It does find `x`,
      // yet null is expected.
      vi.advanceTimersByTime(600);
      return /x/.exec('x');
    },
  },
  {
    kind: 'failing',
    exec: () => {
      throw new Error('too much recursion');
    },
  },
])('a $kind expression runs once a day, and is as if it were not there', async ({ kind, exec }) => {
  const warn = vi.spyOn(Logger, 'warn');
  const regex = new RegExp(kind, 'g');
  const run = vi.spyOn(regex, 'exec').mockImplementation(exec);
  const rule = { regex, source: 'Names' } as PatternRule;
  expect([runExpression(rule, 'x'), runExpression(rule, 'x')]).toEqual([null, null]);
  // Drops the module's own memory, so the fresh import can know of the earlier run only through
  // the value store.
  vi.resetModules();
  const nextPage = await import('./expression-runs.ts');
  expect(nextPage.runExpression(rule, 'x')).toBeNull();
  expect(run).toHaveBeenCalledOnce();
  expect(warn).toHaveBeenCalledOnce();
  warn.mockRestore();

  vi.advanceTimersByTime(24 * 60 * 60 * 1000);
  runExpression(rule, 'x');
  expect(run).toHaveBeenCalledTimes(2);
});
