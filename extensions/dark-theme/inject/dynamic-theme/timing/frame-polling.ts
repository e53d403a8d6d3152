// For changes that no event tells of. One frame loop serves all who ask, and it pauses by itself
// while the page is hidden.
import { callSafely } from '../../dom/call-safely.ts';

/** With more checks than this they take turns: a page that rests must cost next to nothing. */
const CHECKS_PER_FRAME = 8;

const checks = new Set<() => void>();
let frameId = 0;

/** Calls back in every animation frame or so, until the function that it gives is called. */
export function pollEveryFrame(check: () => void): () => void {
  // The same function may be handed in by several callers.
  const ownCheck = (): void => check();
  checks.add(ownCheck);
  if (checks.size === 1) frameId = requestAnimationFrame(runChecks);
  return () => {
    if (checks.delete(ownCheck) && checks.size === 0) cancelAnimationFrame(frameId);
  };
}

function runChecks(): void {
  frameId = requestAnimationFrame(runChecks);
  const next = [...checks].slice(0, CHECKS_PER_FRAME);
  for (const check of next) {
    // To the end of the queue.
    checks.delete(check);
    checks.add(check);
  }
  next.forEach(callSafely);
}
