/*
 * Checks the rounding to steps with the noise of 0.1 + 0.2, values between two steps, a tie and a
 * negative value.
 */
import { expect, test } from 'vitest';
import { stickToStep } from './stick-to-step.ts';

test.each([
  { value: 0.1 + 0.2, step: 0.1, result: 0.3 },
  { value: 72, step: 5, result: 70 },
  { value: 73, step: 5, result: 75 },
  { value: 99.5, step: 1, result: 100 },
  { value: -0.26, step: 0.05, result: -0.25 },
  { value: 74, step: 25, result: 75 },
])('$value at steps of $step is $result', ({ value, step, result }) =>
  expect(stickToStep(value, step)).toBe(result),
);
