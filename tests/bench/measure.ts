// Times differ from machine to machine, so benchmarks print ratios: how many times longer the
// thing measured takes than something that everybody knows.

/** The median of what the action gives, or of the milliseconds it takes. */
export async function measure(action: () => Promise<number | void>, rounds = 15): Promise<number> {
  const times: number[] = [];
  for (let round = 0; round < rounds; round++) {
    const start = performance.now();
    const time = await action();
    times.push(time ?? performance.now() - start);
  }
  return getMedian(times);
}

export function getMedian(values: readonly number[]): number {
  return values.toSorted((a, b) => a - b)[values.length >> 1] ?? 0;
}

export function printRatio(what: string, value: number, baseline: number, unit = 'ms'): void {
  const ratio = (value / baseline).toFixed(2);
  console.log(`${ratio} × ${what} (${value.toFixed(1)} ${unit} to ${baseline.toFixed(1)} ${unit})`);
}
