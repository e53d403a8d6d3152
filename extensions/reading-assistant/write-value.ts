import { toStoredForm } from './stored-form.ts';

/** Stores a value that comes as JSON text, or deletes it when there is none. */
export function writeValue(key: string, text?: string): Promise<void> {
  const { local } = browser.storage;
  return text === undefined ? local.remove(key) : local.set({ [key]: toStoredForm(text) });
}
