import type { ReasoningEffort } from '../types.ts';

/** Tokens that a model may think before it answers; null leaves it to the model. */
export function getThinkingBudget(effort: ReasoningEffort): number | null {
  return { default: null, low: 2048, medium: 4096, high: 8192 }[effort];
}
