/** Remembers what `factory` gave for the last `size` new keys; the oldest key goes first. */
export function cachedFactory<K, V>(factory: (key: K) => V, size: number): (key: K) => V {
  const cache = new Map<K, V>();
  return (key) => {
    if (cache.has(key)) return cache.get(key) as V;
    const value = factory(key);
    cache.set(key, value);
    if (cache.size > size) {
      const [oldestKey] = cache.keys();
      cache.delete(oldestKey as K);
    }
    return value;
  };
}
