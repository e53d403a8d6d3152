import { evaluateInBackground } from '../harness/index.ts';

/** Has the extension know these values and no others. */
export function replaceStorage(values: Record<string, unknown>): Promise<unknown> {
  return evaluateInBackground(
    'yarrowen',
    async (stored) => {
      await browser.storage.local.clear();
      await browser.storage.local.set(stored);
    },
    values,
  );
}
