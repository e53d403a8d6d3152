/** Outside of the two ranges, which begin at the same place, two lists are the same. */
export interface Difference {
  readonly start: number;
  readonly oldEnd: number;
  readonly newEnd: number;
}

type Comparison<Item> = (a: Item | undefined, b: Item | undefined) => boolean;

export function findDifference<Item>(
  oldList: ArrayLike<Item>,
  newList: ArrayLike<Item>,
  isSame: Comparison<Item> = Object.is,
): Difference {
  const shorter = Math.min(oldList.length, newList.length);
  let start = 0;
  while (start < shorter && isSame(oldList[start], newList[start])) start++;
  let oldEnd = oldList.length;
  let newEnd = newList.length;
  while (oldEnd > start && newEnd > start && isSame(oldList[oldEnd - 1], newList[newEnd - 1])) {
    oldEnd--;
    newEnd--;
  }
  return { start, oldEnd, newEnd };
}

/**
 * Looks at a few items only, which is enough as long as items were only added or only removed. Else
 * the ranges can be too small.
 */
export function guessDifference(
  oldList: ArrayLike<unknown>,
  newList: ArrayLike<unknown>,
): Difference {
  const { length: oldLength } = oldList;
  const { length: newLength } = newList;
  const shorter = Math.min(oldLength, newLength);
  const start = countLeading(shorter, (i) => oldList[i] === newList[i]);
  const kept = countLeading(
    shorter - start,
    (i) => oldList[oldLength - 1 - i] === newList[newLength - 1 - i],
  );
  return { start, oldEnd: oldLength - kept, newEnd: newLength - kept };
}

/** Counts the first numbers that pass a test which none of the later ones passes. */
function countLeading(length: number, passes: (index: number) => boolean): number {
  let low = 0;
  let high = length;
  while (low < high) {
    const middle = (low + high) >> 1;
    if (passes(middle)) low = middle + 1;
    else high = middle;
  }
  return low;
}

export function replaceRange<Item>(
  list: readonly Item[],
  start: number,
  end: number,
  items: readonly Item[],
): readonly Item[] {
  return list.slice(0, start).concat(items, list.slice(end));
}
