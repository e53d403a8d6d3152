/*
 * Runs two tasks through one queue, the first of which fails, and checks that they neither overlap
 * nor share the failure.
 */
import { expect, test } from 'vitest';
import { createTurns } from './turns.ts';

test('a task starts when those before it have ended, also by a failure', async () => {
  const takeTurn = createTurns();
  const steps: string[] = [];
  const run = (name: string) =>
    takeTurn(async () => {
      steps.push(`${name} starts`);
      // Without this pause the steps would come in order even with no queue.
      await new Promise((resolve) => setTimeout(resolve));
      steps.push(`${name} ends`);
      if (name === 'a') throw new Error('broken');
      return name;
    });
  const [a, b] = await Promise.allSettled([run('a'), run('b')]);
  expect(steps).toEqual(['a starts', 'a ends', 'b starts', 'b ends']);
  expect([a.status, b]).toEqual(['rejected', { status: 'fulfilled', value: 'b' }]);
});
