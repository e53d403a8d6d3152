/*
 * Checks the order and finality of a barrier's settlement: those who wait run on before the
 * settling call completes, later settlements change nothing, and a rejection is kept for whoever
 * enters afterwards.
 */
import { expect, test } from 'vitest';
import { PromiseBarrier } from './promise-barrier.ts';

test('whoever waited goes on in order, before the one who opened', async () => {
  const barrier = new PromiseBarrier<string>();
  const steps: string[] = [];
  const waiting = [1, 2].map(async (visitor) => {
    steps.push(`${visitor} ${await barrier.entry()}`);
  });
  // Settling ends with a timer, so the promise callbacks of both visitors run first; without that
  // wait 'opened' could come before them.
  await barrier.resolve('in');
  steps.push('opened');
  await Promise.all(waiting);
  expect(steps).toEqual(['1 in', '2 in', 'opened']);
});

test('only the first settlement counts', async () => {
  const barrier = new PromiseBarrier<number>();
  expect(barrier.isPending()).toBe(true);
  await barrier.resolve(1);
  await barrier.resolve(2);
  await barrier.reject(new Error('late'));
  expect(await barrier.entry()).toBe(1);
  expect([barrier.isPending(), barrier.isFulfilled(), barrier.isRejected()]).toEqual([
    false,
    true,
    false,
  ]);
});

test('a rejection reaches those who enter later', async () => {
  const barrier = new PromiseBarrier();
  await barrier.reject(new Error('broken'));
  await expect(barrier.entry()).rejects.toThrow('broken');
});
