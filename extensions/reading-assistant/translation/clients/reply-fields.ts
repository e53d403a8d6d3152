import { getNestedProperty } from '../../core/nested-property.ts';

/** Reads a text of a reply; whatever else stands there counts as none. */
export function readText(reply: unknown, path: string): string {
  const value = getNestedProperty(reply, path);
  return typeof value === 'string' ? value : '';
}

export function readNumber(reply: unknown, path: string): number | undefined {
  const value = getNestedProperty(reply, path);
  return typeof value === 'number' ? value : undefined;
}

export function readList(reply: unknown, path: string): unknown[] {
  const value = getNestedProperty(reply, path);
  return Array.isArray(value) ? value : [];
}
