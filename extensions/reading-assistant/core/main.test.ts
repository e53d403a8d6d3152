/*
 * Runs main against stubbed windows: one that already carries the mark of a running copy, and one
 * without it. Neither stub has top or self, so both are undefined and equal, and main does not
 * take the page for a frame.
 */
import { expect, test, vi } from 'vitest';
import { main } from './main.ts';
import { stubValueStore } from './stub-value-store.ts';

test('a second copy in a page starts nothing and leaves the stored log whole', () => {
  vi.useFakeTimers();
  vi.spyOn(console, 'log').mockImplementation(() => {});
  vi.stubGlobal('document', new EventTarget());
  vi.stubGlobal('window', { yarrowen_running: true });
  // The present time keeps this entry within the retention; otherwise Logger.init would drop it.
  const earlier = { timestampMs: Date.now(), message: 'earlier' };
  const store = stubValueStore({ ao3_log_history: [earlier] });
  const start = vi.fn();
  main([start]);
  // Lets the delayed save of the warning happen, or the store would still hold the earlier entry
  // alone.
  vi.runAllTimers();
  expect(start).not.toHaveBeenCalled();
  expect(store.ao3_log_history).toMatchObject([earlier, { message: '检测到脚本重复执行，已拦截' }]);
  vi.useRealTimers();
});

test('a part that fails is reported and stops no other', () => {
  const reportError = vi.fn();
  vi.stubGlobal('window', { addEventListener() {} });
  vi.stubGlobal('reportError', reportError);
  const error = new Error('malformed value');
  const next = vi.fn();
  main([
    () => {
      throw error;
    },
    next,
  ]);
  expect(reportError).toHaveBeenCalledWith(error);
  expect(next).toHaveBeenCalled();
});
