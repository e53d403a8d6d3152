/**
 * Reads a field by a dotted path whose steps may carry an index, such as
 * "choices[0].message.content". Gives undefined for whatever is missing or null.
 */
export function getNestedProperty(record: unknown, path: string): unknown {
  let value = record;
  for (const step of path.split('.')) {
    const [, name, index] = /(\w+)(?:\[(\d+)\])?/.exec(step) ?? [];
    if (name === undefined) return undefined;
    value = ownField(value, name);
    if (index !== undefined) value = ownField(value, index);
    if (value === undefined || value === null) return undefined;
  }
  return value;
}

function ownField(record: unknown, name: string): unknown {
  if (typeof record !== 'object' || record === null || !Object.hasOwn(record, name))
    return undefined;
  return (record as Record<string, unknown>)[name];
}
