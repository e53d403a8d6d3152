import type { VNodeBase } from './vnodes/base.ts';

interface MatchedChildren {
  /** For every new child the old one that it takes over, if any. */
  matches: (VNodeBase | null)[];
  /** The old children that none takes over. */
  unmatched: VNodeBase[];
}

/** Pairs children that have a key by it, and the others by their order. */
export function matchChildren(children: VNodeBase[], old: VNodeBase[]): MatchedChildren {
  // Most children have no key: then there is nothing to look up.
  if (!children.some(hasKey) && !old.some(hasKey)) {
    const matches = children.map((child, i) => take(child, old[i]));
    return { matches, unmatched: old.filter((child, i) => matches[i] !== child) };
  }

  const keyless = old.filter((child) => !hasKey(child)).values();
  const keyed = new Map(old.filter(hasKey).map((child) => [child.key(), child]));
  const keys = new Set<unknown>();
  const matches = children.map((child) => {
    if (!hasKey(child)) return take(child, keyless.next().value);
    const key = child.key();
    if (keys.has(key)) throw new Error('Duplicate key');
    keys.add(key);
    return take(child, keyed.get(key));
  });
  const taken = new Set(matches);
  return { matches, unmatched: old.filter((child) => !taken.has(child)) };
}

function hasKey(child: VNodeBase): boolean {
  return child.key() != null;
}

function take(child: VNodeBase, old: VNodeBase | undefined): VNodeBase | null {
  return old && child.matches(old) ? old : null;
}
