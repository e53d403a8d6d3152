import { fromStoredForm } from '../../extensions/reading-assistant/stored-form.ts';
import { evaluateInBackground } from '../harness/index.ts';
import { afterUse, evaluateInBrowserWindow, setPreference } from '../harness/session.ts';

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

/**
 * Leaves so little room that `longText` cannot be stored, until the test is over. Comes before any
 * page of the extension.
 */
export async function fillDisk(): Promise<void> {
  const applyLimit = () =>
    evaluateInBrowserWindow(
      'new Promise((resolve) => { Services.qms.reset().callback = resolve; })',
    );
  await setPreference('dom.quotaManager.testing', true);
  afterUse(applyLimit);
  // Kilobytes, for all sites and extensions together.
  await setPreference('dom.quotaManager.temporaryStorage.fixedLimit', 1500);
  await applyLimit();
}

/** Nothing that the browser could pack. */
export const longText = Array.from({ length: 200_000 }, () => Math.random().toString(36)).join();
