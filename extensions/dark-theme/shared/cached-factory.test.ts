/*
 * Counts the factory's calls to tell which keys the cache still holds.
 */
import { expect, test, vi } from 'vitest';
import { cachedFactory } from './cached-factory.ts';

test('keeps the newest keys, also those without a result; use does not renew a key', () => {
  const factory = vi.fn((key: number) => (key % 2 ? key : null));
  const get = cachedFactory(factory, 2);
  expect([1, 2, 1, 2].map(get)).toEqual([1, null, 1, null]);
  expect(factory).toHaveBeenCalledTimes(2);

  get(3);
  get(2);
  expect(factory).toHaveBeenCalledTimes(3);
  // Key 3 pushed out 1, the oldest, though 1 had been read again since.
  get(1);
  expect(factory).toHaveBeenCalledTimes(4);
});
