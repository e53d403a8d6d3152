/** Class names from texts, lists of them, and records of names and whether they hold. */
export function classText(value: unknown): string {
  return classNames(value).join(' ');
}

function classNames(value: unknown): string[] {
  if (!value) return [];
  if (typeof value === 'string') return [value];
  if (Array.isArray(value)) return value.flatMap(classNames);
  if (typeof value !== 'object') return [];
  return Object.entries(value).flatMap(([name, holds]) => (holds ? [name] : []));
}
