/** Rule lists and node lists are array-like; sets and maps are only iterable. */
export type Items<T> = ArrayLike<T> | Iterable<T>;

export function isArrayLike<T>(items: Items<T>): items is ArrayLike<T> {
  return 'length' in items && items.length != null;
}

/** Reads the length anew at every step, so that items appended by the callback are visited too. */
export function forEach<T>(items: Items<T>, callback: (item: T) => void): void {
  if (!isArrayLike(items)) {
    for (const item of items) callback(item);
    return;
  }
  for (let i = 0; i < items.length; i++) callback(items[i]!);
}

/** Unlike `array.push(...items)` it takes any number of items: arguments fill the call stack. */
export function push<T>(array: T[], items: Items<T>): void {
  forEach(items, (item) => array.push(item));
}

export function toArray<T>(items: ArrayLike<T>): T[] {
  return Array.from(items);
}
