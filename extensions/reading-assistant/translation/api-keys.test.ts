import { beforeEach, expect, test, vi } from 'vitest';
import { Logger } from '../core/logger.ts';
import { stubValueStore } from '../core/stub-value-store.ts';
import { _getApiKeyForService, KeyBlacklistManager } from './api-keys.ts';
import type { ProviderRecord } from './types.ts';

const openai = { id: 'openai', name: 'OpenAI', isCustom: false } as ProviderRecord;

let store: Record<string, unknown>;

beforeEach(() => {
  Logger.config.level = 'OFF';
  KeyBlacklistManager.bannedUntil.clear();
  KeyBlacklistManager.lastRefusal = '';
  vi.useFakeTimers();
  store = stubValueStore({ openai_keys_array: ['a', 'b', 'c'] });
  return () => vi.useRealTimers();
});

async function takeKey(provider = openai) {
  const selection = _getApiKeyForService(provider);
  selection.catch(() => {});
  await vi.runAllTimersAsync();
  return selection;
}

test('hands out the keys in turn, also to batches that ask at once', async () => {
  store.openai_key_index = 5;
  const selections = Promise.all([1, 2, 3, 4].map(() => _getApiKeyForService(openai)));
  await vi.runAllTimersAsync();
  const keys = (await selections).map(({ key }) => key);
  expect(keys.toSorted()).toEqual(['a', 'b', 'c', 'c']);
  expect(store).toMatchObject({ openai_key_index: 0 });
  expect(store).not.toHaveProperty('openai_key_lock');
});

test('passes over keys that are out of use', async () => {
  KeyBlacklistManager.markDead('a');
  KeyBlacklistManager.markRateLimited('b');
  expect(await takeKey()).toEqual({ key: 'c', index: 2, totalKeys: 3 });
  vi.setSystemTime(Date.now() + 10_001);
  expect(await takeKey()).toMatchObject({ key: 'b' });
});

test.each([
  { key: 'sk-0123456789abc', logged: 'sk-01234...' },
  { key: 'sk-0123456789ab', logged: '...' },
])('logs $key as $logged', ({ key, logged }) => {
  const warn = vi.spyOn(Logger, 'warn');
  KeyBlacklistManager.markDead(key);
  KeyBlacklistManager.markRateLimited(key);
  expect(warn.mock.calls.map(([, , data]) => data)).toEqual([
    { keyMasked: logged },
    { keyMasked: logged },
  ]);
  warn.mockRestore();
});

test('says when the first key can be used again', async () => {
  KeyBlacklistManager.markDead('a');
  KeyBlacklistManager.markRateLimited('b');
  vi.setSystemTime(Date.now() + 4000);
  KeyBlacklistManager.markRateLimited('c');
  await expect(takeKey()).rejects.toMatchObject({
    type: 'all_keys_cooling',
    retryAfterMs: expect.closeTo(6000, -3),
  });
});

test('fails once every key is dead, and says why, until a setting changes', async () => {
  await takeKey();
  for (const key of ['a', 'b', 'c']) KeyBlacklistManager.markDead(key, 'No credit');
  await expect(takeKey()).rejects.toMatchObject({
    type: 'fatal_error',
    message: '所有 OpenAI 的 API Key 均已失效，请检查更新。\n\nNo credit',
  });
  expect(await takeKey({ ...openai, selectedModel: 'another' })).toMatchObject({ key: 'b' });
});

test('a service without keys needs one, unless it is the reader’s own', async () => {
  delete store.openai_keys_array;
  await expect(takeKey()).rejects.toMatchObject({
    type: 'fatal_error',
    message: expect.stringMatching(/^请在设置面板中为 OpenAI 设置[^<>]*https:\S+$/),
  });
  const own = { id: 'custom_1', name: 'Own', isCustom: true } as ProviderRecord;
  expect(await takeKey(own)).toEqual({ key: '', index: 0, totalKeys: 0 });
});

test.each([
  { left: 'by a closed page', age: 6000 },
  { left: 'before the clock was set back', age: -3_600_000 },
])('takes over a lock left $left at once', async ({ age }) => {
  store.openai_key_lock = { id: 'gone', timestamp: Date.now() - age };
  const start = Date.now();
  await takeKey();
  expect(Date.now() - start).toBe(50);
});

test('gives up when somebody else keeps the lock', async () => {
  const selection = _getApiKeyForService(openai);
  selection.catch(() => {});
  const keepLock = () => (store.openai_key_lock = { id: 'other', timestamp: Date.now() });
  keepLock();
  const timer = setInterval(keepLock, 20);
  await vi.advanceTimersByTimeAsync(5300);
  clearInterval(timer);
  await expect(selection).rejects.toThrow('获取 OpenAI API Key 的操作锁超时，请稍后重试。');
  expect(store.openai_key_lock).toMatchObject({ id: 'other' });
});
