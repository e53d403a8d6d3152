/** How what a file brings joins what is stored. */
import { splitApiKeys } from '../../core/split-api-keys.ts';
import { isRecord } from '../../core/value-guards.ts';

export interface NamedRecord {
  id: string;
  name?: string;
}

interface MergeOptions<Entry> {
  /** Begins the new ids. */
  prefix: string;
  /** Leaves out what is there already, and gives every new record a name of its own. */
  isMerging: boolean;
  isSame: (stored: Entry, imported: Entry) => boolean;
}

/**
 * Adds records, and gives their ids by those of the file. They keep theirs unless another record has
 * it: cached translations go by the ids of replacement rules.
 */
export function addRecords<Entry extends NamedRecord>(
  stored: Entry[],
  imported: Entry[],
  { prefix, isMerging, isSame }: MergeOptions<Entry>,
): { records: Entry[]; newIds: Map<string, string> } {
  const records = [...stored];
  const newIds = new Map<string, string>();
  for (const entry of imported) {
    if (isMerging && records.some((other) => isSame(other, entry))) continue;
    const names = records.map(({ name }) => name ?? '');
    const isTaken = records.some(({ id }) => id === entry.id);
    const id = isTaken ? createId(prefix, records) : entry.id;
    const name = isMerging ? generateUniqueName(entry.name ?? '', names) : (entry.name ?? '');
    records.push({ ...entry, id, name });
    newIds.set(entry.id, id);
  }
  return { records, newIds };
}

export function createId(prefix: string, records: NamedRecord[]): string {
  const start = Math.floor(Math.random() * 10_000);
  for (let step = 0; ; step++) {
    const id = `${prefix}${Date.now()}_${start + step}`;
    if (!records.some((record) => record.id === id)) return id;
  }
}

export function generateUniqueName(desiredName: string, existingNames: string[]): string {
  if (!existingNames.includes(desiredName)) return desiredName;
  const base = desiredName.replace(/\s*\(\d+\)$/, '').trim();
  for (let number = 1; ; number++) {
    const name = `${base} (${number})`;
    if (!existingNames.includes(name)) return name;
  }
}

export function mergeApiKeys(local = '', imported = ''): string {
  if (!local || !imported) return local || imported;
  return [...new Set([...splitApiKeys(local), ...splitApiKeys(imported)])].join(', ');
}

export function deepEqual(a: unknown, b: unknown): boolean {
  if (a === b) return true;
  if (Array.isArray(a) && Array.isArray(b)) {
    return a.length === b.length && a.every((entry, position) => deepEqual(entry, b[position]));
  }
  if (!isRecord(a) || !isRecord(b)) return false;
  const keys = Object.keys(a);
  return (
    keys.length === Object.keys(b).length &&
    keys.every((key) => Object.hasOwn(b, key) && deepEqual(a[key], b[key]))
  );
}
