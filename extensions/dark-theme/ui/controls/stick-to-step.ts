/** The nearest multiple of the step, without the noise of binary fractions. */
export function stickToStep(value: number, step: number): number {
  return Number((Math.round(value / step) * step).toPrecision(12));
}
