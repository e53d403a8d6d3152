import { fromStoredForm } from '../../extensions/reading-assistant/stored-form.ts';
import { evaluateInBackground } from '../harness/index.ts';

/** Has the extension know these values and no others. */
export function replaceStorage(values: Record<string, unknown> = {}): Promise<unknown> {
  return evaluateInBackground(
    'yarrowen',
    async (stored) => {
      await browser.storage.local.clear();
      await browser.storage.local.set(stored);
    },
    values,
  );
}

/** Stores values as another page does. */
export function addToStorage(values: Record<string, unknown>): Promise<unknown> {
  return evaluateInBackground('yarrowen', (added) => browser.storage.local.set(added), values);
}

/** What the extension has kept under a key. */
export async function readStorage(key: string): Promise<unknown> {
  const stored = await evaluateInBackground(
    'yarrowen',
    (name) => browser.storage.local.get(name),
    key,
  );
  const value = (stored as Record<string, unknown>)[key];
  return value === undefined ? undefined : JSON.parse(fromStoredForm(value));
}
