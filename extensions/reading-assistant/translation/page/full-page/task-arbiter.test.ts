/*
 * Takes one manager through a single run of starts, ends, retries and errors, and compares the
 * state after each step with the one listed beside it. The steps share the manager, so each
 * expectation rests on all the steps before it.
 */
import { expect, test } from 'vitest';
import { TranslationTaskManager, type StatusLightState } from './task-arbiter.ts';

test('a failure shows until anything starts anew, and a retry before other tasks', () => {
  let state: StatusLightState | undefined;
  const manager = new TranslationTaskManager((newState) => (state = newState));
  const [first, second, retry] = [Symbol(), Symbol(), Symbol()];
  const steps: [() => void, StatusLightState][] = [
    [() => manager.startTask(first), 'translating'],
    [() => manager.startTask(second), 'translating'],
    [() => manager.addError(first), 'error'],
    [() => manager.endTask(first), 'error'],
    [() => manager.startRetry(retry), 'retrying'],
    [() => manager.startTask(first), 'retrying'],
    [() => manager.endRetry(retry), 'translating'],
    [() => manager.endTask(first), 'translating'],
    [() => manager.endTask(second), 'idle'],
    [() => manager.addError(first), 'error'],
    [() => manager.startTask(second), 'translating'],
    [() => manager.clearAll(), 'idle'],
  ];
  // The manager calls back before `act` returns, so `state` already belongs to this step.
  const seen = steps.map(([act]) => {
    act();
    return state;
  });
  expect(seen).toEqual(steps.map(([, expected]) => expected));
});
