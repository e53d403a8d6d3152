/** Goes through what to write in place of `old`: first its fields that are gone, as null. */
export function mergeValues(
  values: object,
  old: object | null,
  write: (name: string, value: unknown) => void,
): void {
  if (old) {
    for (const name of Object.keys(old)) if (!Object.hasOwn(values, name)) write(name, null);
  }
  for (const name of Object.keys(values)) write(name, values[name as keyof typeof values]);
}
