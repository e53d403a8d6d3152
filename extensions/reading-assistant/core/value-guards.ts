/** Parts from which each stored value's own guard is put together. */

/** Gives what is usable of a value; undefined when nothing is. */
export type Guard = (value: unknown) => unknown;

type Fields = Record<string, Guard>;

export function isRecord(value: unknown): value is Record<string, unknown> {
  return typeof value === 'object' && value !== null && !Array.isArray(value);
}

/** None when the value is no record. */
export function getMembers(value: unknown): Record<string, unknown> {
  return isRecord(value) ? value : {};
}

const only =
  (fits: (value: unknown) => boolean): Guard =>
  (value) =>
    fits(value) ? value : undefined;
export const text = only((value) => typeof value === 'string');
export const flag = only((value) => typeof value === 'boolean');
export const index = only((value) => Number.isSafeInteger(value) && Number(value) >= 0);
export const coordinate = only((value) => Number.isFinite(value));
const isTextOrNumber = (value: unknown): value is string | number =>
  typeof value === 'string' || Number.isFinite(value);
export const textOrNumber = only(isTextOrNumber);
/** Some were stored as texts. */
export const amount = only((value) => isTextOrNumber(value) && /^\d+(\.\d+)?$/.test(`${value}`));
export const oneOf = (...values: unknown[]): Guard => only((value) => values.includes(value));

export const listOf =
  (guard: Guard): Guard =>
  (value) =>
    Array.isArray(value) ? value.map(guard).filter((entry) => entry !== undefined) : undefined;

export const mapOf =
  (guard: Guard): Guard =>
  (value) =>
    isRecord(value) ? pickUsable(value, () => guard) : undefined;

/** A record with all required fields. Optional ones of a wrong kind go, unknown ones stay. */
export const record =
  (required: Fields, optional: Fields = {}): Guard =>
  (value) => {
    if (!isRecord(value)) return undefined;
    const guards = new Map(Object.entries({ ...required, ...optional }));
    const usable = pickUsable(value, (name) => guards.get(name));
    return Object.keys(required).every((name) => Object.hasOwn(usable, name)) ? usable : undefined;
  };

function pickUsable(
  value: Record<string, unknown>,
  getGuard: (name: string) => Guard | undefined,
): Record<string, unknown> {
  const fields = Object.entries(value).map(([name, field]) => {
    const guard = getGuard(name);
    return [name, guard ? guard(field) : field] as const;
  });
  return Object.fromEntries(fields.filter(([, field]) => field !== undefined));
}
