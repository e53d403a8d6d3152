/** Maps `x` linearly from one range onto another; values outside the range stay outside it. */
export function scale(
  x: number,
  inLow: number,
  inHigh: number,
  outLow: number,
  outHigh: number,
): number {
  return ((x - inLow) * (outHigh - outLow)) / (inHigh - inLow) + outLow;
}

export function clamp(x: number, min: number, max: number): number {
  return Math.min(max, Math.max(min, x));
}
