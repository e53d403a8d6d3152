import { expect, test, vi } from 'vitest';
import { CrossTabSyncManager } from './cross-tab-sync.ts';
import { Setting } from './setting.ts';
import { stubValueStore } from './stub-value-store.ts';
import type { ValueChangeCallback } from './userscript-interface.ts';
import { text } from './value-guards.ts';

test('a page follows what has changed elsewhere, also while it was away', () => {
  vi.useFakeTimers();
  vi.spyOn(console, 'log').mockImplementation(() => {});
  vi.stubGlobal('window', new EventTarget());
  vi.stubGlobal('document', new EventTarget());
  const reportError = vi.fn<(error: unknown) => void>();
  vi.stubGlobal('reportError', reportError);
  const listeners = new Map<string, ValueChangeCallback>();
  vi.stubGlobal('GM_addValueChangeListener', listeners.set.bind(listeners));
  const store = stubValueStore({ damaged: 5 });

  const seen: string[] = [];
  const see = (value: string) => void seen.push(value);
  document.addEventListener('ao3-panel-state-sync', () => see('panel'));
  CrossTabSyncManager.init([
    new Setting('broken', '', text, () => {
      throw new Error('No such element.');
    }),
    new Setting('language', 'zh', text, see),
    new Setting('damaged', 'fallback', text, see),
  ]);

  store.language = 'ja';
  listeners.get('language')?.('language', 'zh', 'ja', true);
  vi.runAllTimers();
  expect(seen.splice(0)).toEqual(['ja', 'panel']);

  window.dispatchEvent(Object.assign(new Event('pageshow'), { persisted: true }));
  vi.runAllTimers();
  expect(seen).toEqual(['ja', 'fallback', 'panel']);
  expect(reportError).toHaveBeenCalledOnce();
});
